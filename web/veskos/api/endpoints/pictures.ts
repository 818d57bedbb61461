import { plain, to } from '../client/send';

export const getPictureListDetail = plain('GET picture/list-detail');
export const getPicturePartsDetail = plain('GET picture/parts-detail');
export const putPictureImport = to('PUT picture/import');
export const postPictureCapture = to('POST picture/capture');
export const putPictureGeneral = to('PUT picture/general');

/** Deletes pictures, and gives the ids of those that the device has kept. */
export const deletePicture = to('DELETE picture');

/** Gives a picture as a BMP file. */
export const getPictureExport = to('GET picture/export');
