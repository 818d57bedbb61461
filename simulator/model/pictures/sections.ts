import type { GalleryState } from '../../../web/veskos/foundation/enums/source';
import type { PictureRecord } from '../../../web/veskos/foundation/types/picture';

export interface StoredPicture extends Omit<PictureRecord, 'path' | 'used'> {
  /** Its path in `machine.files`. The file of a painted picture is a small copy, which an export enlarges. */
  file: string;
}

export interface PictureSections {
  pictureList: StoredPicture[];
  galleryState: GalleryState;
  /** No id is given twice: a preset that names a deleted picture or font must not bring up another one. */
  lastPictureId: number;
  lastFontId: number;
  /** Read through `getIncomingId`. */
  incomingPictureId?: number;
  /** Takes space from every kind of picture. */
  otherDataMB?: number;
  /** The device does not give up this picture. */
  keptPictureId?: number;
}
