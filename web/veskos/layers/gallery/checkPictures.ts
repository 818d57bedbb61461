import type { Size } from '../../../common/geometry/shapes';
import { PictureType } from '../../foundation/enums/source';
import { UploadErrorType as Flaw } from '../../foundation/enums/timing';
import { formatMessage, type MessageId } from '../../foundation/messages/lookup';
import { readDevicePictureList } from '../../foundation/stores/readDeviceSections';
import { formatSize } from '../../foundation/utils/formatTiming';
import type { UploadRecord } from './galleryImportStore';
import {
  estimatePictureMB,
  exceedsPictureLimits,
  getDevicePictureCapacity,
  getPictureLimits,
  type PictureLimits,
} from './pictureLimits';
import { pictureBaseName } from './uploadPicture';

export const PICTURE_EXTENSIONS = ['png', 'jpg', 'jpeg', 'bmp'] as const;
const ACCEPTED_TYPES = ['image/png', 'image/jpeg', 'image/bmp'];

export const PICTURE_FLAW_TEXTS: Record<Flaw, MessageId> = {
  [Flaw.typeError]: 'picture-import-format-tip1',
  [Flaw.typeErrors]: 'picture-import-format-tip2',
  [Flaw.overSize]: 'picture-import-size-tip1',
  [Flaw.overSizes]: 'picture-import-size-tip2',
  [Flaw.lessSize]: 'picture-import-size-tip3',
  [Flaw.lessSizes]: 'picture-import-size-tip4',
  [Flaw.nameEmpty]: 'picture-import-name-tip1',
  [Flaw.namesEmpty]: 'picture-import-name-tip2',
  [Flaw.damagedError]: 'import-file-damaged-tip',
  [Flaw.damagedErrors]: 'import-files-damaged-tip',
  [Flaw.moreThen512Error]: 'picture-import-size-tip1',
  [Flaw.lessThen128Error]: 'picture-import-size-tip3',
  [Flaw.capacityNotEnough]: 'picture-import-failed-size',
  [Flaw.maxNumberError]: 'picture-exceed-tip',
  [Flaw.overProductSize]: 'picture-import-produce-size-tip1',
  [Flaw.overProductSizes]: 'picture-import-produce-size-tip2',
  [Flaw.overFileSize]: 'picture-import-size-tip5',
  [Flaw.overFileSizes]: 'picture-import-size-tip6',
};

/** Says in the operator's language why pictures are refused. */
export function formatPictureFlaw(flaw: Flaw, sn: string, kind: PictureType): string {
  const { maxWidth, minWidth, productLimit, maxCount } = getPictureLimits(sn, kind);
  const largest = productLimit && formatSize({ width: productLimit.productWidth, height: productLimit.productHeight });
  const sizes: Partial<Record<Flaw, string | number>> = {
    [Flaw.lessSize]: minWidth,
    [Flaw.lessSizes]: minWidth,
    [Flaw.lessThen128Error]: minWidth,
    [Flaw.overProductSize]: largest,
    [Flaw.overProductSizes]: largest,
    [Flaw.capacityNotEnough]: getDevicePictureCapacity(sn, kind)?.freeCapacity ?? 0,
  };
  return formatMessage({ id: PICTURE_FLAW_TEXTS[flaw] }, { size: sizes[flaw] ?? maxWidth, number: maxCount });
}

/** Finds the first file that no device takes, however large it may be. In the flaw of a batch, one member is meant. */
export function findFileFlaw(records: readonly UploadRecord[]): Flaw | undefined {
  const flaws = records.map(({ file, size }) => {
    if (size.width === 0 || size.height === 0) return Flaw.damagedError;
    if (pictureBaseName(file.name).trim() === '') return Flaw.nameEmpty;
    return ACCEPTED_TYPES.includes(file.type) ? undefined : Flaw.typeError;
  });
  return inBatch(
    flaws.find((flaw) => flaw !== undefined),
    records,
  );
}

