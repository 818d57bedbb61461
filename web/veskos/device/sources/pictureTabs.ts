import { LayerSourceType, PictureType, LayerSourceTabLabel as Tab } from '../../foundation/enums/source';
import type { PictureRecord } from '../../foundation/types/picture';
import type { SourceItem } from './sourceItems';

/** The tabs that show a device's gallery. Each shows one kind of its pictures. */
export const PICTURE_KINDS = {
  [Tab.Gallery]: PictureType.BKG,
  [Tab.Bkg]: PictureType.BKG,
  [Tab.LogoPicture]: PictureType.LOGO,
  [Tab.OSDPicture]: PictureType.OSD,
} as const;

export type PictureTab = keyof typeof PICTURE_KINDS;

/** The source type that a layer reports for each kind of picture. */
export const PICTURE_SOURCE_TYPES: Record<PictureType, LayerSourceType> = {
  [PictureType.BKG]: LayerSourceType.BKG,
  [PictureType.LOGO]: LayerSourceType.Logo,
  [PictureType.OSD]: LayerSourceType.pictureOSD,
};

/** Gives a picture as a source. The tab from which it was taken decides what a drop makes of it. */
export const toPictureSource = (
  sn: string,
  { pictureId, pictureObj, general }: Pick<PictureRecord, 'pictureId' | 'pictureObj' | 'general'>,
  sourceTab?: PictureTab,
): SourceItem => ({
  sn,
  sourceType: PICTURE_SOURCE_TYPES[pictureObj.type],
  sourceId: pictureId,
  ...general,
  sourceTab,
});
