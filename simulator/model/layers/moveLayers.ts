/*
 * Changes where layers lie on a screen and in which order they are stacked. A move writes all
 * windows first, then checks them, and then reports them together with any change of outputs.
 * Restacking only changes the state and leaves the report to its caller, as does working out the
 * window for a scale mode.
 */
import type { Rectangle } from '../../../web/common/geometry/shapes';
import { LayerScaleMode, LayerZOrderType } from '../../../web/veskos/foundation/enums/layer';
import { DeviceReportTag } from '../../../web/veskos/foundation/enums/reportTags';
import type { LayerRecord } from '../../../web/veskos/foundation/types/layer';
import { refuse } from '../Refusal';
import type { DeviceState } from '../state';
import type { Step } from '../transact';
import { findCutLayer, getScreenOfLayer, listStack } from './findLayers';
import { reportLayerResources, reportLayers, reportScreenResources } from './layerReports';
import { findSource } from './layerSources';
import { setLayerWindow } from './layerWindows';
import { requireFreeWindows } from './multiviewerWindows';

export type LayerMove = [layer: LayerRecord, window: Rectangle];

/** Reports the windows, and the resources only when a layer has come to lie on other outputs. */
export function moveLayers(step: Step, device: DeviceState, moves: LayerMove[]): void {
  const outputsOf = ({ general }: LayerRecord) => JSON.stringify(general.interfaces);
  const moved = moves.flatMap(([layer]) => [layer, findCutLayer(device, layer) ?? layer]);
  // Taken before any window is written, because the records are changed in place. It matches
  // `moved` by index, where a layer without a cut layer stands twice.
  const before = moved.map(outputsOf);
  for (const [layer, window] of moves) setLayerWindow(device, layer, window);
  // The check reads the windows from the records, so it has to follow the last move: two
  // multiviewer windows that swap places would collide if each were checked on its own.
  requireFreeWindows(device, moved);
  const crossing = moved.filter((layer, at) => outputsOf(layer) !== before[at]);

  reportLayers(step, device, DeviceReportTag.layerWindowTag, moved, ({ window }) => ({ window }));
  reportLayerResources(step, device, crossing);
  if (crossing.length > 0) reportScreenResources(step, device);
}

/** The window that follows from the layer's scale mode. */
export function getScaledWindow(device: DeviceState, layer: LayerRecord): Rectangle {
  if (layer.scale.mode === LayerScaleMode.custom) return layer.window;
  if (layer.scale.mode !== LayerScaleMode.ptp) return getScreenOfLayer(device, layer).mosaic.window;
  const size = findSource(device, layer.source.general)?.size;
  // Point-to-point keeps the corner and takes the size of the source; without a source or a width
  // the window stays as it is.
  return size?.width ? { ...layer.window, width: size.width, height: size.height } : layer.window;
}

export function restackLayer(device: DeviceState, layer: LayerRecord, direction: LayerZOrderType): void {
  const stack = listStack(device, layer);
  const from = stack.indexOf(layer);
  if (from < 0) refuse(`layer ${layer.layerId} has no place in the stack`);
  const to = {
    [LayerZOrderType.Forward]: from + 1,
    [LayerZOrderType.Backward]: Math.max(from - 1, 0),
    [LayerZOrderType.Top]: stack.length,
    [LayerZOrderType.Bottom]: 0,
  }[direction];
  // The inner splice runs first, so `to` counts in the shortened stack. With [A, B, C], moving B
  // forward gives to = 2 and [A, C, B]. A place past the end is clamped by splice, but a negative
  // one would count from the end, hence the Math.max above.
  stack.splice(to, 0, ...stack.splice(from, 1));
  stack.forEach((stacked, place) => {
    stacked.zorder = place + 1;
    const cut = findCutLayer(device, stacked);
    if (cut) cut.zorder = stacked.zorder;
  });
}
