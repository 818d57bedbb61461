import { sendOnce } from '../../../api/changes/confirmChange';
import { tellUnder } from '../../../api/changes/tellRefusal';
import type { ChangeReply } from '../../../api/client/serviceReply';
import {
  putVideoStationSmartscreenTimecodeCapture,
  putVideoStationSmartscreenTimecodeFps,
  putVideoStationSmartscreenTimecodeMemory,
  putVideoStationSmartscreenTimecodePlaystate,
  putVideoStationSmartscreenTimecodeSource,
  putVideoStationSmartscreenTimecodeStartEndTime,
  putVideoStationSmartscreenTimecodeTime,
} from '../../../api/endpoints/videoStation';
import { keptTimecode } from '../../../device/reports/serviceData';
import { serviceSetting } from '../../../device/settings/serviceSetting';
import type { TimecodeRecord } from '../../../foundation/types/consoleSettings';

const tellRefusal = tellUnder('dorazi-timecode-info');

/** Makes the function that changes these settings of the timecode. One request takes all of them together. */
function timecodeSetting<Key extends keyof TimecodeRecord>(
  keys: readonly Key[],
  send: (value: Pick<TimecodeRecord, Key>) => Promise<ChangeReply>,
) {
  const setting = serviceSetting<TimecodeRecord, Pick<TimecodeRecord, Key>>(keptTimecode, {
    tellRefusal,
    read: (record) => Object.fromEntries(keys.map((key) => [key, record[key]])) as Pick<TimecodeRecord, Key>,
    write: (record, value) => ({ ...record, ...value }),
    send,
  });
  return (value: Partial<Pick<TimecodeRecord, Key>>) =>
    setting.set([keptTimecode.get()], (current) => ({ ...current, ...value }));
}

export const changeSource = timecodeSetting(['selectedSource'], putVideoStationSmartscreenTimecodeSource);
export const changePlayState = timecodeSetting(['state'], putVideoStationSmartscreenTimecodePlaystate);
export const changeRange = timecodeSetting(['startTime', 'endTime'], putVideoStationSmartscreenTimecodeStartEndTime);
export const changeFps = timecodeSetting(['fps'], putVideoStationSmartscreenTimecodeFps);
export const changeMemory = timecodeSetting(
  ['userBit', 'isFrameDisplay', 'isKeepOutput'],
  putVideoStationSmartscreenTimecodeMemory,
);

/** Sends what counts for the moment of its press. Sent again without an answer, it would throw a running generator back. */
async function run(request: Promise<ChangeReply>): Promise<void> {
  const failure = await sendOnce(request);
  if (failure) tellRefusal(failure);
}

/** Moves the generator. Its new time is shown when the service reports it. */
export const moveGenerator = (time: string) => run(putVideoStationSmartscreenTimecodeTime({ time }));
export const captureTimecode = () => run(putVideoStationSmartscreenTimecodeCapture());
