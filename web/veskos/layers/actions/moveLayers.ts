// The window requests of one device.
import { isEqual } from '../../../common/isEqual';
import { putLayersWindow } from '../../api/endpoints/layers';
import { putSystemAuxiliaryAssessLayersWindow } from '../../api/endpoints/system';
import { DeviceReportTag } from '../../foundation/enums/reportTags';
import { tagSequence } from '../../foundation/ids/tagSequence';
import { type LayerEdit, NOT_DONE } from '../history/layerHistory';
import { EDIT_TIMEOUT_MS, findEditableLayers, isAccepted, isAffordable } from './editRequests';
import {
  acceptWindows,
  drawWindows,
  getAcceptedWindows,
  holdWindows,
  type LayerWindows,
  toWindowEntries,
} from './windowsAhead';

/** True when the change is within the device's resources. */
export async function checkLayerWindowResource(sn: string, windows: LayerWindows, noticeMs?: number): Promise<boolean> {
  const layers = findEditableLayers([...windows.keys()]);
  if (!layers) return false;
  const reply = await putSystemAuxiliaryAssessLayersWindow(toWindowEntries(windows), { sn });
  return isAffordable(reply, layers[0], noticeMs);
}

/** The layers are held, and drawn already. */
export async function sendWindows(sn: string, windows: LayerWindows): Promise<boolean> {
  if (!findEditableLayers([...windows.keys()])) return false;
  const seq = tagSequence.next(DeviceReportTag.tag081106);
  const body = toWindowEntries(windows);
  if (!isAccepted(sn, await putLayersWindow(body, seq, { sn, timeoutMs: EDIT_TIMEOUT_MS }))) return false;
  acceptWindows(windows);
  return true;
}

export const areOnDevice = (windows: LayerWindows) => {
  const accepted = getAcceptedWindows(windows.keys());
  return [...windows].every(([ref, window]) => isEqual(accepted.get(ref), window));
};

/** The way back to these rectangles, unless the device has them still. */
export const toReversal = (sn: string, origins: LayerWindows) =>
  areOnDevice(origins) ? undefined : moveLayersTo(sn, origins);

export const moveLayersTo =
  (sn: string, windows: LayerWindows): LayerEdit =>
  async () => {
    const refs = [...windows.keys()];
    if (!findEditableLayers(refs)) return NOT_DONE;
    const release = holdWindows(refs);
    try {
      const origins = getAcceptedWindows(refs);
      drawWindows(windows);
      const isDone = (await checkLayerWindowResource(sn, windows)) && (await sendWindows(sn, windows));
      return isDone ? { isDone, reversal: toReversal(sn, origins) } : NOT_DONE;
    } finally {
      release();
    }
  };
