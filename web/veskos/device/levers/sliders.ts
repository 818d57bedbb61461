// The T-bar and the faders of the desk, as they are checked and calibrated.
import { ControlKind } from '../../foundation/enums/desk';
import type { MessageId } from '../../foundation/messages/lookup';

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
/** The number of the T-bar among all controls of the desk. The knobs come before it, and the faders behind. */
export const TBAR_CONTROL_INDEX = 3;

export interface SliderCheck {
  key: SliderKey;
  value: MessageId;
  type: ControlKind.pushRod;
  index: number;
}

/** The name under which a lever is bound while the levers are calibrated. */
export const toLeverBinding = (lever: number) => `sider-${lever}`;
export const isLeverBinding = (unique: unknown) => /^sider-\d$/.test(String(unique));

/** Lists the levers that can be checked. A desk may offer only its T-bar. */
export const buildSliderCheckList = (hasAllSliders: boolean): SliderCheck[] =>
  Array.from({ length: hasAllSliders ? CALIBRATION_SLIDER_COUNT : 1 }, (_, slider) => ({
    key: slider,
    value: `common-check-Sider-${slider}` as MessageId,
    type: ControlKind.pushRod,
    index: slider + TBAR_CONTROL_INDEX,
  }));
