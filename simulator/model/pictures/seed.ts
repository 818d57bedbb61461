import { GalleryState, PictureType } from '../../../web/veskos/foundation/enums/source';
import { BUILT_IN_FONT_ID } from '../layers/osdComponents';
import type { Files } from '../machine';
import type { NodeSections } from '../nodes/sections';
import { hasGallery } from './gallery';
import { encodePng } from './imaging/codecs';
import { aurora, dusk, emblem, lowerThird } from './imaging/motifs';
import { type Motif, paintSmall } from './imaging/raster';
import type { PictureSections } from './sections';

function painting(type: PictureType, name: string, width: number, height: number, motif: Motif) {
  const general = { name, width, height };
  let png: Uint8Array | undefined;
  // Painted once for all devices and seeds.
  return { type, general, getPng: () => (png ??= encodePng(paintSmall(general, motif))) };
}

const PAINTINGS = [
  painting(PictureType.BKG, 'Dusk', 1920, 1080, dusk),
  painting(PictureType.BKG, 'Aurora', 1920, 1080, aurora),
  painting(PictureType.LOGO, 'Emblem', 256, 256, emblem),
  painting(PictureType.OSD, 'Lower third', 1440, 240, lowerThird),
];

export function seedPictures(device: NodeSections, files: Files): PictureSections {
  const pictureList = (hasGallery(device) ? PAINTINGS : []).map(({ type, general, getPng }, index) => ({
    pictureId: index + 1,
    pictureObj: { type },
    general: { ...general },
    file: files.keep(getPng(), 'png'),
  }));
  return {
    pictureList,
    galleryState: GalleryState.ready,
    lastPictureId: pictureList.length,
    lastFontId: BUILT_IN_FONT_ID,
  };
}
