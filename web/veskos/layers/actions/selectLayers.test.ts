import { expect, test } from 'vitest';
import { A, select, shown, startLiveLayers } from '../../../../tests/support/liveLayers';
import { pause } from '../../../common/pause';
import { ReplyCode } from '../../foundation/enums/replyCodes';
import { ScreenLoadingType } from '../../foundation/enums/screen';
import { useEditorStore } from '../layerEditorStore';

test.for([
  { isGone: true, count: 0 },
  { isGone: false, count: 1 },
])('a device that refuses to select a layer is named, unless that is gone: $isGone', async ({ isGone, count }) => {
  const { service, other, readSent, toasts } = await startLiveLayers();
  const sentBefore = readSent('PUT layers/select').length;
  if (isGone) other('DELETE layers', { sn: A, body: [{ layerId: shown('Presenter').layerId }] });
  else service.faults.add({ kind: 'refusal', endpoint: 'PUT layers/select', code: ReplyCode.badParameter });
  select('Presenter');
  await expect.poll(() => readSent('PUT layers/select').length).toBeGreaterThan(sentBefore);
  await pause(400);
  expect(toasts).toHaveLength(count);
});

test('a device hears of a layer that a preset is bringing only when it has that', async () => {
  const { readSent } = await startLiveLayers();
  const { sceneType, screenGuid: guid = '' } = shown('Presenter').layerIdObj;
  const sentBefore = readSent('PUT layers/select').length;
  useEditorStore.setState({
    screenBlockList: [{ guid, loadingType: ScreenLoadingType.load, exchanging: [sceneType] }],
  });
  select('Presenter');
  await pause(100);
  expect(readSent('PUT layers/select')).toHaveLength(sentBefore);
  useEditorStore.setState({ screenBlockList: [] });
  await expect.poll(() => readSent('PUT layers/select')).toHaveLength(sentBefore + 1);
});
