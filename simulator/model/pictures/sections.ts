import type { GalleryState } from '../../../web/veskos/foundation/enums/source';
import type { PictureRecord } from '../../../web/veskos/foundation/types/picture';

export interface StoredPicture extends Omit<PictureRecord, 'path' | 'used'> {
  /** The path of the picture in `machine.files`. A painted one is kept small, and an export enlarges it. */
  file: string;
}

export interface PictureSections {
  pictureList: StoredPicture[];
  galleryState: GalleryState;
  /** The last id given out. None is used again: a preset that names a deleted picture must not show another. */
  lastPictureId: number;
  lastFontId: number;
  /** The picture on its way into the gallery. It is read through `getIncomingId`. */
  incomingPictureId?: number;
  /** How much space other data takes from every kind of picture. */
  otherDataMB?: number;
  /** A picture that the device does not give up. */
  keptPictureId?: number;
}
