import { putLayersLock } from '../../api/endpoints/layers';
import { groupByDevice, uniqueLayerScreens, uniqueLayerSns } from '../../device/layerRules/layersByDevice';
import { DeviceReportTag } from '../../foundation/enums/reportTags';
import { OnOff } from '../../foundation/enums/screen';
import { readSeenTime } from '../../foundation/utils/readInputTime';
import { toOnOff } from '../../foundation/utils/toOnOff';
import { EDIT_TIMEOUT_MS } from '../actions/editRequests';
import { enqueueLayerEdit } from '../actions/editsUnderWay';
import { isInTheWay } from '../actions/isInTheWay';
import { refTo } from '../actions/layerRefs';
import { readTurnedField } from '../actions/readTurnedField';
import { layerSetting } from '../attributes/layerSetting';
import { useEditorStore } from '../layerEditorStore';
import { findLayerSceneBar } from '../lookups/editBars';
import { findToolObstacles } from './toolbarState';

const lockSetting = layerSetting('isLock', {
  findBar: findLayerSceneBar,
  tag: DeviceReportTag.layerLockTag,
  send(entries, device) {
    const body = entries.map((entry) => ({ ...entry, sn: device.sn }));
    return putLayersLock(body, { ...device, timeoutMs: EDIT_TIMEOUT_MS });
  },
});

/**
 * Locks the selected layers, or unlocks them all if one of them is locked when the edits before are done: that may be by
 * the last press. This is no step of the history, so no undo lifts a lock.
 */
export async function toggleLayersLock(): Promise<boolean> {
  if (isInTheWay(findToolObstacles().lock)) return false;
  const layers = useEditorStore.getState().selectedLayerData;
  const refs = layers.map(refTo);
  const edits = groupByDevice(layers).map(([, own]) => lockSetting.toEdit(own, () => isLock));
  const seenUntilMs = readSeenTime();
  let isLock = OnOff.on;
  const edit = async () => {
    isLock = toOnOff(!refs.map((ref) => readTurnedField(ref, 'isLock', seenUntilMs)).includes(OnOff.on));
    return (await Promise.all(edits.map((one) => one()))).every(({ isDone }) => isDone);
  };
  return enqueueLayerEdit(edit, uniqueLayerSns(layers), uniqueLayerScreens(layers));
}
