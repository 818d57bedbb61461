import { isEqual } from '../../../common/isEqual';
import { deviceManager } from '../../device/core/DeviceManager';
import { deviceReportBus, findReportUnderWay } from '../../device/reports/reportBus';
import { readDoubted } from '../../device/reread/readDoubted';
import { DeviceStoreKey as Key } from '../../foundation/stores/deviceStoreKey';
import { readDeviceLayerList } from '../../foundation/stores/readDeviceSections';
import type { LayerRecord } from '../../foundation/types/layer';
import { stopAll } from '../../foundation/utils/stopAll';
import { layerEditsSettled } from '../../layers/actions/editsUnderWay';
import { useEditorStore } from '../../layers/layerEditorStore';
import { findReadinessObstacle, findUnseenObstacle, say } from './switchObstacles';
import { devicesOf, findScreens } from './switchTargets';
import { listTurnsAhead, type Turn } from './Turn';

/** Leaves out of a layer what no audience sees. The cursor of a colour pick is taken away before each switch. */
const toVisible = ({ general, cutout, ...layer }: LayerRecord) => ({
  ...{ ...layer, isLock: undefined },
  ...{ general: { ...general, name: undefined }, cutout: { ...cutout, cursor: undefined } },
});

/**
 * Notes what the screens of a turn show at its press. The function that it gives is called when the turn has come, and
 * finds out whether they still show that, apart from what the operator's own earlier presses and edits have changed.
 */
export function noteLook({ guids, ahead, outcome }: Turn) {
  const isHeld = ({ layerIdObj }: LayerRecord) => guids.includes(layerIdObj.screenGuid);
  const read = () => useEditorStore.getState().layerList.filter(isHeld);
  const hasChanged = (before: readonly LayerRecord[], now: readonly LayerRecord[]) =>
    !isEqual(before.map(toVisible), now.map(toVisible));
  const atPress = read();
  const settled = layerEditsSettled(devicesOf(findScreens(guids)));
  let isSettled = false;
  void settled.then(() => {
    isSettled = true;
  });
  /** Whether a change that nobody claims can be the operator's own work, of which a report was lost or says little. */
  const mayBeOwn = () =>
    (!isSettled || ahead.some((turn) => turn.isOwn && !turn.isOver)) &&
    listTurnsAhead(findScreens(guids)).every(({ isOwn }) => isOwn);

  let last = atPress;
  let isTouched = false;
  const stopWatching = stopAll(
    deviceManager.watchSection(Key.layerList, () => {
      const [before, now] = [last, read()];
      last = now;
      const by = findReportUnderWay()?.by;
      if (by === 'another console' || (by === 'nobody' && !mayBeOwn())) isTouched ||= hasChanged(before, now);
    }),
    deviceReportBus.on('layers-corrected', ({ sn, shownLayers }) => {
      const now = readDeviceLayerList(sn).filter(isHeld);
      isTouched ||= !mayBeOwn() && hasChanged(shownLayers.filter(isHeld), now);
    }),
  );
  void outcome.then(stopWatching);

  return async function findObstacle(screens = findScreens(guids)): Promise<string | undefined> {
    const areSettled = await settled;
    await readDoubted(devicesOf(screens), Key.layerList);
    return (
      say('switching-edits-unanswered', !areSettled) ??
      say('switching-preview-changed', isTouched && hasChanged(atPress, read())) ??
      findReadinessObstacle(screens) ??
      findUnseenObstacle(screens)
    );
  };
}
