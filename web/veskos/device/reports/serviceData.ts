// What the service itself keeps for all consoles, and no device. Its reports and readings may come late, like those of
// devices, and are judged alike.
import { type Failure, isSuccess, type ServiceReply } from '../../api/client/serviceReply';
import {
  getMediaMediaState,
  getPtzListDetail,
  getVideoStationFileSmartFileList,
  getVideoStationSmartscreenStaticpicture,
  getVideoStationSmartscreenTimecode,
  getVideoStationSystemEthernet,
} from '../../api/endpoints/videoStation';
import { tagSequence } from '../../foundation/ids/tagSequence';
import type { Change } from '../../foundation/stores/change';
import {
  consoleNetworkState,
  fileListState,
  kvmRoamingState,
  picturePollingState,
  ptzSignalListState,
} from '../../foundation/stores/consoleAtoms';
import { setTimecode, timecodeSettingsState } from '../../foundation/stores/timecodeAtoms';
import type { PicturePolling } from '../../foundation/types/consoleSettings';
import { findUnanswered } from '../reread/drawnAhead';
import { readLater } from '../reread/readLater';
import { NewestValues } from './NewestValues';
import { findReportUnderWay } from './reportBus';

export interface ServiceData<Value> {
  /** Stands for the service where a change waits for answers, and a reading for changes. */
  name: string;
  get(): Value;
  /** Changes it after an edit or a report. Of a report, only what is newer is taken in. */
  change(change: Change<Value>): void;
  /** Reads it in the background, once all changes that are under way are answered. */
  readAgain(): void;
}

interface ReadableData<Value> extends ServiceData<Value> {
  /** Gives the refusal, if there was one. */
  read(): Promise<Failure | undefined>;
}

interface Place<Value> {
  get(): Value;
  set(value: Value): unknown;
}

/** Keeps a value of the service. Without `read`, no request gives it. */
function keep<Value>(name: string, { get, set }: Place<Value>, read?: () => Promise<unknown>) {
  const ask = read && ((isOpen?: () => boolean, pauseMs?: number) => readLater(name, name, read, isOpen, pauseMs));
  const newest = new NewestValues<Value>({ read: get, write: set, ask, findUnanswered: () => findUnanswered(name) });
  const data: ServiceData<Value> = {
    name,
    get,
    change: (change) => newest.change(change, findReportUnderWay()),
    readAgain: () => ask?.(),
  };
  return { ...data, beginReading: () => newest.beginReading(tagSequence.next()) };
}

/** Keeps what the service gives on request. `toValue` finds it in the answer. */
export function keepReadable<Value, Data = Value>(
  name: string,
  place: Place<Value>,
  ask: () => Promise<ServiceReply<Data>>,
  toValue: (data: Data) => Value,
): ReadableData<Value> {
  const data = keep(name, place, read);
  async function read(): Promise<Failure | undefined> {
    const takeIn = data.beginReading();
    const reply = await ask();
    if (!isSuccess(reply)) return reply;
    takeIn(toValue(reply.data));
    return undefined;
  }
  return { ...data, read };
}

/** One field of a cell. */
const within = <Whole, Field extends keyof Whole>(cell: Place<Whole>, field: Field): Place<Whole[Field]> => ({
  get: () => cell.get()[field],
  set: (value) => value !== cell.get()[field] && cell.set({ ...cell.get(), [field]: value }),
});

const asTold = <Value>(value: Value) => value;

export const keptCameras = keepReadable('cameras', ptzSignalListState, getPtzListDetail, ({ list }) => list);
export const keptDocuments = keepReadable(
  'documents',
  within(fileListState, 'fileList'),
  getVideoStationFileSmartFileList,
  asTold,
);
export const keptTimecode = keepReadable(
  'timecode',
  { get: timecodeSettingsState.get, set: setTimecode },
  getVideoStationSmartscreenTimecode,
  asTold,
);

export const keptNetwork = keepReadable('network', consoleNetworkState, getVideoStationSystemEthernet, asTold);
export const keptRoaming = keepReadable('roaming', kvmRoamingState, getMediaMediaState, ({ state }) => state);

/** The pictures of the slide show. */
export const keptPictures = keepReadable(
  'pictures',
  within(picturePollingState, 'pictureList'),
  getVideoStationSmartscreenStaticpicture,
  asTold,
);
/** How the slide show runs. No request gives that. */
export const keptSlideshow: ServiceData<PicturePolling> = keep('slideshow', picturePollingState);
