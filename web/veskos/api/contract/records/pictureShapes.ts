import type {
  PictureCapacity,
  PictureListDetail,
  PicturePartsDetail,
  PictureProgress,
  PictureRecord,
} from '../../../foundation/types/picture';
import { ANYTHING, ID, shapeOf } from './shape';

export const PICTURE = shapeOf<PictureRecord>({
  pictureId: ID,
  pictureObj: { type: 0 },
  general: { name: '', width: 0, height: 0 },
  path: [{ url: '' }, { url: '' }],
  used: false,
  process: ANYTHING,
});

const CAPACITY = shapeOf<PictureCapacity>({ usedCapacity: 0, totalCapacity: 0, freeCapacity: 0 });

export const PICTURE_LIST = shapeOf<PictureListDetail>({
  list: [PICTURE],
  pictureCapacity: CAPACITY,
  osdPictureCapacity: CAPACITY,
});

export const PICTURE_PARTS = shapeOf<PicturePartsDetail>({
  partsDetail: [{ pictureId: ID, process: 'finish' }],
  status: 0,
});

/** How far a picture on its way has come. One that fails at once has no progress. */
export const PICTURE_PROGRESS = shapeOf<PictureProgress>({ pictureId: 0, type: 0, status: 0, percent: 0 });
