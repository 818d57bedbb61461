import { expect, test } from 'vitest';
import { A, select, shown, startLiveLayers } from '../../../../tests/support/liveLayers';
import { pause } from '../../../common/pause';
import { ReplyCode } from '../../foundation/enums/replyCodes';
import { ScreenLoadingType } from '../../foundation/enums/screen';
import { useEditorStore } from '../layerEditorStore';

test.for([{ isGone: true, count: 0 }, { isComing: true, count: 0 }, { count: 1 }])(
  'a device that refuses to select a layer is named, unless that is gone or only coming: %o',
  async ({ isGone, isComing, count }) => {
    const { service, other, readSent, toasts } = await startLiveLayers();
    const sentBefore = readSent('PUT layers/select').length;
    if (isGone) other('DELETE layers', { sn: A, body: [{ layerId: shown('Presenter').layerId }] });
    else service.faults.add({ kind: 'refusal', endpoint: 'PUT layers/select', code: ReplyCode.badParameter });
    const { sceneType, screenGuid: guid = '' } = shown('Presenter').layerIdObj;
    const loadingType = ScreenLoadingType.load;
    if (isComing) useEditorStore.setState({ screenBlockList: [{ guid, loadingType, exchanging: [sceneType] }] });
    select('Presenter');
    await expect.poll(() => readSent('PUT layers/select').length).toBeGreaterThan(sentBefore);
    await pause(400);
    expect(toasts).toHaveLength(count);
  },
);
