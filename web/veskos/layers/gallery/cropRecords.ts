import type { Rectangle, Size } from '../../../common/geometry/shapes';
import { CropEditMode } from '../../foundation/enums/source';
import type { UploadRecord } from './galleryImportStore';
import type { PictureLimits } from './pictureLimits';
import type { PictureCut } from './renderPicture';

/** A picture in the crop dialog. It remembers what was chosen in each mode. */
export interface CropRecord {
  id: number;
  file: File;
  /** The size of the whole picture. */
  size: Size;
  /** The address of the picture, or of a small copy. Give it back with `releaseCropPreviews`. */
  preview: string;
  pictureId?: number;
  operateType: CropEditMode;
  /** The part that is kept at full resolution. */
  cropCrop: Rectangle;
  /** The size to which the whole picture is scaled. */
  scaleCrop: Size;
}

type Box = Pick<PictureLimits, 'maxWidth' | 'maxHeight' | 'productLimit'>;

/** Proposes for each picture the largest part, and the largest scale, that the device takes. */
export const buildCropRecords = (uploads: readonly (UploadRecord & { preview?: Blob })[], limits: Box): CropRecord[] =>
  uploads.map(({ file, size, pictureId, preview = file }, id) => {
    const box = findBox(size, limits);
    const ratio = Math.min(1, box.width / size.width, box.height / size.height);
    const scale = (side: number) => Math.max(1, Math.round(side * ratio));
    return {
      id,
      file,
      size,
      pictureId,
      preview: URL.createObjectURL(preview),
      operateType: CropEditMode.crop,
      cropCrop: { x: 0, y: 0, width: Math.min(size.width, box.width), height: Math.min(size.height, box.height) },
      scaleCrop: { width: scale(size.width), height: scale(size.height) },
    };
  });

/**
 * Finds the largest size to which a picture can be cropped. A limit to the pixels comes with the sides for larger
 * pictures.
 */
function findBox(size: Size, { maxWidth, maxHeight, productLimit }: Box): Size {
  const isOver = productLimit && size.width * size.height > productLimit.productValue;
  return isOver
    ? { width: productLimit.productWidth || maxWidth, height: productLimit.productHeight || maxHeight }
    : { width: maxWidth, height: maxHeight };
}

/** Gives what is sent of a picture. The file goes as it is when the whole of it was kept. */
export function toUploadRecord({ file, size, pictureId, ...chosen }: CropRecord): UploadRecord {
  const cut = toCut(size, chosen);
  const isWhole = cut.from.width === size.width && cut.from.height === size.height;
  const isSameSize = cut.to.width === size.width && cut.to.height === size.height;
  return { file, size: cut.to, pictureId, ...(!(isWhole && isSameSize) && { cut }) };
}

function toCut(size: Size, chosen: Pick<CropRecord, 'operateType' | 'cropCrop' | 'scaleCrop'>): PictureCut {
  const { cropCrop, scaleCrop } = chosen;
  return chosen.operateType === CropEditMode.crop
    ? { from: cropCrop, to: { width: cropCrop.width, height: cropCrop.height } }
    : { from: { x: 0, y: 0, ...size }, to: scaleCrop };
}

export function releaseCropPreviews(records: readonly CropRecord[]): void {
  for (const { preview } of records) URL.revokeObjectURL(preview);
}
