// The T-bar and the faders of the desk, as they are checked and set right.
import { ControlKind } from '../../foundation/enums/desk';
import { LeverDirection } from '../../foundation/enums/deskConfig';
import type { MessageId } from '../../foundation/messages/lookup';
import type { LeverPosition } from '../../foundation/types/deskConfig';

export enum SliderKey {
  /** The T-bar. */
  sider0 = 0,
  sider1 = 1,
  sider2 = 2,
  sider3 = 3,
  sider4 = 4,
  sider5 = 5,
  sider6 = 6,
  sider7 = 7,
  sider8 = 8,
}

export const CALIBRATION_SLIDER_COUNT = 9;
/** Among all controls of the desk. The knobs have the numbers before it, and the faders those behind. */
export const TBAR_CONTROL_INDEX = 3;
/** The lights beside the T-bar. */
export const TBAR_LIGHT_SEGMENTS: readonly number[] = Array.from({ length: 12 }, (_, segment) => segment);
export const CALIBRATION_DEBOUNCE_MS = 1000;
/** How far the picture of a lever moves. */
export const TBAR_TRAVEL_PX = 160;
/** The value of a fader at the end of its way. */
export const FADER_VALUE_SCALE = 100;
/** What the service answers when it has read a lever. */
export const CALIBRATION_OK_CODES: readonly number[] = [200, 0];
export const CALIBRATION_LAST_STEP_INDEX = 5;

export interface SliderCheck {
  key: SliderKey;
  value: MessageId;
  type: ControlKind.pushRod;
  index: number;
}

/** The levers that can be checked. A desk may offer only its T-bar for it. */
export const buildSliderCheckList = (hasAllSliders: boolean): SliderCheck[] =>
  Array.from({ length: hasAllSliders ? CALIBRATION_SLIDER_COUNT : 1 }, (_, slider) => ({
    key: slider,
    value: `common-check-Sider-${slider}` as MessageId,
    type: ControlKind.pushRod,
    index: slider + TBAR_CONTROL_INDEX,
  }));

type Reading = Pick<LeverPosition, 'mapValue' | 'minValue' | 'maxValue'>;

const getShare = ({ mapValue, minValue, maxValue }: Reading) =>
  maxValue > minValue ? Math.min(1, Math.max(0, mapValue / (maxValue - minValue))) : 0;

/** Where the T-bar is drawn. A lever without a way stays where it is. */
export function getTbarTravelPx(reading: Reading & Pick<LeverPosition, 'direction'>): number {
  if (reading.maxValue <= reading.minValue) return 0;
  const share = getShare(reading);
  return TBAR_TRAVEL_PX * (reading.direction === LeverDirection.up ? share : 1 - share);
}

/** How many of the lights beside the T-bar are lit. */
export const countLitSegments = (reading: Reading): number =>
  reading.mapValue === 0 ? 0 : Math.floor(getShare(reading) * (TBAR_LIGHT_SEGMENTS.length - 1)) + 1;
