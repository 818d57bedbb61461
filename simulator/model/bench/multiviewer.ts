/*
 * Lists the pictures of the multiviewer from the state of the console's bench.
 */
import { OnOff } from '../../../web/veskos/foundation/enums/screen';
import type { MvrSource } from '../../../web/veskos/foundation/types/consoleTests';
import type { ConsoleBench } from './sections';

/** The pictures that the multiviewer of a console can show. */
const SOURCES = [
  { name: 'MVR 1', timing: '3840x2160@60' },
  { name: 'MVR 2', timing: '3840x2160@60' },
  { name: 'HDMI IN', timing: '1920x1080@60' },
] as const;

/**
 * A source is known by its position in SOURCES. Without a signal its timing is empty, but it can
 * still be the one shown.
 */
export const listMvrSources = ({ shownSource, darkSources }: ConsoleBench): MvrSource[] =>
  SOURCES.map(({ name, timing }, index) => ({
    index,
    name,
    timing: darkSources.includes(index) ? '' : timing,
    isShown: index === shownSource ? OnOff.on : OnOff.off,
  }));
