import { putLayersLock } from '../../api/endpoints/layers';
import { DeviceReportTag } from '../../foundation/enums/reportTags';
import { OnOff } from '../../foundation/enums/screen';
import { tagSequence } from '../../foundation/ids/tagSequence';
import { EDIT_TIMEOUT_MS } from '../actions/editRequests';
import { enqueueLayerEdit } from '../actions/editsUnderWay';
import { isInTheWay } from '../actions/isInTheWay';
import { layerField } from '../attributes/layerField';
import { useEditorStore } from '../layerEditorStore';
import { findLayerSceneBar } from '../lookups/editBars';
import { groupByDevice, uniqueLayerSns } from '../lookups/layersByDevice';
import { findToolObstacles } from './toolbarState';

const setLock = layerField('isLock', {
  findBar: findLayerSceneBar,
  send(sn, edits) {
    const body = edits.map(({ id, value }) => ({ layerId: id, sn, isLock: value }));
    const seq = tagSequence.next(DeviceReportTag.layerLockTag);
    return putLayersLock(body, { sn, seq, timeoutMs: EDIT_TIMEOUT_MS });
  },
});

/**
 * Locks the selected layers, or unlocks them all if one of them is locked. This is no step of the history, so no undo
 * lifts a lock.
 */
export async function toggleLayersLock(): Promise<boolean> {
  if (isInTheWay(findToolObstacles().lock)) return false;
  const layers = useEditorStore.getState().selectedLayerData;
  const isLock = layers.some((layer) => layer.isLock === OnOff.on) ? OnOff.off : OnOff.on;
  const edits = groupByDevice(layers).map(([, own]) => setLock(own, () => isLock));
  return enqueueLayerEdit(
    async () => (await Promise.all(edits.map((edit) => edit()))).every(({ isDone }) => isDone),
    uniqueLayerSns(layers),
  );
}
