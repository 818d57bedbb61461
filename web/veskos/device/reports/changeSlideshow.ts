import { picturePollingState } from '../../foundation/stores/consoleAtoms';
import type { PicturePolling } from '../../foundation/types/consoleSettings';
import { NewestValues } from './NewestValues';
import { findReportUnderWay } from './reportBus';

const newest = new NewestValues();

/** Changes the slide show of the smart screen, after an edit or a report. Of a report, only what is newer is taken in. */
export function changeSlideshow(changes: Partial<PicturePolling>): void {
  const old = picturePollingState.get();
  const next = { ...old, ...changes };
  const report = findReportUnderWay();
  if (!report) newest.noteChange(old, next);
  picturePollingState.set(report ? newest.takeIn(old, next, report) : next);
}
