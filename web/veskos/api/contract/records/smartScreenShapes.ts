import { FileListOperation, TimecodeSourceKind } from '../../../foundation/enums/consoleSettings';
import type {
  PicturePolling,
  SmartFile,
  StaticPicture,
  TimecodeRecord,
} from '../../../foundation/types/consoleSettings';
import { ID, KEY_TEXT, shapeOf } from './shape';

export const PICTURE = shapeOf<StaticPicture>({ id: ID, path: '', order: 0 });

/** The settings of the slide show. After the last picture is deleted, all of them are zero or empty. */
export const PICTURE_POLLING = shapeOf<PicturePolling>({ startId: 0, pollingSetting: {}, pictureList: [PICTURE] });

const DOCUMENT_FIELDS = { id: ID, name: '', path: '', relativePath: '', openStatus: 0 };

export const DOCUMENT = shapeOf<SmartFile>(DOCUMENT_FIELDS);

export const DOCUMENT_CHANGE = shapeOf<SmartFile & { operationType: FileListOperation }>({
  ...DOCUMENT_FIELDS,
  operationType: FileListOperation.add,
});

export const TIMECODE = shapeOf<TimecodeRecord>({
  // A console on which no source was chosen uses its own generator.
  selectedSource: TimecodeSourceKind.GEN,
  ...{ time: '', captureTime: '', state: 0, startTime: '', endTime: '', userBit: '' },
  ...{ fps: 0, sourceStatus: 0, isFrameDisplay: 0, isKeepOutput: 0 },
});

export const LIVE_TIMECODE = shapeOf<Pick<TimecodeRecord, 'time' | 'sourceStatus'>>({
  time: KEY_TEXT,
  sourceStatus: 0,
});
