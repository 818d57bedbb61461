import type { GalleryState, PictureType } from '../enums/source';
import type { TransferStatus, TransferType } from '../enums/tasks';

export interface PictureRecord {
  pictureId: number;
  pictureObj: { type: PictureType };
  general: { name: string; width: number; height: number };
  /** The addresses of the picture and its thumbnail, below the device's own address. */
  path: [picture: { url: string }, thumbnail: { url: string }];
  /** Whether a layer that is switched on shows the picture. */
  used: boolean;
  /** Whether the picture is loaded and ready to be shown. The device gives this in a separate list. */
  process?: 'finish' | 'unStart';
}

/** The storage space for pictures in MB. */
export interface PictureCapacity {
  usedCapacity: number;
  totalCapacity: number;
  freeCapacity: number;
}

export interface PictureListDetail {
  list: PictureRecord[];
  /** The storage space of backgrounds and logos together. */
  pictureCapacity: PictureCapacity;
  osdPictureCapacity: PictureCapacity;
}

export interface PicturePartsDetail {
  /** Whether each picture is loaded and ready to be shown. */
  partsDetail: { pictureId: number; process: 'finish' | 'unStart' }[];
  status: GalleryState;
}

/** The progress of an import or a capture. A new picture has its id from the start. */
export interface PictureProgress {
  pictureId: number;
  type: TransferType;
  status: TransferStatus;
  percent: number;
  /** Whether another console has asked for it. */
  isForeign?: boolean;
}

/** A place for which an OSD can show the weather. */
export interface WeatherCity {
  id: string;
  name: string;
  country: string;
}
