import { expect, onTestFinished, test } from 'vitest';
import { startLiveDesk } from '../../../tests/support/liveDesk';
import { shown } from '../../../tests/support/liveLayers';
import { A, LEFT_WING, MAIN } from '../../../tests/support/showBench';
import { ConfigManage } from '../foundation/config/runtimeConfig';
import { LayerCommandCode, ScreenCommandCode } from '../foundation/enums/commands';
import { CommandCategory } from '../foundation/enums/keyArea';
import type { DataChangePayload } from '../foundation/types/businessSnapshot';
import { useEditorStore } from '../layers/layerEditorStore';

const MINI = 'SIM29711A';

test('without any other desk, a small console shows its switcher and works it', async () => {
  ConfigManage.getInstance().setPCUUID('here');
  onTestFinished(() => ConfigManage.getInstance().setPCUUID(''));
  const { service, toasts } = await startLiveDesk();
  const mini = () => service.state.devices[MINI] ?? expect.fail();
  const read = () => (mini().desk?.businessSnapshot ?? {}) as Partial<DataChangePayload>;
  const { ip, port } = mini().baseInfo;
  const answer = (name: string, body: object) =>
    service.answer({ name, query: new URLSearchParams(), headers: { ip, port: String(port) }, body });
  const press = (command: number, payload: object) =>
    service.cause(MINI, 'deskCommand', { command, index: 1, payload: { deviceSN: A, ...payload } });

  press(ScreenCommandCode.screenSelect, { uid: LEFT_WING });
  await expect.poll(() => toasts.at(-1)).toContain('not bound to any computer');

  service.cause(MINI, 'bindSwitcher', { deviceSn: A });
  await answer('POST video-station/client-binding', { sn: MINI, uuid: 'here' });
  await expect
    .poll(() => read().screens?.map(({ name, selected }) => [name, selected]), { timeout: 5000 })
    .toEqual([
      ['Main', 1],
      ['Left wing', 0],
      ['Confidence', 0],
    ]);
  expect(service.state.desk.businessSnapshot).toEqual({});

  press(ScreenCommandCode.screenSelect, { uid: LEFT_WING });
  await expect.poll(() => useEditorStore.getState().screenEditSelectEdit.selectScreenslist).toEqual([MAIN, LEFT_WING]);
  press(LayerCommandCode.layerSelect, { id: shown('Keynote').layerId });
  await expect
    .poll(() => useEditorStore.getState().selectedLayerIdData)
    .toEqual([{ sn: A, id: shown('Keynote').layerId }]);

  const [config] = mini().desk?.configs ?? [];
  const habitId = mini().desk?.habits[0]?.id;
  await answer('POST vexhub/video-station/position/singleBinding', {
    ...{ configId: config?.configID, habitId, areaType: CommandCategory.screen, keyPosition: 5 },
    ...{ originId: 'PRJ1', projectId: 'PRJ1', businessObjects: [{ id: MAIN, originId: 'PRJ1' }] },
  });
  // Somebody puts the habit in use, upon which it is read again.
  await answer('PUT vexhub/video-station/habit/active', { configId: config?.configID, habitId });
  await expect.poll(() => read().screens?.[0]?.index).toEqual([5]);
});
