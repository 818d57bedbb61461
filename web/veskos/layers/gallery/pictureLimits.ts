import type { Size } from '../../../common/geometry/shapes';
import { OnOff } from '../../foundation/enums/screen';
import { PictureType } from '../../foundation/enums/source';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { currentDeviceManager, readDeviceXml } from '../../foundation/stores/readDeviceSections';
import type { PictureCapacity } from '../../foundation/types/picture';

/** The limits of a device for its pictures of one kind, by its description. */
export interface PictureLimits {
  maxWidth: number;
  minWidth: number;
  maxHeight: number;
  minHeight: number;
  /** The largest number of pixels, and the size to which a larger picture is cropped. */
  productLimit?: { productValue: number; productWidth: number; productHeight: number };
  /** The longest sides, each with the length that the other side may then have. */
  specialLimit?: { width: { max: number; maxHeight: number }; height: { max: number; maxWidth: number } };
  /** Whether the device sets no limit to the number of pictures. */
  unlimitedMax: boolean;
  maxCount: number;
  /** The number of pixels of which a stored row is a multiple. */
  alignmentWidth: number;
}

export const LOGO_SIDES = { min: 128, max: 512 };
export const GALLERY_MAX_SIDE = 8192;
export const GALLERY_MAX_PICTURES = 64;
const MAX_LOGOS = 16;
const DEFAULT_ALIGNMENT = 16;
const STORED_BLOCK_PIXELS = 1024;
const DEFAULT_BOXES: Record<PictureType, Size> = {
  [PictureType.BKG]: { width: 3840, height: 2160 },
  [PictureType.LOGO]: { width: LOGO_SIDES.max, height: LOGO_SIDES.max },
  [PictureType.OSD]: { width: 1920, height: 1080 },
};

export function getPictureLimits(sn: string, kind: PictureType): PictureLimits {
  const picture = readDeviceXml(sn)?.feature()?.child('Pictures')?.find('Picture', kind, 'type');
  const read = (path: string, otherwise = 0) => picture?.number(path) ?? otherwise;
  const box = DEFAULT_BOXES[kind];
  const product = 'PicTimingLimit.PicTimingProductLimit';
  const special = 'PicTimingLimit.SpecialWidthHeightLimit';
  const alignment = 'Storages.Alignment';
  const isAligned = picture?.supports(alignment) && picture.supports(`${alignment}.Width`);
  const least = kind === PictureType.LOGO ? LOGO_SIDES.min : 1;

  return {
    maxWidth: read('Width.Max', box.width),
    minWidth: read('Width.Min', least),
    maxHeight: read('Height.Max', box.height),
    minHeight: read('Height.Min', least),
    productLimit: picture?.supports(product)
      ? {
          productValue: read(`${product}.Max`),
          productWidth: read(`${product}.Width`),
          productHeight: read(`${product}.Height`),
        }
      : undefined,
    specialLimit: picture?.supports(special)
      ? {
          width: { max: read(`${special}.Width.Max`), maxHeight: read(`${special}.Width.MaxHeight`) },
          height: { max: read(`${special}.Height.Max`), maxWidth: read(`${special}.Height.MaxWidth`) },
        }
      : undefined,
    unlimitedMax: picture?.number('PicTotalCountLimit.Support') === OnOff.off,
    maxCount: read('PicTotalCountLimit.Max', kind === PictureType.LOGO ? MAX_LOGOS : GALLERY_MAX_PICTURES),
    alignmentWidth: isAligned ? read(`${alignment}.Width.Value`, DEFAULT_ALIGNMENT) : DEFAULT_ALIGNMENT,
  };
}

/** Says whether a picture has to be cropped or scaled before the device takes it. */
export const exceedsPictureLimits = (
  { width, height }: Size,
  { maxWidth, maxHeight, productLimit }: Pick<PictureLimits, 'maxWidth' | 'maxHeight' | 'productLimit'>,
) =>
  width > maxWidth || height > maxHeight || (productLimit !== undefined && width * height > productLimit.productValue);

const roundUp = (value: number, step: number) => Math.ceil(value / step) * step;

/** Estimates the space that a picture takes on the device, in MB. */
export function estimatePictureMB({ width, height }: Size, alignmentWidth = DEFAULT_ALIGNMENT): number {
  const pixels = roundUp(roundUp(width, alignmentWidth) * height, STORED_BLOCK_PIXELS);
  return (pixels * 4) / 1024 ** 2;
}

/** Gives the space of the store that holds this kind of picture. */
export const getDevicePictureCapacity = (sn: string, kind: PictureType): PictureCapacity | undefined =>
  currentDeviceManager()?.getDeviceStoreByKey(
    sn,
    kind === PictureType.OSD ? DeviceStoreKey.osdPictureCapacity : DeviceStoreKey.pictureCapacity,
  );
