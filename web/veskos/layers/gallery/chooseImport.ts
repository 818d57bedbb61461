import { newestOnly } from '../../../common/newestOnly';
import { describeRefusal } from '../../api/changes/tellRefusal';
import { isSuccess } from '../../api/client/serviceReply';
import { getPictureExport } from '../../api/endpoints/pictures';
import { chooseFiles } from '../../api/files/chooseFiles';
import { lasting } from '../../api/stores/terms';
import { ReplyCode } from '../../foundation/enums/replyCodes';
import { PictureType } from '../../foundation/enums/source';
import { UploadErrorType as Flaw } from '../../foundation/enums/timing';
import { formatMessage } from '../../foundation/messages/lookup';
import type { PictureRecord } from '../../foundation/types/picture';
import {
  exceedsCount,
  findFileFlaw,
  findSmallFlaw,
  findUploadFlaw,
  formatPictureFlaw,
  PICTURE_EXTENSIONS,
} from './checkPictures';
import { buildCropRecords, toUploadRecord } from './cropRecords';
import { FULL_SIZE } from './exportPictures';
import { getTransferObstacle } from './galleryBusyTip';
import type { UploadRecord } from './galleryImportStore';
import { type CropBatch, closeCropDialog, openCropDialog, useGalleryStore } from './galleryStore';
import { importPictures } from './importQueue';
import { exceedsPictureLimits, getPictureLimits } from './pictureLimits';
import { drawPreview } from './renderAside';
import { readImageSize } from './renderPicture';

/** Why pictures are not imported, in the operator's language. */
type Obstacle = string | undefined;

/** The shell's answer about files that are no pictures. `TOO_LARGE` is for too many bytes at once. */
const NO_PICTURES = 105;
const TOO_LARGE = 104;

/** Lets the operator choose pictures for a device's gallery, on this computer or on a removable disk. */
export const importGalleryPictures = (sn: string, kind: PictureType): Promise<void> =>
  chooseFiles(
    { titleId: 'import-txt', snList: [sn], extensions: PICTURE_EXTENSIONS, isMultiple: true },
    async (path) => {
      const answer = await window.desktopBridge?.handleGalleryImport({ path });
      if (answer?.code === ReplyCode.success) {
        return takePictures(sn, kind, answer.data.map(toPictureFile), kind === PictureType.BKG);
      }
      if (answer?.code === TOO_LARGE) return formatMessage({ id: 'gallery-import-too-large' });
      const isOne = path.length === 1;
      return answer?.code === NO_PICTURES
        ? formatPictureFlaw(isOne ? Flaw.damagedError : Flaw.damagedErrors, sn, kind)
        : formatMessage({ id: 'import-fail' });
    },
  );

export function toPictureFile({ fileData, name, type }: { fileData?: Uint8Array; name: string; type: string }): File {
  const extension = type.toLowerCase();
  const content = fileData ? [fileData as Uint8Array<ArrayBuffer>] : [];
  return new File(content, name, { type: `image/${extension === 'jpg' ? 'jpeg' : extension}` });
}

/** Imports files that were dropped on a gallery. */
export const importDroppedGalleryPictures = (sn: string, kind: PictureType, files: readonly File[]) =>
  takePictures(sn, kind, files, false);

/**
 * Imports pictures, all or none. Those that are larger than the device takes are cropped first. Backgrounds that were
 * chosen in a dialog must have the right size already.
 */
async function takePictures(
  sn: string,
  kind: PictureType,
  files: readonly File[],
  mustFit: boolean,
): Promise<Obstacle> {
  const isSameDevice = lasting(sn);
  const obstacle = getTransferObstacle(sn);
  if (obstacle || files.length === 0) return obstacle;
  const uploads: UploadRecord[] = await Promise.all(
    files.map(async (file) => ({ file, size: await readImageSize(file) })),
  );
  // Large files take a while to read, and another transfer may have begun meanwhile.
  const late = getTransferObstacle(sn);
  if (late) return late;
  const limits = getPictureLimits(sn, kind);
  const isTooLarge = uploads.some(({ size }) => exceedsPictureLimits(size, limits));
  const flaw =
    findFileFlaw(uploads) ??
    (exceedsCount(sn, kind, uploads.length) ? Flaw.maxNumberError : undefined) ??
    (isTooLarge && !mustFit ? findSmallFlaw(uploads, limits) : findUploadFlaw(sn, kind, uploads));
  if (flaw !== undefined) return formatPictureFlaw(flaw, sn, kind);

  const previewed =
    isTooLarge &&
    (await Promise.all(
      uploads.map(async (upload) => ({ ...upload, preview: await drawPreview(upload.file, upload.size) })),
    ));
  if (!isSameDevice()) return undefined;
  if (previewed) openCropDialog({ sn, pictureType: kind, imgFileList: buildCropRecords(previewed, limits) });
  else void importPictures(sn, kind, uploads);
  return undefined;
}

/** Says why the pictures cannot be sent as they are cropped now. */
export function findCropObstacle({ sn, pictureType, imgFileList }: CropBatch): Obstacle {
  const flaw = findUploadFlaw(sn, pictureType, imgFileList.map(toUploadRecord));
  return flaw === undefined ? getTransferObstacle(sn) : formatPictureFlaw(flaw, sn, pictureType);
}

/** Sends the pictures of the crop dialog, and closes it. Gives the reason when they cannot be sent any more. */
export function importCroppedPictures(batch: CropBatch): Obstacle {
  const obstacle = findCropObstacle(batch);
  if (obstacle) return obstacle;
  const { sn, pictureType, imgFileList } = batch;
  void importPictures(sn, pictureType, imgFileList.map(toUploadRecord));
  closeCropDialog();
  return undefined;
}

/** The last request for a crop. The pictures of older ones, which come late, must not open a dialog over it. */
const crops = newestOnly();

/** Opens the crop dialog for a picture that a device has already. The result takes its place. */
export async function cropGalleryPicture(
  sn: string,
  { pictureId, pictureObj, general }: PictureRecord,
): Promise<Obstacle> {
  const obstacle = getTransferObstacle(sn);
  if (obstacle) return obstacle;
  const isNewest = crops.begin();
  const isSameDevice = lasting(sn);
  const reply = await getPictureExport({ pictureId, ...FULL_SIZE }, { sn });
  if (!isSuccess(reply)) return isSameDevice() ? describeRefusal(reply) : undefined;
  const file = new File([reply.data], `${general.name}.bmp`, { type: 'image/bmp' });
  const upload = { file, size: await readImageSize(file), pictureId };
  if (findFileFlaw([upload]) !== undefined) return formatMessage({ id: 'gallery-picture-unreadable' });
  // Pictures that the operator is cropping already stay in the dialog.
  if (!isNewest() || !isSameDevice() || useGalleryStore.getState().galleryImgFileList) return undefined;
  const limits = getPictureLimits(sn, pictureObj.type);
  openCropDialog({ sn, pictureType: pictureObj.type, imgFileList: buildCropRecords([upload], limits) });
  return undefined;
}
