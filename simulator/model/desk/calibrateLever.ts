import { CalibrationSignal } from '../../../web/veskos/foundation/enums/deskConfig';
import { getLever, TBAR, toTbarPercent } from './levers';
import type { Desk } from './sections';

/** How many steps a calibration has: the lever is held at its top and at its bottom in turn, three times each. */
const STEP_COUNT = 6;

/**
 * Takes one step of the calibration of a lever. Gives false for a bad one: before the start, or while the lever is not
 * at the end that the step names. After six good steps in a row the lever reads its whole travel.
 */
export function calibrateLever(desk: Desk, index: number, signal: Exclude<CalibrationSignal, 'tolerance'>): boolean {
  const lever = getLever(desk, index);
  if (signal === CalibrationSignal.start) {
    desk.calibration = { lever: index, goodSteps: 0, isSpoilt: false };
    return true;
  }
  const { calibration } = desk;
  if (calibration?.lever !== index) return false;

  const height = index === TBAR ? toTbarPercent(lever) : lever.percent;
  const due = calibration.goodSteps % 2 === 0 ? CalibrationSignal.top : CalibrationSignal.bottom;
  const isAtPlace = height === (signal === CalibrationSignal.top ? 100 : 0);
  calibration.isSpoilt ||= !isAtPlace || signal !== due;
  if (!calibration.isSpoilt) calibration.goodSteps++;
  if (calibration.goodSteps === STEP_COUNT) lever.readsShortBy = 0;
  return isAtPlace;
}
