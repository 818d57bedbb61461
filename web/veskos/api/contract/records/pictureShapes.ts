import type { GalleryState, PictureType } from '../../../foundation/enums/source';
import type { TransferStatus, TransferType } from '../../../foundation/enums/tasks';
import { anything, ID, shapeOf } from './shape';

export const PICTURE = shapeOf({
  pictureId: ID,
  pictureObj: { type: 0 as PictureType },
  general: { name: '', width: 0, height: 0 },
  /** The addresses of the picture and its thumbnail, below the device's own address. */
  path: [{ url: '' }, { url: '' }] as [picture: { url: string }, thumbnail: { url: string }],
  /** Whether a layer that is switched on shows the picture. */
  used: false,
  /** Whether the picture is loaded and ready to be shown. The device gives this in a separate list. */
  process: anything<'finish' | 'unStart' | undefined>(),
});

/** The storage space for pictures in MB. */
export const CAPACITY = shapeOf({ usedCapacity: 0, totalCapacity: 0, freeCapacity: 0 });

export const PICTURE_LIST = shapeOf({
  list: [PICTURE],
  /** The storage space of backgrounds and logos together. */
  pictureCapacity: CAPACITY,
  osdPictureCapacity: CAPACITY,
});

export const PICTURE_PARTS = shapeOf({
  /** Whether each picture is loaded and ready to be shown. */
  partsDetail: [{ pictureId: ID, process: 'finish' as 'finish' | 'unStart' }],
  status: 0 as GalleryState,
});

/** The progress of an import or a capture. A new picture has its id from the start. One that fails at once is at 0. */
export const PICTURE_PROGRESS = shapeOf({
  pictureId: 0,
  type: 0 as TransferType,
  status: 0 as TransferStatus,
  percent: 0,
  /** Whether another console has asked for it. */
  isForeign: anything<boolean | undefined>(),
});
