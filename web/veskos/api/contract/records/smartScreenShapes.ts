import type { TimecodePlayState, TimecodeRate, TimecodeSourceStatus } from '../../../foundation/enums/consoleSettings';
import { FileListOperation, TimecodeSourceKind } from '../../../foundation/enums/consoleSettings';
import type { OnOff } from '../../../foundation/enums/screen';
import type { SlideshowSetting } from '../../../foundation/types/consoleSettings';
import { ID, KEY_TEXT, type Shape, shapeOf } from './shape';

export const PICTURE = shapeOf({
  id: ID,
  /** The picture's path below the service's base address. */
  path: '',
  /** The picture's place in the slide show, from 1. */
  order: 0,
});

/** The slide show of the smart screen. After the last picture is deleted, all of this is zero or empty. */
export const PICTURE_POLLING = shapeOf({
  /** The id of the first picture, or 0 while there is no picture. */
  startId: 0,
  /** The settings of the slide show. They are empty until the operator has set them. */
  pollingSetting: shapeOf({}) as Shape<Partial<SlideshowSetting>>,
  pictureList: [PICTURE],
});

const DOCUMENT_FIELDS = {
  id: ID,
  name: '',
  /** The path from which the document was imported. */
  path: '',
  /** The document's path below the service's base address. */
  relativePath: '',
  openStatus: 0 as OnOff,
};

/** A document that the smart screen can show. */
export const DOCUMENT = shapeOf(DOCUMENT_FIELDS);

export const DOCUMENT_CHANGE = shapeOf({ ...DOCUMENT_FIELDS, operationType: FileListOperation.add });

/** The state of the console's timecode. Its times are written HH:mm:ss:FF. */
export const TIMECODE = shapeOf({
  // A console on which no source was chosen uses its own generator.
  selectedSource: TimecodeSourceKind.GEN,
  time: '',
  /** The time that was captured. It is empty before the first capture. */
  captureTime: '',
  state: 0 as TimecodePlayState,
  startTime: '',
  endTime: '',
  /** The user bits of the timecode: empty, or eight hexadecimal digits. */
  userBit: '',
  fps: 0 as TimecodeRate,
  sourceStatus: 0 as TimecodeSourceStatus,
  isFrameDisplay: 0 as OnOff,
  isKeepOutput: 0 as OnOff,
});

export const LIVE_TIMECODE = shapeOf({ time: KEY_TEXT, sourceStatus: 0 as TimecodeSourceStatus });
