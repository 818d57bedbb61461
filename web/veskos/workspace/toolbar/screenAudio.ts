import { rateLimit } from '../../../common/rateLimit';
import { postScreenAudio } from '../../api/endpoints/screenCommands';
import { AudioMuteState } from '../../foundation/enums/audio';
import { DeviceWorkMode } from '../../foundation/enums/device';
import { RegionFlag } from '../../foundation/enums/deviceData';
import { DeviceReportTag } from '../../foundation/enums/reportTags';
import { tagSequence } from '../../foundation/ids/tagSequence';
import type { ScreenAudio } from '../../foundation/types/screen';
import type { ScreenRecord } from '../../foundation/types/screenRecord';
import { useEditorStore } from '../../layers/layerEditorStore';
import { screenSetting } from './screenSetting';

export type ScreenAudioSource = ScreenAudio['source'][number];

/** What is left out stays as it is. */
export interface ScreenAudioChange {
  volume?: number;
  muted?: boolean;
  source?: ScreenAudioSource;
}

const AUDIO_THROTTLE_MS = 300;

/** A switcher's sound is chosen in the preview, like its picture. */
export const getAudioScene = ({ deviceList }: ScreenRecord) =>
  deviceList[0]?.workMode === DeviceWorkMode.switch ? RegionFlag.PVW : RegionFlag.PGM;

const sendAudio = screenSetting('audio', (guids, audio) =>
  postScreenAudio(
    guids.map((screenGuid) => ({ screenGuid, audio })),
    tagSequence.next(DeviceReportTag.screenAudioTag),
  ),
);

/** By screen. They are gathered, so that a mute right after a move of the volume loses neither. */
const waiting = new Map<string, ScreenAudioChange>();

const sendWaiting = rateLimit(() => {
  for (const { sn, guid, audio } of useEditorStore.getState().screenListModel) {
    const change = waiting.get(guid);
    if (change) void sendAudio(sn, [guid], withChange(audio, change));
  }
  waiting.clear();
}, AUDIO_THROTTLE_MS);

/** Of the activated screen. */
export function setScreenAudio(change: ScreenAudioChange): void {
  const guid = useEditorStore.getState().activatedScreen?.guid;
  if (!guid) return;
  waiting.set(guid, { ...waiting.get(guid), ...change });
  sendWaiting();
}

/** A source chosen for the preview leaves that of the programme on air. */
function withChange(old: ScreenAudio, { volume = old.volume, muted, source }: ScreenAudioChange): ScreenAudio {
  const sources = old.source ?? [];
  const isMuted = muted ?? old.isMute === AudioMuteState.mute;
  const staysOnAir = ({ sceneType }: ScreenAudioSource) =>
    sceneType === RegionFlag.PGM && source?.sceneType === RegionFlag.PVW;
  return {
    volume,
    isMute: isMuted ? AudioMuteState.mute : AudioMuteState.normal,
    source: source ? [source, ...sources.filter(staysOnAir)] : sources,
  };
}
