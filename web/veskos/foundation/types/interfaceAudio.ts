import type { AudioChannelState, AudioChannelType, AudioMuteState } from '../enums/audio';
import type { OnOff } from '../enums/screen';

export interface AudioChannel {
  channelId: number;
  /** From 0, for each type by itself. */
  channelIndex: number;
  channelType: AudioChannelType;
  channelLabel: string;
  isMute: AudioMuteState;
  testAudioEnable: OnOff;
  state: AudioChannelState;
}

export interface InterfaceAudio {
  enable: OnOff;
  /** Its sound can be chosen as that of a screen. */
  isAudioSource?: boolean;
  /** The interface whose sound goes with this one's picture. */
  sourceId: number;
  actualChannelNum: number;
  /** In kilohertz. */
  sampling: number;
  channelInfo: AudioChannel[];
}

/** Rows receive and columns transmit. A header names a channel: "slot,connector,channel,interfaceId,isValid". */
export interface AudioMatrix {
  columnHeader: string[];
  rowHeader: string[];
  /** Row by row. A column is fed by one row at most. */
  matrixData: OnOff[][];
}
