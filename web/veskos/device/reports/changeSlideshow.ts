import { picturePollingState } from '../../foundation/stores/consoleAtoms';
import type { PicturePolling } from '../../foundation/types/consoleSettings';
import { NewestValues } from './NewestValues';
import { findReportUnderWay } from './reportBus';

const slideshow = new NewestValues<PicturePolling>({
  read: picturePollingState.get,
  write: picturePollingState.set,
});

/** Changes the slide show of the smart screen, after an edit or a report. Of a report, only what is newer is taken in. */
export const changeSlideshow = (changes: Partial<PicturePolling>): void =>
  slideshow.change((old) => ({ ...old, ...changes }), findReportUnderWay());
