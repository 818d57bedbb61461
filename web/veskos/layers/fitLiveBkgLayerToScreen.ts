import type { Rectangle } from '../../common/geometry/shapes';
import { LayerSourceType } from '../foundation/enums/source';
import { readScreen } from '../screens/stores/screenStore';

/** Gives the layer of a live background the size of its screen, which it covers whatever the size of its sources. */
export function fitLiveBkgLayerToScreen<Layer extends { window: Rectangle }>(
  layer: Layer,
  screenGuid: string,
  sourceType: LayerSourceType | undefined,
): Layer {
  if (sourceType !== LayerSourceType.liveBKG) return layer;
  const window = readScreen(screenGuid)?.mosaic.window;
  return window ? { ...layer, window } : layer;
}
