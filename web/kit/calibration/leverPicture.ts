// How the levers of a desk are drawn while they are calibrated.
import type { LeverDirection } from '../../veskos/foundation/enums/deskConfig';
import type { LeverPosition } from '../../veskos/foundation/types/deskConfig';

/** The lights beside the T-bar, by their numbers. */
export const TBAR_LIGHT_SEGMENTS: readonly number[] = Array.from({ length: 12 }, (_, segment) => segment);
/** How far the picture of a lever moves. */
export const TBAR_TRAVEL_PX = 160;
/** The value of a fader at the end of its way. */
export const FADER_VALUE_SCALE = 100;

export const UPWARDS: LeverDirection.up = 1;

type Reading = Pick<LeverPosition, 'mapValue' | 'minValue' | 'maxValue'>;

const getShare = ({ mapValue, minValue, maxValue }: Reading) =>
  maxValue > minValue ? Math.min(1, Math.max(0, mapValue / (maxValue - minValue))) : 0;

/** Where the T-bar is drawn. A lever without a way stays where it is. */
export function getTbarTravelPx(reading: Reading & Pick<LeverPosition, 'direction'>): number {
  if (reading.maxValue <= reading.minValue) return 0;
  const share = getShare(reading);
  return TBAR_TRAVEL_PX * (reading.direction === UPWARDS ? share : 1 - share);
}

/** How many of the lights beside the T-bar are lit. */
export const countLitSegments = (reading: Reading): number =>
  reading.mapValue === 0 ? 0 : Math.floor(getShare(reading) * (TBAR_LIGHT_SEGMENTS.length - 1)) + 1;

/** Whether a light is lit. They are numbered from the top, and follow the lever from the end that it comes from. */
export const isSegmentLit = (segment: number, lightPosition: number, direction: LeverDirection): boolean =>
  direction === UPWARDS ? TBAR_LIGHT_SEGMENTS.length - segment <= lightPosition : segment < lightPosition;