/** Finds what a device would refuse: pictures of the wrong size, too many of them, or more than it has room for. */
export function findUploadFlaw(sn: string, kind: PictureType, records: readonly UploadRecord[]): Flaw | undefined {
  const limits = getPictureLimits(sn, kind);
  const sizeFlaw = records.map(({ size }) => findSizeFlaw(size, limits)).find((flaw) => flaw !== undefined);
  if (sizeFlaw !== undefined) return inBatch(sizeFlaw, records);
  const news = records.filter(({ pictureId }) => pictureId === undefined);
  if (exceedsCount(sn, kind, news.length)) return Flaw.maxNumberError;
  return fitsFreeCapacity(sn, kind, records) ? undefined : Flaw.capacityNotEnough;
}

export function findSizeFlaw(size: Size, limits: PictureLimits): Flaw | undefined {
  const { width, height } = size;
  const { maxWidth, maxHeight, specialLimit: special } = limits;
  if (special) {
    const isOver =
      width > maxWidth ||
      height > maxHeight ||
      (width === special.height.maxWidth && height > special.height.max) ||
      (height === special.width.maxHeight && width > special.width.max);
    return isOver ? Flaw.overFileSize : undefined;
  }
  if (width > maxWidth || height > maxHeight) return Flaw.overSize;
  if (exceedsPictureLimits(size, limits)) return Flaw.overProductSize;
  return isTooSmall(size, limits) ? Flaw.lessSize : undefined;
}

const isTooSmall = ({ width, height }: Size, { minWidth, minHeight }: PictureLimits) =>
  width < minWidth || height < minHeight;

/** Finds pictures that no crop makes large enough. */
export const findSmallFlaw = (records: readonly UploadRecord[], limits: PictureLimits): Flaw | undefined =>
  !limits.specialLimit && records.some(({ size }) => isTooSmall(size, limits))
    ? inBatch(Flaw.lessSize, records)
    : undefined;

const PLURALS: Partial<Record<Flaw, Flaw>> = {
  [Flaw.typeError]: Flaw.typeErrors,
  [Flaw.overSize]: Flaw.overSizes,
  [Flaw.lessSize]: Flaw.lessSizes,
  [Flaw.nameEmpty]: Flaw.namesEmpty,
  [Flaw.damagedError]: Flaw.damagedErrors,
  [Flaw.overProductSize]: Flaw.overProductSizes,
  [Flaw.overFileSize]: Flaw.overFileSizes,
};

const inBatch = (flaw: Flaw | undefined, records: readonly unknown[]) =>
  flaw !== undefined && records.length > 1 ? (PLURALS[flaw] ?? flaw) : flaw;

/** Whether these pictures are too many. Logos have a limit of their own. The other kinds count together with them. */
export function exceedsCount(sn: string, kind: PictureType, added: number): boolean {
  const { unlimitedMax, maxCount } = getPictureLimits(sn, kind);
  const held = readDevicePictureList(sn).filter(
    ({ pictureObj }) => kind !== PictureType.LOGO || pictureObj.type === PictureType.LOGO,
  );
  return !unlimitedMax && added > 0 && held.length + added > maxCount;
}

/** Whether the device has room for the pictures. One that is replaced makes room for the new one. */
function fitsFreeCapacity(sn: string, kind: PictureType, records: readonly UploadRecord[]): boolean {
  const freeMB = getDevicePictureCapacity(sn, kind)?.freeCapacity;
  const { alignmentWidth } = getPictureLimits(sn, kind);
  const pictures = readDevicePictureList(sn);
  const neededMB = records.reduce((sum, { size, pictureId }) => {
    const replaced = pictures.find((picture) => picture.pictureId === pictureId)?.general;
    const gainedMB = replaced ? estimatePictureMB(replaced, alignmentWidth) : 0;
    return sum + estimatePictureMB(size, alignmentWidth) - gainedMB;
  }, 0);
  return freeMB !== undefined && neededMB <= freeMB;
}
