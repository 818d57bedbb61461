/*
 * Takes the source types from the shapes of the API contract. Crop ratios and `sourceList` entries
 * are read out of their parent records and change with them.
 */
import type { CROP_SOURCE, LIVE_BKG, SOURCE_GROUP } from '../../api/contract/records/interfaceShapes';
import type { IP_CAMERA } from '../../api/contract/records/ipCameraShapes';
import type { Of } from '../../api/contract/records/shape';

export type CropRatios = CropSourceRecord['crop'];
export type CropSourceRecord = Of<typeof CROP_SOURCE>;
export type SourceGroup = Of<typeof SOURCE_GROUP>;
export type LiveBkgSource = LiveBkgItem['sourceList'][number];
export type LiveBkgItem = Of<typeof LIVE_BKG>;
export type IpCameraInput = Of<typeof IP_CAMERA>;
