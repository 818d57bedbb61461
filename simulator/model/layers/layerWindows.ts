import type { Rectangle } from '../../../web/common/geometry/shapes';
import { RATIO_SCALE } from '../../../web/veskos/api/contract/fields';
import { LayerScaleMode } from '../../../web/veskos/foundation/enums/layer';
import type { LayerRecord, MaskEdge } from '../../../web/veskos/foundation/types/layer';
import type { DeviceScreenInfo } from '../../../web/veskos/foundation/types/screen';
import { findCutLayer, getScreenOfLayer, isBackground, listLayers } from './findLayers';
import type { LayerHost } from './sections';

const MIN_CUT_SIZE = 64;
const MASK_EDGES: [MaskEdge, 'width' | 'height'][] = [
  ['top', 'height'],
  ['buttom', 'height'],
  ['left', 'width'],
  ['right', 'width'],
];

/** Whether two rectangles overlap. Those that only touch do not. */
export const overlaps = (a: Rectangle, b: Rectangle) =>
  a.x < b.x + b.width && b.x < a.x + a.width && a.y < b.y + b.height && b.y < a.y + a.height;

export const listCoveredOutputs = (screen: DeviceScreenInfo, window: Rectangle) =>
  screen.mosaic.outputs.filter(({ pos, crop }) => overlaps(window, { ...crop, x: pos.x + crop.x, y: pos.y + crop.y }));

/** Places a layer. Its mask keeps its share of the window, and a cut layer follows its fill layer. */
export function setLayerWindow(device: LayerHost, layer: LayerRecord, { x, y, width, height }: Rectangle): void {
  const window = { x, y, width, height };
  for (const [edge, side] of MASK_EDGES) {
    layer.mask[edge] = Math.round((layer.mask[`${edge}Ratio`] * window[side]) / RATIO_SCALE);
  }
  layer.window = window;
  if (layer.osd?.osdInfo.picture) layer.osd.osdInfo.picture.position = { ...window };
  const outputs = listCoveredOutputs(getScreenOfLayer(device, layer), window);
  layer.general.interfaces = outputs.map(({ interfaceId }) => ({ interfaceId }));

  const cut = findCutLayer(device, layer);
  if (cut) setLayerWindow(device, cut, getCutWindow(window, cut.cutFill.relative));
}

/** Fits the layers to a screen of another size. Backgrounds and layers that follow the canvas take that size. */
export function fitLayersToScreen(device: LayerHost, screen: DeviceScreenInfo): void {
  for (const layer of listLayers(device, screen.screenId)) {
    const follows = isBackground(layer) || layer.scale.mode === LayerScaleMode.followCanvas;
    setLayerWindow(device, layer, follows ? screen.mosaic.window : layer.window);
  }
}

export function getCutWindow(fill: Rectangle, relative: Rectangle): Rectangle {
  const share = (length: number, percent: number) => Math.round((length * percent) / 100);
  return {
    x: fill.x + share(fill.width, relative.x),
    y: fill.y + share(fill.height, relative.y),
    width: Math.max(share(fill.width, relative.width), MIN_CUT_SIZE),
    height: Math.max(share(fill.height, relative.height), MIN_CUT_SIZE),
  };
}
