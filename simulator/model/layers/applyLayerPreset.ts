/*
 * Lays a stored preset over an existing layer in a fixed sequence: plain look fields, source, cut
 * and fill, and last the window. An item that is absent or not enabled is passed over, so the
 * layer keeps what it has there. The values go straight into the given record and its cut layer,
 * and reporting them is left to the caller.
 */
import { getBoundingRect } from '../../../web/common/geometry/rectangles';
import type { LayerRecord } from '../../../web/veskos/foundation/types/layer';
import type { LayerPresetContent } from '../../../web/veskos/foundation/types/layerPreset';
import { findScreenByGuid } from '../screens/lookups';
import type { DeviceState, ServiceState } from '../state';
import { changeSource } from './changeSource';
import { changeCutFill } from './cutAndFill';
import { getScreenOfLayer } from './findLayers';
import { overlay } from './layerEntries';
import { setLayerWindow } from './layerWindows';

type ItemName = Exclude<keyof LayerPresetContent, 'general'>;

/** The items whose fields have the same names in the layer or in its `general`. */
const PLAIN_ITEMS = [
  'flipPreset',
  'borderPreset',
  'maskPreset',
  'effectPreset',
  'cropPreset',
  'shadowPreset',
  'freezePreset',
] as const;

export function applyLayerPreset(
  state: ServiceState,
  device: DeviceState,
  layer: LayerRecord,
  preset: Partial<LayerPresetContent>,
): void {
  const take = <Name extends ItemName>(name: Name) => (preset[name]?.enable ? preset[name] : undefined);

  for (const name of PLAIN_ITEMS) {
    // `enable` is taken off because it only tells whether the item counts, while the layer has an
    // `enable` of its own.
    const { enable: _, ...fields } = take(name) ?? {};
    overlay(layer, fields);
    overlay(layer.general, fields);
  }

  const source = take('sourcePreset')?.source;
  if (source) changeSource(device, layer, source);

  const pairing = take('cutFillPreset');
  // The cut layer comes second in the result. It gets a source only if the preset switches the
  // pairing on.
  const [, cut] = pairing ? changeCutFill(device, layer, pairing.cutFill) : [];
  if (cut && pairing?.cutFill.enable) {
    changeSource(device, cut, pairing.source);
    cut.general.isInverse = pairing.isInverse;
  }

  // The place counts from the corner of the whole screen, also on the device that shows its right half.
  const { guid } = getScreenOfLayer(device, layer);
  // Devices without a share of the screen drop out. With shares at x 0 and x 1920, a preset x of
  // 100 means 100 on both devices, not 2020 on the right one.
  const shares = Object.values(state.devices).flatMap(({ screenList }) => findScreenByGuid({ screenList }, guid) ?? []);
  const origin = getBoundingRect(shares.map(({ mosaic }) => mosaic.window));
  const position = take('posPreset');
  // Size and position fall back separately, so a preset with only a size resizes the layer in
  // place.
  const { width, height } = take('sizePreset') ?? layer.window;
  const { x, y } = position ? { x: origin.x + position.x, y: origin.y + position.y } : layer.window;
  setLayerWindow(device, layer, { x, y, width, height });
}
