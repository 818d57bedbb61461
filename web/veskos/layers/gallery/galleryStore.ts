import { create } from 'zustand';
import { atEnd } from '../../api/stores/owners';
import type { PictureType } from '../../foundation/enums/source';
import { type CropRecord, releaseCropPreviews } from './cropRecords';

/** Pictures of one device that are chosen for an export or a deletion. */
export interface PictureSelection {
  sn: string;
  pictureType: PictureType;
  selectPictureIds: readonly number[];
}

/** Pictures that have to be cropped or scaled before they are sent to a device. */
export interface CropBatch {
  sn: string;
  pictureType: PictureType;
  imgFileList: readonly CropRecord[];
}

interface GalleryState {
  /** The selected pictures, while a gallery is in its selection mode. */
  selection?: PictureSelection;
  /** The pictures in the crop dialog, while that is open. */
  galleryImgFileList?: CropBatch;
}

/**
 * The store of what the operator is doing in the galleries. The pictures themselves are in the sections of their
 * devices.
 */
export const useGalleryStore = create<GalleryState>(() => ({}));

export const selectPictures = (selection: PictureSelection | undefined) => useGalleryStore.setState({ selection });

export const openCropDialog = (batch: CropBatch) => replaceBatch(batch);
export const closeCropDialog = () => replaceBatch(undefined);

// The ids of pictures mean others as soon as the project of their device is over.
atEnd('device', (sn) => {
  const { selection, galleryImgFileList: batch } = useGalleryStore.getState();
  if (selection?.sn === sn) selectPictures(undefined);
  if (batch?.sn === sn) closeCropDialog();
});

function replaceBatch(next: CropBatch | undefined): void {
  const { galleryImgFileList: old } = useGalleryStore.getState();
  useGalleryStore.setState({ galleryImgFileList: next });
  if (old) releaseCropPreviews(old.imgFileList);
}
