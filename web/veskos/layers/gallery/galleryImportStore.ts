import { create } from 'zustand';
import type { Size } from '../../../common/geometry/shapes';
import type { PictureType } from '../../foundation/enums/source';
import type { PictureTransferMessage } from '../../foundation/enums/timing';
import type { PictureProgress } from '../../foundation/types/picture';
import type { PictureCut } from './renderPicture';

/** A picture on its way to a device. */
export interface UploadRecord {
  file: File;
  /** The size that the picture is to have on the device. */
  size: Size;
  /** The part to send. Without it the file is sent as it is. */
  cut?: PictureCut;
  /** The picture that this one replaces. */
  pictureId?: number;
}

/** What tells a picture that is being taken in from all others. */
export interface GalleryBefore {
  progress: PictureProgress | undefined;
  heldIds: ReadonlySet<number>;
}

/** What is being done with the gallery of one device. It stays until the operator has seen how it ended. */
export interface GalleryTransfer {
  importType: PictureType;
  actionState: PictureTransferMessage;
  percent: number;
  needImportImages: readonly UploadRecord[];
  uploadedImages: readonly UploadRecord[];
  /** How the gallery was before the picture that is being taken in. Missing while the device takes in none of these. */
  before?: GalleryBefore;
  /** Why the transfer has failed, in the operator's language. */
  galleryError?: string;
}

/** The transfers by serial number. They go on whatever page and screen the operator turns to. @owner atEnd */
export const useGalleryImportStore = create<{
  galleryImportList: Readonly<Record<string, GalleryTransfer | undefined>>;
}>(() => ({ galleryImportList: {} }));

export const getGalleryImport = (sn: string) => useGalleryImportStore.getState().galleryImportList[sn];

export function setGalleryImport(sn: string, transfer: GalleryTransfer | undefined): void {
  useGalleryImportStore.setState(({ galleryImportList }) => ({
    galleryImportList: { ...galleryImportList, [sn]: transfer },
  }));
}

/** Notes how far a transfer is. Changes nothing where none is shown any more. */
export function updateGalleryImport(sn: string, change: Partial<GalleryTransfer>): void {
  const transfer = getGalleryImport(sn);
  if (transfer) setGalleryImport(sn, { ...transfer, ...change });
}
