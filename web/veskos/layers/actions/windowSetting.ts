// The place of layers, as a setting: it is drawn at once, and their device gets the newest rectangles.

import type { Rectangle } from '../../../common/geometry/shapes';
import { isEqual } from '../../../common/isEqual';
import { putLayersWindow } from '../../api/endpoints/layers';
import type { LayerWindowEntry } from '../../device/geometry/layerWindow';
import { getWindowCoveredOutputIds } from '../../device/geometry/outputGeometry';
import { addCutCompanionWindows } from '../../device/layerRules/cutCompanions';
import { findLayer } from '../../device/layerRules/layerLookup';
import { drawAnswered } from '../../device/reports/reportBus';
import { withOutputsOf } from '../../device/screenRules/screenOutputs';
import { LayerScaleMode } from '../../foundation/enums/layer';
import { DeviceReportTag } from '../../foundation/enums/reportTags';
import { assessWindows } from '../assess/layerQuestions';
import { RESOURCE_OVER_TIPS_TIME } from '../assess/passesAssessment';
import { layerSetting } from '../attributes/layerSetting';
import { changeLayerModel } from '../changeLayers';
import type { EditorLayer } from '../editorTypes';
import { type LayerEdit, NOT_DONE } from '../history/layerHistory';
import { useEditorStore } from '../layerEditorStore';
import { findEditorScreen } from '../lookups/findEditorScreen';
import { findMoveFlaw } from '../multiviewer/windowRules';
import { findScaleModes, returnScaleModes } from '../placement/returnScaleModes';
import { isAffordable, unlessEnded } from './editRequests';
import { isInTheWay } from './isInTheWay';
import { findReferredLayer, type LayerRef, refTo } from './layerRefs';

/** Adds the cut layers, which move along with their fill layers. */
const withCutLayers = (entries: readonly LayerWindowEntry[]) =>
  addCutCompanionWindows(entries, useEditorStore.getState().layerList);

export const windowSetting = layerSetting('window', {
  tag: DeviceReportTag.layerWindowTag,
  // While a device is answering, only the newest rectangles wait, so that a slow one shows no trail afterwards.
  pace: { everyMs: 0 },
  isPlace: true,
  draw: (entries) => changeLayerModel(withCutLayers(entries)),
  send: (entries, device) =>
    putLayersWindow(withCutLayers(entries.map(({ layerId, window }) => ({ layerId, sn: device.sn, window }))), device),
  // A device no longer places a layer that was moved. The report of that may come after the next edit.
  drawTaken(entries, seq) {
    const freed = withCutLayers(entries).map(({ sn, layerId }) => ({
      sn,
      layerId,
      scale: { mode: LayerScaleMode.custom },
    }));
    drawAnswered(seq, () => changeLayerModel(freed));
  },
  noteEnded(sn, layers) {
    const modes = findScaleModes(layers);
    return modes.size > 0 ? returnScaleModes(sn, modes) : undefined;
  },
  async check(sn, windows, { isLast, accepted }) {
    const entries = windows.map(({ layerId, window }) => ({ layerId, sn, window }));
    const flaw = findMoveFlaw(withCutLayers(entries));
    if (flaw) {
      if (isLast) isInTheWay(flaw);
      return false;
    }
    const isAsked = isLast || entries.some((entry, at) => reachesOtherOutputs(entry, accepted[at]));
    return !isAsked || !(await checkLayerWindowResource(sn, entries, isLast ? undefined : RESOURCE_OVER_TIPS_TIME));
  },
});

/**
 * Says whether a layer would cover other outputs than before. Only then can it need other resources, so only then is the
 * device asked before a step of a drag.
 */
function reachesOtherOutputs(entry: LayerWindowEntry, accepted = entry.window): boolean {
  const screen = findEditorScreen(findLayer(useEditorStore.getState().layerList, entry)?.layerIdObj.screenGuid);
  if (!screen) return true;
  const own = withOutputsOf(entry.sn, screen);
  return !isEqual(getWindowCoveredOutputIds(accepted, own), getWindowCoveredOutputIds(entry.window, own));
}

/**
 * True when the layers are over the device's resources at their new places. Without a verdict they count as that, so
 * nothing is sent. A drag that goes on gives the time for its notices.
 */
async function checkLayerWindowResource(
  sn: string,
  entries: readonly LayerWindowEntry[],
  noticeMs?: number,
): Promise<boolean> {
  const layer = entries[0] && findLayer(useEditorStore.getState().layerList, entries[0]);
  if (!layer) return true;
  const refs = entries.map(refTo);
  const reply = await assessWindows(withCutLayers(entries), { sn }, noticeMs === undefined);
  return !isAffordable(await unlessEnded(refs, reply), layer, noticeMs);
}

/** Where each layer is to lie. */
type LayerWindows = ReadonlyMap<LayerRef, Rectangle>;

/** Makes the change that brings layers to their places, wherever they are. */
export const toPlaces =
  (windows: LayerWindows) =>
  (current: Rectangle, layer: EditorLayer): Rectangle =>
    windows.get(refTo(layer)) ?? current;

/** Lists the layers that lie elsewhere. One that is sent to the place that it has would lose its scale mode. */
export const listMoved = (layers: readonly EditorLayer[], windows: LayerWindows) =>
  layers.filter((layer) => !isEqual(layer.window, windows.get(refTo(layer))));

/** Makes the edit that moves layers of one device in its turn, such as one that takes another edit back. */
export const moveLayersTo =
  (windows: LayerWindows): LayerEdit =>
  async () => {
    const layers = [...windows.keys()].flatMap((ref) => findReferredLayer(ref) ?? []);
    if (layers.length < windows.size) return NOT_DONE;
    return windowSetting.toEdit(listMoved(layers, windows), toPlaces(windows))();
  };
