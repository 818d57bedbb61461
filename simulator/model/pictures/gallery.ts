import type { Size } from '../../../web/common/geometry/shapes';
import { ReplyCode } from '../../../web/veskos/foundation/enums/replyCodes';
import { GalleryState, LayerSourceType, PictureType } from '../../../web/veskos/foundation/enums/source';
import type { PictureCapacity, PictureRecord } from '../../../web/veskos/foundation/types/picture';
import { isBackground } from '../layers/findLayers';
import { listLayersOfSource } from '../layers/layerSources';
import { refuse } from '../Refusal';
import type { DeviceState } from '../state';
import type { StoredPicture } from './sections';

export type PictureDraft = Omit<StoredPicture, 'file'>;

export const MAX_PICTURES = 64;
export const MAX_LOGOS = 16;
const MAX_NAME_BYTES = 32;
/** The least and the greatest size of each kind of picture. */
export const PICTURE_SIZES = {
  [PictureType.BKG]: { width: { min: 64, max: 3840 }, height: { min: 64, max: 2160 } },
  [PictureType.LOGO]: { width: { min: 128, max: 512 }, height: { min: 128, max: 512 } },
  [PictureType.OSD]: { width: { min: 1, max: 8192 }, height: { min: 1, max: 8192 } },
};
/** How many pixels an OSD picture may have on a switcher. */
export const OSD_MAX_PIXELS = 3840 * 1080;
/** How long the short side of a picture may be on an LED sender when the other one is at its longest. */
export const SIDE_BESIDE_LONGEST = 2048;
const STORE_MB = 512;
export const ALIGNMENT = { width: 16, pixels: 1024 };
const PIXELS_PER_MB = (1024 * 1024) / 4;
const SOURCE_TYPES = [LayerSourceType.BKG, LayerSourceType.Logo, LayerSourceType.pictureOSD];

/** Whether a device keeps pictures. One without a work mode drives no screens, and keeps none. */
export const hasGallery = ({ baseInfo }: Pick<DeviceState, 'baseInfo'>) => baseInfo.mode !== undefined;

export function requireGalleryReady({ galleryState }: DeviceState): void {
  if (galleryState === GalleryState.loading) refuse('the gallery is loading', ReplyCode.galleryLoading);
}

export const getPicture = ({ pictureList }: DeviceState, pictureId: number) =>
  pictureList.find((picture) => picture.pictureId === pictureId) ?? refuse(`no picture ${pictureId}`);

export const isPictureUsed = (device: DeviceState, sourceId: number) =>
  SOURCE_TYPES.some((sourceType) => listLayersOfSource(device, { sourceId, sourceType }).some(({ enable }) => enable));

/** The record of a picture. The same file is picture and thumbnail, and the page scales it. */
export function toPictureRecord(device: DeviceState, { file, ...picture }: StoredPicture): PictureRecord {
  const url = `/${file}`;
  return { ...picture, path: [{ url }, { url }], used: isPictureUsed(device, picture.pictureId) };
}

/** The room in the store that holds this kind of picture. OSD pictures have one of their own. */
export function getCapacity(
  { pictureList, otherDataMB = 0 }: { pictureList: PictureDraft[]; otherDataMB?: number },
  type: PictureType,
): PictureCapacity {
  const isOsd = type === PictureType.OSD;
  const stored = pictureList.filter(({ pictureObj }) => (pictureObj.type === PictureType.OSD) === isOsd);
  const pixels = stored.reduce((sum, picture) => sum + countStoredPixels(picture), 0);
  const usedCapacity = Math.ceil(pixels / PIXELS_PER_MB) + otherDataMB;
  return { usedCapacity, totalCapacity: STORE_MB, freeCapacity: STORE_MB - usedCapacity };
}

export function requireShortName(name: string): string {
  return Buffer.byteLength(name) > MAX_NAME_BYTES ? refuse(`the name is longer than ${MAX_NAME_BYTES} bytes`) : name;
}

/** Refuses a picture that does not fit. The one that it replaces makes room for it. */
export function requireRoomFor(device: DeviceState, draft: PictureDraft): void {
  if (!hasGallery(device)) refuse('the device holds no pictures');
  const { type } = draft.pictureObj;
  const { name, width, height } = draft.general;
  requireShortName(name);
  requireFittingSize(device, type, { width, height });

  const pictures = [...device.pictureList.filter(({ pictureId }) => pictureId !== draft.pictureId), draft];
  const logos = pictures.filter(({ pictureObj }) => pictureObj.type === PictureType.LOGO);
  if (pictures.length > MAX_PICTURES) refuse('too many pictures');
  if (logos.length > MAX_LOGOS) refuse('too many logos');
  if (getCapacity({ ...device, pictureList: pictures }, type).freeCapacity < 0) refuse('not enough picture capacity');
}

function requireFittingSize({ layerList }: DeviceState, type: PictureType, size: Size): void {
  const limits = PICTURE_SIZES[type];
  for (const side of ['width', 'height'] as const) {
    const { min, max } = limits[side];
    if (size[side] < min || size[side] > max) refuse(`the ${side} must have ${min} to ${max} pixels`);
  }
  if (type !== PictureType.OSD) return;
  const isSwitcher = layerList.some(isBackground);
  const isTooLarge = isSwitcher
    ? size.width * size.height > OSD_MAX_PIXELS
    : Math.max(size.width, size.height) === limits.width.max && Math.min(size.width, size.height) > SIDE_BESIDE_LONGEST;
  if (isTooLarge) refuse('the picture has too many pixels');
}

const roundUp = (value: number, step: number) => Math.ceil(value / step) * step;

const countStoredPixels = ({ general: { width, height } }: PictureDraft) =>
  roundUp(roundUp(width, ALIGNMENT.width) * height, ALIGNMENT.pixels);
