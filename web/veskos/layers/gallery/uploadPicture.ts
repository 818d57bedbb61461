import type { ChangeReply } from '../../api/client/serviceReply';
import { putPictureImport } from '../../api/endpoints/pictures';
import { PictureType } from '../../foundation/enums/source';
import type { UploadRecord } from './galleryImportStore';
import { LOGO_SIDES } from './pictureLimits';
import { renderAside } from './renderAside';

export const PICTURE_NAME_MAX_BYTES = 32;

/** The name of a picture: that of its file without the extension, as far as a device keeps it. */
export function pictureBaseName(fileName: string): string {
  const encoder = new TextEncoder();
  const signs = [...fileName.replace(/\.[^.]*$/, '')];
  while (encoder.encode(signs.join('')).length > PICTURE_NAME_MAX_BYTES) signs.pop();
  return signs.join('');
}

/** Says what a picture is, for the device that gets it. */
export function buildPictureGeneral({ file, size, pictureId }: UploadRecord, type: PictureType) {
  const longest = type === PictureType.LOGO ? LOGO_SIDES.max : Number.POSITIVE_INFINITY;
  return {
    type: 1 as const,
    pictureObj: { type },
    general: {
      name: pictureBaseName(file.name),
      width: Math.min(Math.floor(size.width), longest),
      height: Math.min(Math.floor(size.height), longest),
    },
    ...(pictureId !== undefined && { pictureId }),
  };
}

/**
 * Sends one picture. It is cropped or scaled only now: of a large batch, one picture at a time is held in memory. The
 * reply comes before the device has taken the picture in.
 */
export async function uploadPicture(
  record: UploadRecord,
  type: PictureType,
  { sn, signal }: { sn: string; signal: AbortSignal },
): Promise<ChangeReply> {
  const { file, cut } = record;
  const drawn = cut && (await renderAside(file, cut, signal));
  const sent = drawn ? new File([drawn], file.name, { type: drawn.type }) : file;
  const general = buildPictureGeneral(record, type);
  const { pictureId } = general;
  const headers = pictureId === undefined ? undefined : { pictureId };
  return putPictureImport({ pictureFile: sent, description: general }, { sn, signal, headers });
}
