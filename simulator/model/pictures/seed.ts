/*
 * Gives a new device its first gallery: four painted pictures, or none if it has no gallery.
 * `keepPainting` only registers the files, so seeding stays quick.
 */
import { GalleryState, PictureType } from '../../../web/veskos/foundation/enums/source';
import { BUILT_IN_FONT_ID } from '../layers/osdComponents';
import type { Files } from '../machine';
import type { NodeSections } from '../nodes/sections';
import { hasGallery } from './gallery';
import { keepPainting, type PaintedMotif } from './imaging/keepPainting';
import type { PictureSections } from './sections';

const painting = (type: PictureType, name: string, width: number, height: number, motif: PaintedMotif) => ({
  type,
  general: { name, width, height },
  motif,
});

const PAINTINGS = [
  painting(PictureType.BKG, 'Dusk', 1920, 1080, 'dusk'),
  painting(PictureType.BKG, 'Aurora', 1920, 1080, 'aurora'),
  painting(PictureType.LOGO, 'Emblem', 256, 256, 'emblem'),
  painting(PictureType.OSD, 'Lower third', 1440, 240, 'lowerThird'),
];

/**
 * Ids follow the order of `PAINTINGS` from 1, so `lastPictureId` is 4, or 0 without a gallery, and
 * the first import continues from there.
 */
export function seedPictures(device: NodeSections, files: Files): PictureSections {
  const pictureList = (hasGallery(device) ? PAINTINGS : []).map(({ type, general, motif }, index) => ({
    pictureId: index + 1,
    pictureObj: { type },
    general: { ...general },
    file: keepPainting(files, general, motif),
  }));
  return {
    pictureList,
    galleryState: GalleryState.ready,
    lastPictureId: pictureList.length,
    lastFontId: BUILT_IN_FONT_ID,
  };
}
