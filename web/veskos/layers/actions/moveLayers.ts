// Sends the rectangles of layers to the device that has them.

import { isEqual } from '../../../common/isEqual';
import { putLayersWindow } from '../../api/endpoints/layers';
import { drawAnswered, numberRequest } from '../../device/reports/reportBus';
import { LayerScaleMode } from '../../foundation/enums/layer';
import { DeviceReportTag } from '../../foundation/enums/reportTags';
import { assessWindows } from '../assess/layerQuestions';
import { changeLayerModel } from '../changeLayers';
import { inTurn } from '../history/inTurn';
import { type LayerEdit, NOT_DONE } from '../history/layerHistory';
import { findMoveFlaw } from '../multiviewer/windowRules';
import { findScaleModes, returnScaleModes, type ScaleModes } from '../placement/returnScaleModes';
import { findEditableLayers, isAccepted, isAffordable, repeatLayerChange, unlessEnded } from './editRequests';
import { isInTheWay } from './isInTheWay';
import type { LayerRef } from './layerRefs';
import {
  acceptWindows,
  drawWindows,
  getAcceptedWindows,
  holdWindows,
  type LayerWindows,
  toWindowEntries,
} from './windowsAhead';

/**
 * True when the layers are over the device's resources at their new places. Without a verdict they count as that, so
 * nothing is sent. A drag that goes on gives the time for its notices.
 */
export async function checkLayerWindowResource(sn: string, windows: LayerWindows, noticeMs?: number): Promise<boolean> {
  const layers = findEditableLayers([...windows.keys()]);
  if (!layers) return true;
  const reply = await assessWindows(toWindowEntries(windows), { sn }, noticeMs === undefined);
  return !isAffordable(await unlessEnded([...windows.keys()], reply), layers[0], noticeMs);
}

/**
 * Sends rectangles that the page has drawn already. The caller must hold the layers with `holdWindows`, so that the
 * accepted rectangles are remembered.
 */
export async function sendWindows(sn: string, windows: LayerWindows): Promise<boolean> {
  const refs = [...windows.keys()];
  if (!findEditableLayers(refs)) return false;
  const body = toWindowEntries(windows);
  const seq = numberRequest(DeviceReportTag.layerWindowTag, () => changeLayerModel(body));
  const answer = await repeatLayerChange(refs, () => putLayersWindow(body, { sn, seq }));
  if (!isAccepted(sn, await unlessEnded(refs, answer))) return false;
  acceptWindows(windows);
  // A device no longer places a layer that was moved. The report of that may come after the next edit.
  const freed = body.map(({ sn, layerId }) => ({ sn, layerId, scale: { mode: LayerScaleMode.custom } }));
  drawAnswered(seq, () => changeLayerModel(freed));
  return true;
}

export const areOnDevice = (windows: LayerWindows) => {
  const accepted = getAcceptedWindows(windows.keys());
  return [...windows].every(([ref, window]) => isEqual(accepted.get(ref), window));
};

/** Where a device had layers before they were moved, and the scale modes that had put some of them there. */
export interface Origins {
  windows: LayerWindows;
  modes: ScaleModes;
}

/** Gives where the device has layers now. They must be held. */
export function getOrigins(refs: readonly LayerRef[]): Origins {
  const windows = getAcceptedWindows(refs);
  return { windows, modes: findScaleModes(windows) };
}

/** Gives the edit that returns layers to where they were. Gives nothing when the device still has them there. */
export const toReversal = (sn: string, { windows, modes }: Origins) =>
  areOnDevice(windows) ? undefined : inTurn(moveLayersTo(sn, windows), returnScaleModes(sn, modes));

export const moveLayersTo =
  (sn: string, windows: LayerWindows): LayerEdit =>
  async () => {
    const refs = [...windows.keys()];
    if (!findEditableLayers(refs) || isInTheWay(findMoveFlaw(toWindowEntries(windows)))) return NOT_DONE;
    const release = holdWindows(refs);
    try {
      const origins = getOrigins(refs);
      drawWindows(windows);
      const isDone =
        areOnDevice(windows) || (!(await checkLayerWindowResource(sn, windows)) && (await sendWindows(sn, windows)));
      return isDone ? { isDone, reversal: toReversal(sn, origins) } : NOT_DONE;
    } finally {
      release();
    }
  };
