import { isEqual } from '../../../common/isEqual';
import { getWindowCoveredOutputIds } from '../../device/geometry/outputGeometry';
import { withOutputsOf } from '../../device/screenRules/screenOutputs';
import type { Rectangle } from '../../foundation/types/geometry';
import { RESOURCE_OVER_TIPS_TIME } from '../assess/passesAssessment';
import type { EditResult } from '../history/layerHistory';
import { findLayerBar } from '../lookups/editBars';
import { findEditorScreen } from '../lookups/findEditorScreen';
import { findEditableLayers } from './editRequests';
import type { WindowEntry } from './layerAction';
import { findReferredLayer, type LayerRef } from './layerRefs';
import { areOnDevice, checkLayerWindowResource, sendWindows, toReversal } from './moveLayers';
import { drawWindows, getAcceptedWindows, holdWindows, type LayerWindows } from './windowsAhead';

/** One device's share of a gesture. Drawing happens at once; the three that send are called in their turn. */
export class DeviceGesture {
  private readonly release: () => void;
  private readonly drawn = new Map<LayerRef, Rectangle>();
  /** Known only when the edits before this gesture have been answered. */
  private origins: LayerWindows | undefined;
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

  /** Sends the newest rectangles. A place that the device cannot afford, or refuses, is passed over. */
  async sendMove(): Promise<void> {
    const windows = new Map(this.drawn);
    if (!this.mayGoOn() || areOnDevice(windows)) return;
    if (reachesOtherOutputs(windows) && (await checkLayerWindowResource(this.sn, windows, RESOURCE_OVER_TIPS_TIME))) {
      return;
    }
    await sendWindows(this.sn, windows);
  }

  /** Layers that cannot stay where they were let go return to where the gesture found them. */
  async finish(): Promise<EditResult> {
    const { sn, drawn } = this;
    const isDone =
      this.mayGoOn() &&
      (areOnDevice(drawn) || (!(await checkLayerWindowResource(sn, drawn)) && (await sendWindows(sn, drawn))));
    return isDone ? this.end(true) : this.cancel();
  }

  async cancel(): Promise<EditResult> {
    const { origins } = this;
    if (origins && !this.isBrokenOff && !areOnDevice(origins) && this.refs.every(isEditable)) {
      drawWindows(origins);
      await sendWindows(this.sn, origins);
    }
    return this.end(false);
  }

  /** Once the layers may not be edited, the rest of the gesture is ignored. */
  private mayGoOn(): boolean {
    this.origins ??= getAcceptedWindows(this.refs);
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

/** Only then does a step of a drag need other resources than the layer has. */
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
