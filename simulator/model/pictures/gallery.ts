import { ReplyCode } from '../../../web/veskos/foundation/enums/replyCodes';
import { GalleryState, LayerSourceType, PictureType } from '../../../web/veskos/foundation/enums/source';
import type { PictureCapacity, PictureRecord } from '../../../web/veskos/foundation/types/picture';
import { listLayersOfSource } from '../layers/layerSources';
import { refuse } from '../Refusal';
import type { DeviceState } from '../state';
import type { StoredPicture } from './sections';

export type PictureDraft = Omit<StoredPicture, 'file'>;

export const MAX_PICTURES = 64;
export const MAX_LOGOS = 16;
const MAX_NAME_BYTES = 32;
export const SIDES = { min: 1, max: 8192 };
export const LOGO_SIDES = { min: 128, max: 512 };
const STORE_MB = 512;
export const ALIGNMENT = { width: 16, pixels: 1024 };
const PIXELS_PER_MB = (1024 * 1024) / 4;
const SOURCE_TYPES = [LayerSourceType.BKG, LayerSourceType.Logo, LayerSourceType.pictureOSD];

/** A device without a work mode drives no screens. */
export const hasGallery = ({ baseInfo }: Pick<DeviceState, 'baseInfo'>) => baseInfo.mode !== undefined;

export function requireGalleryReady({ galleryState }: DeviceState): void {
  if (galleryState === GalleryState.loading) refuse('the gallery is loading', ReplyCode.galleryLoading);
}

export const getPicture = ({ pictureList }: DeviceState, pictureId: number) =>
  pictureList.find((picture) => picture.pictureId === pictureId) ?? refuse(`no picture ${pictureId}`);

export const isPictureUsed = (device: DeviceState, sourceId: number) =>
  SOURCE_TYPES.some((sourceType) => listLayersOfSource(device, { sourceId, sourceType }).some(({ enable }) => enable));

/** One file serves as picture and thumbnail: the page scales it. */
export function toPictureRecord(device: DeviceState, { file, ...picture }: StoredPicture): PictureRecord {
  const url = `/${file}`;
  return { ...picture, path: [{ url }, { url }], used: isPictureUsed(device, picture.pictureId) };
}

/** Of the store that holds this kind. OSD pictures have one of their own. */
export function getCapacity(pictures: PictureDraft[], type: PictureType): PictureCapacity {
  const isOsd = type === PictureType.OSD;
  const stored = pictures.filter(({ pictureObj }) => (pictureObj.type === PictureType.OSD) === isOsd);
  const usedCapacity = Math.ceil(stored.reduce((sum, picture) => sum + countStoredPixels(picture), 0) / PIXELS_PER_MB);
  return { usedCapacity, totalCapacity: STORE_MB, freeCapacity: STORE_MB - usedCapacity };
}

export function requireShortName(name: string): string {
  return Buffer.byteLength(name) > MAX_NAME_BYTES ? refuse(`the name is longer than ${MAX_NAME_BYTES} bytes`) : name;
}

/** A picture that the draft replaces makes room for it. */
export function requireRoomFor(device: DeviceState, draft: PictureDraft): void {
  if (!hasGallery(device)) refuse('the device holds no pictures');
  const { type } = draft.pictureObj;
  const { name, width, height } = draft.general;
  requireShortName(name);
  const { min, max } = type === PictureType.LOGO ? LOGO_SIDES : SIDES;
  if ([width, height].some((side) => side < min || side > max)) refuse(`each side must have ${min} to ${max} pixels`);

  const pictures = [...device.pictureList.filter(({ pictureId }) => pictureId !== draft.pictureId), draft];
  const logos = pictures.filter(({ pictureObj }) => pictureObj.type === PictureType.LOGO);
  if (pictures.length > MAX_PICTURES) refuse('too many pictures');
  if (logos.length > MAX_LOGOS) refuse('too many logos');
  if (getCapacity(pictures, type).freeCapacity < 0) refuse('not enough picture capacity');
}

const roundUp = (value: number, step: number) => Math.ceil(value / step) * step;

const countStoredPixels = ({ general: { width, height } }: PictureDraft) =>
  roundUp(roundUp(width, ALIGNMENT.width) * height, ALIGNMENT.pixels);
