/*
 * Names the picture records and the weather city, all derived from contract shapes. No fields are
 * declared here, so a new one has to be added to its shape.
 */
import type { CITY } from '../../api/contract/records/osdShapes';
import type {
  CAPACITY,
  PICTURE,
  PICTURE_LIST,
  PICTURE_PARTS,
  PICTURE_PROGRESS,
} from '../../api/contract/records/pictureShapes';
import type { Of } from '../../api/contract/records/shape';

export type PictureRecord = Of<typeof PICTURE>;
export type PictureCapacity = Of<typeof CAPACITY>;
export type PictureListDetail = Of<typeof PICTURE_LIST>;
export type PicturePartsDetail = Of<typeof PICTURE_PARTS>;
export type PictureProgress = Of<typeof PICTURE_PROGRESS>;
export type WeatherCity = Of<typeof CITY>;
