import { LayerTypeBit } from '../../../foundation/enums/deviceData';
import type { LibrarySource } from '../../../inputs/sources/librarySource';
import { SceneThumbnail } from '../../../layers/SceneThumbnail';

/** A live background with its sources on their outputs. It fills its parent. */
export function LiveBkgPicture({ sn, sourceId, sourceType, width, height }: LibrarySource) {
  const screen = { x: 0, y: 0, width, height };
  const layer = { sn, layerId: sourceId, zorder: 0, layerIdObj: { type: LayerTypeBit.bkg }, window: screen };
  return <SceneThumbnail screen={screen} layers={[{ ...layer, source: { general: { sourceId, sourceType } } }]} />;
}
