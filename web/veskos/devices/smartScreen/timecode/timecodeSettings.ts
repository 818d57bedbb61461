import { createSetting } from '../../../../kit/form/createSetting';
import { toast } from '../../../../kit/toast/toast';
import { repeatChange } from '../../../api/changes/repeatChange';
import { describeRefusal } from '../../../api/changes/tellRefusal';
import { type ChangeReply, type Failure, isSuccess } from '../../../api/client/serviceReply';
import {
  getVideoStationSmartscreenTimecode,
  putVideoStationSmartscreenTimecodeCapture,
  putVideoStationSmartscreenTimecodeFps,
  putVideoStationSmartscreenTimecodeMemory,
  putVideoStationSmartscreenTimecodePlaystate,
  putVideoStationSmartscreenTimecodeSource,
  putVideoStationSmartscreenTimecodeStartEndTime,
  putVideoStationSmartscreenTimecodeTime,
} from '../../../api/endpoints/videoStation';
import { formatMessage } from '../../../foundation/messages/lookup';
import { setTimecode, timecodeSettingsState } from '../../../foundation/stores/timecodeAtoms';
import type { TimecodeRecord } from '../../../foundation/types/consoleSettings';

const tell = (failure: Failure) =>
  toast.error(`${formatMessage({ id: 'dorazi-timecode-info' })}: ${describeRefusal(failure)}`);

/**
 * Makes a setting of the timecode. One request takes all of them together. They are shown at once, and a refusal takes
 * them back.
 */
function timecodeSetting<Key extends keyof TimecodeRecord>(
  keys: readonly Key[],
  send: (value: Pick<TimecodeRecord, Key>) => Promise<ChangeReply>,
) {
  const setting = createSetting<TimecodeRecord, Pick<TimecodeRecord, Key>, Failure>({
    read: (record) => Object.fromEntries(keys.map((key) => [key, record[key]])) as Pick<TimecodeRecord, Key>,
    nameOf: () => 'timecode',
    receiverOf: () => 'timecode',
    track: () => ({ key: 'timecode', find: timecodeSettingsState.get }),
    draw([edit]) {
      if (edit) timecodeSettingsState.set({ ...timecodeSettingsState.get(), ...edit.value });
    },
    send: async (_receiver, [edit], repetition) => edit && repeatChange(() => send(edit.value), repetition),
    tellRefusal: (_receiver, failure) => tell(failure),
    readBack: () => readTimecode(),
  });
  return (value: Partial<Pick<TimecodeRecord, Key>>) =>
    void setting.set([timecodeSettingsState.get()], (current) => ({ ...current, ...value }));
}

export const changeSource = timecodeSetting(['selectedSource'], putVideoStationSmartscreenTimecodeSource);
export const changePlayState = timecodeSetting(['state'], putVideoStationSmartscreenTimecodePlaystate);
export const changeRange = timecodeSetting(['startTime', 'endTime'], putVideoStationSmartscreenTimecodeStartEndTime);
export const changeFps = timecodeSetting(['fps'], putVideoStationSmartscreenTimecodeFps);
export const changeMemory = timecodeSetting(
  ['userBit', 'isFrameDisplay', 'isKeepOutput'],
  putVideoStationSmartscreenTimecodeMemory,
);

async function run(send: () => Promise<ChangeReply>): Promise<void> {
  const failure = await repeatChange(send);
  if (failure) tell(failure);
}

/** Moves the generator. Its new time is shown when the service reports it. */
export const moveGenerator = (time: string) => run(() => putVideoStationSmartscreenTimecodeTime({ time }));
export const captureTimecode = () => run(() => putVideoStationSmartscreenTimecodeCapture());

export async function readTimecode(): Promise<Failure | undefined> {
  const before = timecodeSettingsState.get();
  const reply = await getVideoStationSmartscreenTimecode();
  if (!isSuccess(reply)) return reply;
  // What has been changed or reported meanwhile is newer than the answer. All else is known from the answer alone.
  const now = timecodeSettingsState.get();
  const newer = Object.entries(now).filter(([field, value]) => value !== before[field as keyof TimecodeRecord]);
  setTimecode({ ...now, ...reply.data, ...Object.fromEntries(newer) });
  return undefined;
}
