import type { Rectangle } from '../../../common/geometry/shapes';
import { isEqual } from '../../../common/isEqual';
import { getWindowCoveredOutputIds } from '../../device/geometry/outputGeometry';
import { withOutputsOf } from '../../device/screenRules/screenOutputs';
import { RESOURCE_OVER_TIPS_TIME } from '../assess/passesAssessment';
import type { EditResult } from '../history/layerHistory';
import { findLayerBar } from '../lookups/editBars';
import { findEditorScreen } from '../lookups/findEditorScreen';
import { findMoveFlaw } from '../multiviewer/windowRules';
import { returnScaleModes } from '../placement/returnScaleModes';
import { findEditableLayers } from './editRequests';
import { isInTheWay } from './isInTheWay';
import { findReferredLayer, type LayerRef } from './layerRefs';
import { areOnDevice, checkLayerWindowResource, getOrigins, type Origins, sendWindows, toReversal } from './moveLayers';
import type { WindowEntry } from './windowChange';
import { drawWindows, getAcceptedWindows, holdWindows, type LayerWindows, toWindowEntries } from './windowsAhead';

/**
 * One device's share of a gesture: those of the moved or resized layers that belong to the device. `draw` shows a step
 * at once. The methods that send requests are called from the edit queue, in their turn.
 */
export class DeviceGesture {
  readonly release: () => void;
  private readonly drawn = new Map<LayerRef, Rectangle>();
  /**
   * Where the device had the layers before the gesture. This is known only once the edits before the gesture have been
   * answered.
   */
  private origins: Origins | undefined;
  /** Set when the layers may no longer be edited. The rest of the gesture is then ignored. */
  private isBrokenOff = false;

  constructor(
    readonly sn: string,
    private readonly refs: readonly LayerRef[],
  ) {
    this.release = holdWindows(refs);
  }

  draw(entries: readonly WindowEntry[]): void {
    if (this.isBrokenOff) return;
    for (const { sn, layerId, window } of entries) {
      const ref = this.refs.find((held) => held.sn === sn && held.layerId === layerId);
      if (ref) this.drawn.set(ref, window);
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
    this.origins ??= getOrigins(this.refs);
    if (!this.isBrokenOff && !findEditableLayers(this.refs)) {
      this.isBrokenOff = true;
      drawWindows(getAcceptedWindows(this.refs));
    }
    return !this.isBrokenOff;
  }

  private end(isDone: boolean): EditResult {
    const reversal = this.origins && this.refs.every(findReferredLayer) ? toReversal(this.sn, this.origins) : undefined;
    this.release();
    return { isDone, reversal };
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
