import { DeviceReportTag } from '../../../web/veskos/foundation/enums/reportTags';
import { OnOff } from '../../../web/veskos/foundation/enums/screen';
import type { Report } from '../command';
import type { Files } from '../machine';
import { aurora, dusk, emblem } from '../pictures/imaging/motifs';
import { paintPng } from '../pictures/imaging/paintPng';
import type { ServiceState } from '../state';
import { UNASKED } from '../transact';
import type { DeskServiceSections } from './sections';
import { writePdf } from './writePdf';

const WIDE = { width: 1920, height: 1080 };
const SQUARE = { width: 1080, height: 1080 };

export function seedSmartScreen(files: Files): Pick<DeskServiceSections, 'picturePolling' | 'smartFiles'> {
  const pictures = [paintPng(WIDE, dusk), paintPng(WIDE, aurora), paintPng(SQUARE, emblem)];
  const pictureList = pictures.map((png, place) => ({
    ...{ id: place + 1, path: files.keep(png, 'png'), order: place + 1 },
  }));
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
