import type { AudioChannelState, AudioChannelType, AudioMuteState } from '../enums/audio';
import type { OnOff } from '../enums/screen';

export interface AudioChannel {
  channelId: number;
  /** The channel's number, from 0 for each type. */
  channelIndex: number;
  channelType: AudioChannelType;
  channelLabel: string;
  isMute: AudioMuteState;
  testAudioEnable: OnOff;
  state: AudioChannelState;
}

export interface InterfaceAudio {
  enable: OnOff;
  /** Whether the interface's sound can be chosen for a screen. */
  isAudioSource?: boolean;
  /** The interface whose sound is sent with this one's picture. */
  sourceId: number;
  actualChannelNum: number;
  /** The sampling rate in kilohertz. */
  sampling: number;
  channelInfo: AudioChannel[];
}

/** The connections from columns to rows. A header is a text "slot,connector,channel,interfaceId,isValid". */
export interface AudioMatrix {
  columnHeader: string[];
  rowHeader: string[];
  /** The connections, row by row. A row is fed by at most one column. */
  matrixData: OnOff[][];
}
