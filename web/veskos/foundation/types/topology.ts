/*
 * Derives the wall and canvas types from the contract's shapes. Net ports and subscreens are the
 * element types of lists in the LED screen share.
 */
import type { Of } from '../../api/contract/records/shape';
import type { CABINET_GROUP, CANVAS, LED_SHARE, PLACED_CABINET } from '../../api/contract/records/wallShapes';

export type PlacedCabinet = Of<typeof PLACED_CABINET>;
export type CanvasInfo = Of<typeof CANVAS>;
export type NetPortRecord = LedScreenShare['netPortList'][number];
export type SubScreenRecord = LedScreenShare['subScreenList'][number];
export type CabinetGroupRecord = Of<typeof CABINET_GROUP>;
export type LedScreenShare = Of<typeof LED_SHARE>;
