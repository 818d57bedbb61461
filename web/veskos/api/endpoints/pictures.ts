import { PictureVariant } from '../../foundation/enums/source';
import type { RequestControls } from '../client/httpClients';
import { type DeviceTarget, type ListedDevice, send } from '../client/send';
import type { Body } from '../contract/index';

const MULTIPART = { contentType: 'multipart/form-data' };

export const getPictureListDetail = (target?: DeviceTarget) => send('GET picture/list-detail', { target });

export const getPicturePartsDetail = (target?: DeviceTarget) => send('GET picture/parts-detail', { target });

type UploadControls = Pick<RequestControls, 'signal' | 'onUploadProgress'>;

/** Sends a picture to the current device. `description` is the JSON text of a `pictureDescription`. */
export const putPictureImport = (pictureFile: File, description: string, controls: UploadControls = {}) =>
  send('PUT picture/import', { body: toForm(pictureFile, description), headers: MULTIPART, ...controls });

/** Sends a picture to this device. Throws when the description is no JSON text. */
export function putPictureImportToDevice(
  { sn }: ListedDevice,
  pictureFile: File,
  description: string,
  controls: UploadControls = {},
) {
  const { pictureId } = JSON.parse(description) as { pictureId?: number };
  const headers = pictureId === undefined ? MULTIPART : { ...MULTIPART, pictureId };
  return send('PUT picture/import', { sn, body: toForm(pictureFile, description), headers, ...controls });
}

function toForm(pictureFile: File, description: string): FormData {
  const form = new FormData();
  form.append('pictureFile', pictureFile);
  form.append('description', description);
  return form;
}

export const postPictureCapture = (body: Body<'POST picture/capture'>, device: ListedDevice) =>
  send('POST picture/capture', { body, target: device });

export const putPictureGeneral = (body: Body<'PUT picture/general'>, device: ListedDevice) =>
  send('PUT picture/general', { body, target: device });

/** Deletes pictures, and gives the ids of those that the device has kept. */
export const deletePicture = (pictureIds: number[], device: ListedDevice) =>
  send('DELETE picture', { body: { pictureIds }, target: device });

/** Gives the picture in its full size, as a BMP file. */
export const getPictureExport = (pictureId: number, device: ListedDevice) =>
  send('GET picture/export', { query: { pictureId, pictureType: PictureVariant.Origin, type: 1 }, target: device });
