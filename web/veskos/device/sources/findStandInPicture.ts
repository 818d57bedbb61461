import { LayerSourceType, PictureType } from '../../foundation/enums/source';
import type { LayerRecord, SourceReference } from '../../foundation/types/layer';
import type { PictureRecord } from '../../foundation/types/picture';
import type { LiveBkgItem } from '../../foundation/types/source';

/** What a background's device can show behind all layers. A list that was not read yet is missing. */
interface BackgroundStock {
  pictures: readonly PictureRecord[] | undefined;
  liveBkgs: readonly LiveBkgItem[] | undefined;
}

type Background = Pick<LayerRecord, 'source' | 'layerIdObj'>;

/**
 * Finds the newest picture of the device for a background that has none, or whose picture has gone. Such a background
 * would stay dark when it is switched on. Gives nothing for one that has what it shows.
 */
export function findStandInPicture(background: Background, stock: BackgroundStock): SourceReference | undefined {
  const pictures = (stock.pictures ?? []).filter(({ pictureObj }) => pictureObj.type === PictureType.BKG);
  if (pictures.length === 0 || !isSourceLost(background, stock)) return undefined;
  return { sourceId: Math.max(...pictures.map(({ pictureId }) => pictureId)), sourceType: LayerSourceType.BKG };
}

function isSourceLost({ source: { general }, layerIdObj }: Background, { pictures, liveBkgs }: BackgroundStock) {
  const { sourceId, sourceType } = general;
  switch (sourceType) {
    case LayerSourceType.empty:
      return true;
    case LayerSourceType.BKG:
      return !pictures?.some(({ pictureId }) => pictureId === sourceId);
    case LayerSourceType.liveBKG:
      // A list that could not be read yet tells nothing. The live background may well be there.
      return liveBkgs?.some(({ id, screenGuid }) => id === sourceId && screenGuid === layerIdObj.screenGuid) === false;
    default:
      return false;
  }
}
