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

/** A change to the sound of a screen. What is left out stays as it is. */
export interface ScreenAudioChange {
  volume?: number;
  muted?: boolean;
  source?: ScreenAudioSource;
}

/** The region in which a screen's sound is chosen. A switcher has that in the preview, like its picture. */
export const getAudioScene = ({ deviceList }: ScreenRecord) =>
  deviceList[0]?.workMode === DeviceWorkMode.switch ? RegionFlag.PVW : RegionFlag.PGM;

const setting = screenSetting('audio', {
  serves: 'screen',
  work: 'rescue',
  tag: DeviceReportTag.screenAudioTag,
  pace: { everyMs: 300 },
  send: ([{ guid, audio }], { seq }) => postScreenAudio([{ screenGuid: guid, audio }], { seq }),
});

/** The settings of a screen's sound that do not depend on its sources. */
export const screenAudioSection = section({
  titleId: 'audio-setting',
  setting,
  fields: [
    { kind: 'slider', path: 'volume', labelId: 'user-mode-volume', range: () => ({ min: 0, max: 100 }) },
    { kind: 'switch', path: 'isMute', labelId: 'screen-audio-mute' },
  ],
});

/** Changes the sound of the activated screen. */
export function setScreenAudio(change: ScreenAudioChange): void {
  const screen = useEditorStore.getState().activatedScreenData;
  if (screen) void setting.set(listShares(screen), changeAudio(change));
}

/** Makes the new sound of a screen. A source that is chosen for the preview leaves that of the programme on air. */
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
