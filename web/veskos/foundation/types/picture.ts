import type { GalleryState, PictureType } from '../enums/source';
import type { TransferStatus, TransferType } from '../enums/tasks';

export interface PictureRecord {
  pictureId: number;
  pictureObj: { type: PictureType };
  general: { name: string; width: number; height: number };
  /** Both lie below the device's own address. */
  path: [picture: { url: string }, thumbnail: { url: string }];
  /** A layer that is switched on shows it. */
  used: boolean;
  /** Whether it is loaded and ready to be shown. The device tells that in a list of its own. */
  process?: 'finish' | 'unStart';
}

/** In MB. */
export interface PictureCapacity {
  usedCapacity: number;
  totalCapacity: number;
  freeCapacity: number;
}

export interface PictureListDetail {
  list: PictureRecord[];
  /** Of backgrounds and logos together. */
  pictureCapacity: PictureCapacity;
  osdPictureCapacity: PictureCapacity;
}

export interface PicturePartsDetail {
  /** Whether each picture is loaded and ready to be shown. */
  partsDetail: { pictureId: number; process: 'finish' | 'unStart' }[];
  status: GalleryState;
}

/** Of an import or a capture. A new picture has its id from the start. */
export interface PictureProgress {
  pictureId: number;
  type: TransferType;
  status: TransferStatus;
  percent: number;
}

/** A place that a weather OSD can be set to. */
export interface WeatherCity {
  id: string;
  name: string;
  country: string;
}
