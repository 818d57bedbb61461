import { postScreenAudio } from '../../api/endpoints/screenCommands';
import { section } from '../../device/settings/section';
import { AudioMuteState } from '../../foundation/enums/audio';
import { DeviceWorkMode } from '../../foundation/enums/device';
import { RegionFlag } from '../../foundation/enums/deviceData';
import { DeviceReportTag } from '../../foundation/enums/reportTags';
import type { ScreenAudio } from '../../foundation/types/screen';
import type { ScreenRecord } from '../../foundation/types/screenRecord';
import { useEditorStore } from '../../layers/layerEditorStore';
import { listShares } from '../model/memberShares';
import { screenSetting } from '../model/screenSetting';

export type ScreenAudioSource = ScreenAudio['source'][number];

/** What is left out stays as it is. */
export interface ScreenAudioChange {
  volume?: number;
  muted?: boolean;
  source?: ScreenAudioSource;
}

/** A switcher's sound is chosen in the preview, like its picture. */
export const getAudioScene = ({ deviceList }: ScreenRecord) =>
  deviceList[0]?.workMode === DeviceWorkMode.switch ? RegionFlag.PVW : RegionFlag.PGM;

const setting = screenSetting('audio', {
  serves: 'screen',
  tag: DeviceReportTag.screenAudioTag,
  pace: { everyMs: 300 },
  send: ([{ guid, audio }], seq) => postScreenAudio([{ screenGuid: guid, audio }], seq),
});

/** What can be set without knowing the sources. */
export const screenAudioSection = section({
  titleId: 'audio-setting',
  setting,
  fields: [
    { kind: 'slider', path: 'volume', labelId: 'user-mode-volume', range: () => ({ min: 0, max: 100 }) },
    { kind: 'switch', path: 'isMute', labelId: 'screen-audio-mute' },
  ],
});

/** Of the activated screen. */
export function setScreenAudio(change: ScreenAudioChange): void {
  const screen = useEditorStore.getState().activatedScreenData;
  if (screen) void setting.set(listShares(screen), changeAudio(change));
}

/** A source chosen for the preview leaves that of the programme on air. */
const changeAudio =
  ({ volume, muted, source }: ScreenAudioChange) =>
  (old: ScreenAudio): ScreenAudio => {
    const sources = old.source ?? [];
    const isMuted = muted ?? old.isMute === AudioMuteState.mute;
    const staysOnAir = ({ sceneType }: ScreenAudioSource) =>
      sceneType === RegionFlag.PGM && source?.sceneType === RegionFlag.PVW;
    return {
      volume: volume ?? old.volume,
      isMute: isMuted ? AudioMuteState.mute : AudioMuteState.normal,
      source: source ? [source, ...sources.filter(staysOnAir)] : sources,
    };
  };
