/*
 * Makes the first pictures of the slide show and the one document of the smart screen. Their
 * contents go into the file store, and the state holds only the paths. seedDeskService merges the
 * result into the service state, and greetWithSlideshow later sends the slide show part to a
 * console that connects.
 */
import { DeviceReportTag } from '../../../web/veskos/foundation/enums/reportTags';
import { OnOff } from '../../../web/veskos/foundation/enums/screen';
import type { Report } from '../command';
import type { Files } from '../machine';
import { keepPainting } from '../pictures/imaging/keepPainting';
import type { ServiceState } from '../state';
import { UNASKED } from '../transact';
import type { DeskServiceSections } from './sections';
import { writePdf } from './writePdf';

const WIDE = { width: 1920, height: 1080 };
const SQUARE = { width: 1080, height: 1080 };

export function seedSmartScreen(files: Files): Pick<DeskServiceSections, 'picturePolling' | 'smartFiles'> {
  const paths = [
    keepPainting(files, WIDE, 'dusk'),
    keepPainting(files, WIDE, 'aurora'),
    keepPainting(files, SQUARE, 'emblem'),
  ];
  // Ids and orders both count from 1 in the order of the paths, so the startId of 1 below means
  // the first picture, dusk.
  const pictureList = paths.map((path, place) => ({ id: place + 1, path, order: place + 1 }));
  const document = writePdf(['Doors open at 19:00.', 'The show begins at 20:00.']);
  const name = 'Evening.pdf';
  return {
    picturePolling: { startId: 1, pollingSetting: {}, pictureList },
    smartFiles: [
      { id: 1, name, path: `D:\\${name}`, relativePath: files.keep(document, 'pdf'), openStatus: OnOff.off },
    ],
  };
}

/** Reports the settings of the slide show to a console that connects, since no request gives them. */
export const greetWithSlideshow = ({ picturePolling }: ServiceState): Report => ({
  tag: DeviceReportTag.picturePollingTag,
  header: { sn: '', ...UNASKED },
  body: picturePolling,
});
