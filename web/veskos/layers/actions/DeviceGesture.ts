// Moves layers of one device, whether by the operator's hand, by a tool, by a drop or by an undo.

import type { Rectangle } from '../../../common/geometry/shapes';
import { isEqual } from '../../../common/isEqual';
import { putLayersWindow } from '../../api/endpoints/layers';
import type { LayerWindowEntry } from '../../device/geometry/layerWindow';
import { getWindowCoveredOutputIds } from '../../device/geometry/outputGeometry';
import { findLayer } from '../../device/layerRules/layerLookup';
import { drawAnswered, numberRequest } from '../../device/reports/reportBus';
import { withOutputsOf } from '../../device/screenRules/screenOutputs';
import { LayerScaleMode } from '../../foundation/enums/layer';
import { DeviceReportTag } from '../../foundation/enums/reportTags';
import { assessWindows } from '../assess/layerQuestions';
import { RESOURCE_OVER_TIPS_TIME } from '../assess/passesAssessment';
import { changeLayerModel } from '../changeLayers';
import { inTurn } from '../history/inTurn';
import { type EditResult, type LayerEdit, NOT_DONE } from '../history/layerHistory';
import { findLayerBar } from '../lookups/editBars';
import { findEditorScreen } from '../lookups/findEditorScreen';
import { findMoveFlaw } from '../multiviewer/windowRules';
import { findScaleModes, returnScaleModes } from '../placement/returnScaleModes';
import { findEditableLayers, isAccepted, isAffordable, repeatLayerChange, unlessEnded } from './editRequests';
import { isInTheWay } from './isInTheWay';
import { findReferredLayer, type LayerRef } from './layerRefs';
import {
  acceptWindows,
  areOnDevice,
  drawWindows,
  getAcceptedWindows,
  holdWindows,
  type LayerWindows,
  toWindowEntries,
} from './windowsAhead';

/**
 * One device's share of a gesture: those of the moved or resized layers that belong to the device. `draw` shows a step
 * at once. The methods that send requests are called from the edit queue, in their turn.
 */
export class DeviceGesture {
  readonly release: () => void;
  private readonly drawn = new Map<LayerRef, Rectangle>();
  /**
   * Where the device had the layers before the gesture, and the scale modes that had put some of them there. This is known
   * only once the edits before the gesture have been answered.
   */
  private origins: { windows: LayerWindows; modes: ReturnType<typeof findScaleModes> } | undefined;
  /** Set when the layers may no longer be edited. The rest of the gesture is then ignored. */
  private isBrokenOff = false;

  constructor(
    readonly sn: string,
    private readonly refs: readonly LayerRef[],
  ) {
    this.release = holdWindows(refs);
  }

  draw(entries: readonly LayerWindowEntry[]): void {
    if (this.isBrokenOff) return;
    for (const ref of this.refs) {
      const window = findLayer(entries, ref)?.window;
      if (window) this.drawn.set(ref, window);
    }
    drawWindows(this.drawn);
  }

  /**
   * Sends the newest rectangles of the layers. A step that the device refuses, or has no resources for, is skipped: the
   * layers stay under the pointer, and the next step is tried.
   */
  async sendMove(): Promise<void> {
    const windows = new Map(this.drawn);
    if (!this.mayGoOn() || areOnDevice(windows) || findMoveFlaw(toWindowEntries(windows))) return;
    if (reachesOtherOutputs(windows) && (await checkLayerWindowResource(this.sn, windows, RESOURCE_OVER_TIPS_TIME))) {
      return;
    }
    await sendWindows(this.sn, windows);
  }

  /**
   * Ends the gesture where the operator has let the layers go. If the device refuses that place, the layers return to
   * where they were before the gesture.
   */
  async finish(): Promise<EditResult> {
    const { sn, drawn } = this;
    const isDone =
      this.mayGoOn() &&
      !isInTheWay(findMoveFlaw(toWindowEntries(drawn))) &&
      (areOnDevice(drawn) || (!(await checkLayerWindowResource(sn, drawn)) && (await sendWindows(sn, drawn))));
    return isDone ? this.end(true) : { ...(await this.cancel()), isDone };
  }

  /** Returns the layers to where they were before the gesture, on the page and on the device. */
  async cancel(): Promise<EditResult> {
    const { origins } = this;
    if (!origins || areOnDevice(origins.windows)) return this.end(!this.isBrokenOff);
    if (this.isBrokenOff || !this.refs.every(isEditable)) return this.end(false);
    drawWindows(origins.windows);
    if (!(await sendWindows(this.sn, origins.windows))) return this.end(false);
    return this.end((await returnScaleModes(this.sn, origins.modes)()).isDone);
  }

  /**
   * Says whether the layers may still be edited. If not, they are drawn where the device has them, and the gesture
   * breaks off.
   */
  private mayGoOn(): boolean {
    if (!this.origins) {
      const windows = getAcceptedWindows(this.refs);
      this.origins = { windows, modes: findScaleModes(windows) };
    }
    if (!this.isBrokenOff && !findEditableLayers(this.refs)) {
      this.isBrokenOff = true;
      drawWindows(getAcceptedWindows(this.refs));
    }
    return !this.isBrokenOff;
  }

  private end(isDone: boolean): EditResult {
    const { sn, refs, origins } = this;
    const isMoved = origins && refs.every(findReferredLayer) && !areOnDevice(origins.windows);
    this.release();
    return {
      isDone,
      reversal: isMoved ? inTurn(moveLayersTo(sn, origins.windows), returnScaleModes(sn, origins.modes)) : undefined,
    };
  }
}

function isEditable(ref: LayerRef): boolean {
  const layer = findReferredLayer(ref);
  return layer !== undefined && !findLayerBar(layer);
}

/**
 * Says whether a layer would cover other outputs than before. Only then can it need other resources, so only then is
 * the device asked before a step of a drag.
 */
function reachesOtherOutputs(windows: LayerWindows): boolean {
  return [...getAcceptedWindows(windows.keys())].some(([ref, accepted]) => {
    const guid = findReferredLayer(ref)?.layerIdObj.screenGuid;
    const screen = findEditorScreen(guid);
    if (!screen) return true;
    const own = withOutputsOf(ref.sn, screen);
    return !isEqual(
      getWindowCoveredOutputIds(accepted, own),
      getWindowCoveredOutputIds(windows.get(ref) ?? accepted, own),
    );
  });
}

/**
 * True when the layers are over the device's resources at their new places. Without a verdict they count as that, so
 * nothing is sent. A drag that goes on gives the time for its notices.
 */
async function checkLayerWindowResource(sn: string, windows: LayerWindows, noticeMs?: number): Promise<boolean> {
  const layers = findEditableLayers([...windows.keys()]);
  if (!layers) return true;
  const reply = await assessWindows(toWindowEntries(windows), { sn }, noticeMs === undefined);
  return !isAffordable(await unlessEnded([...windows.keys()], reply), layers[0], noticeMs);
}

/** Sends rectangles that are drawn already. */
async function sendWindows(sn: string, windows: LayerWindows): Promise<boolean> {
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

/** Makes the edit that moves layers in one go, such as one that takes a gesture back. */
export const moveLayersTo =
  (sn: string, windows: LayerWindows): LayerEdit =>
  async () => {
    const refs = [...windows.keys()];
    const entries = toWindowEntries(windows);
    if (!findEditableLayers(refs) || isInTheWay(findMoveFlaw(entries))) return NOT_DONE;
    const gesture = new DeviceGesture(sn, refs);
    gesture.draw(entries);
    return gesture.finish().finally(gesture.release);
  };
