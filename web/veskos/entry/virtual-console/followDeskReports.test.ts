import { expect, onTestFinished, test, vi } from 'vitest';
import { connectPage } from '../../../../tests/support/connectedPage';
import { sockets } from '../../../../tests/support/pageSockets';
import { loadConfigList } from '../../desk/files/configList';
import { useBizModelStore } from '../../desk/stores/bizModelStore';
import { useConsoleConfigStore } from '../../desk/stores/consoleConfigStore';
import { CustomConfigStore } from '../../desk/stores/customConfigStore';
import { ConfigManage } from '../../foundation/config/runtimeConfig';
import { ConsoleDeviceModel, ConsoleType } from '../../foundation/enums/deskConfig';
import { followDeskReports } from './followDeskReports';

vi.mock('../../device/protocol/WsWorker', () => import('../../../../tests/support/pageSockets'));

test('what another console has put in use while there was no connection is followed afterwards', async () => {
  const { service } = await connectPage();
  vi.spyOn(ConfigManage.getInstance(), 'getExpandCfg').mockReturnValue({ IsNormalScreen: true } as never);
  onTestFinished(() => {
    vi.restoreAllMocks();
    for (const store of [CustomConfigStore, useConsoleConfigStore, useBizModelStore]) {
      (store.setState as (state: object, replaces: boolean) => void)(store.getInitialState(), true);
    }
  });
  useConsoleConfigStore.setState({ consoleType: ConsoleType.skelda });
  useBizModelStore.setState({ engineData: { identify: 'PRJ1' } });
  onTestFinished(followDeskReports());
  expect(await loadConfigList({ isStart: true })).toBeUndefined();
  const read = useConsoleConfigStore.getState;
  await expect.poll(() => read().activeHabitConfig?.configId).toBe(read().activeConfig?.configID);

  const tour = CustomConfigStore.getState().customConfigList.find(({ configName }) => configName === 'Tour');
  await service.answer({
    name: 'PUT vexhub/video-station/key/active-custom-config',
    query: new URLSearchParams(),
    headers: {},
    body: { configID: tour?.configID, deviceModel: ConsoleDeviceModel.skelda },
  });
  sockets.at(-1)?.emit('CONNECTION_CHANGE', true);
  await expect.poll(() => read().activeConfig?.configName).toBe('Tour');
  await expect.poll(() => read().activeHabitConfig?.configId).toBe(tour?.configID);
});
