// Sends the rectangles of layers to the device that has them.
import { isEqual } from '../../../common/isEqual';
import { putLayersWindow } from '../../api/endpoints/layers';
import { putSystemAuxiliaryAssessLayersWindow } from '../../api/endpoints/system';
import { DeviceReportTag } from '../../foundation/enums/reportTags';
import { tagSequence } from '../../foundation/ids/tagSequence';
import { type LayerEdit, NOT_DONE } from '../history/layerHistory';
import { findEditableLayers, isAccepted, isAffordable } from './editRequests';
import { awaitAnswer } from './editsUnderWay';
import {
  acceptWindows,
  drawWindows,
  getAcceptedWindows,
  holdWindows,
  type LayerWindows,
  toWindowEntries,
} from './windowsAhead';

/** Asks the device whether it has the resources for the layers at their new places. */
const assessLayerWindowChange = (sn: string, windows: LayerWindows) =>
  putSystemAuxiliaryAssessLayersWindow(toWindowEntries(windows), { sn });

/** True when the change is over the device's resources. Without a verdict it counts as that, so nothing is sent. */
export async function checkLayerWindowResource(sn: string, windows: LayerWindows, noticeMs?: number): Promise<boolean> {
  const layers = findEditableLayers([...windows.keys()]);
  return !layers || !isAffordable(await assessLayerWindowChange(sn, windows), layers[0], noticeMs);
}

/**
 * Sends rectangles that the page has drawn already. The caller must hold the layers with `holdWindows`, so that the
 * accepted rectangles are remembered.
 */
export async function sendWindows(sn: string, windows: LayerWindows): Promise<boolean> {
  if (!findEditableLayers([...windows.keys()])) return false;
  const seq = tagSequence.next(DeviceReportTag.layerWindowTag);
  const body = toWindowEntries(windows);
  if (!isAccepted(sn, await awaitAnswer(sn, putLayersWindow(body, seq, { sn })))) return false;
  acceptWindows(windows);
  return true;
}

export const areOnDevice = (windows: LayerWindows) => {
  const accepted = getAcceptedWindows(windows.keys());
  return [...windows].every(([ref, window]) => isEqual(accepted.get(ref), window));
};

/** Gives the edit that returns layers to these rectangles. Gives nothing when the device still has them there. */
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
      const isDone = !(await checkLayerWindowResource(sn, windows)) && (await sendWindows(sn, windows));
      return isDone ? { isDone, reversal: toReversal(sn, origins) } : NOT_DONE;
    } finally {
      release();
    }
  };
