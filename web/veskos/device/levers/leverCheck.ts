// Keeps the operator on the page while levers are checked, since a check has to be brought to its end.
import type { CalibrationHandle } from '../../../kit/calibration/BarCalibrationWizard';

let running: { view: CalibrationHandle | null } | undefined; // @owner view

export const noteLeverCheck = (check: typeof running) => {
  running = check;
};

export const isLeverChecked = () => running !== undefined;

/** Tells the operator to end the check first. Gives false when none runs. */
export function refuseDuringCheck(): boolean {
  running?.view?.showConfirmModal();
  return isLeverChecked();
}
