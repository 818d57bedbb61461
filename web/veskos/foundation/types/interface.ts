import type {
  MAC_MOSAIC,
  PHYSICAL_GROUP,
  PLAYER,
  PLAYER_FILE,
  WHOLE_INTERFACE,
} from '../../api/contract/records/interfaceShapes';
import type { Of } from '../../api/contract/records/shape';
import type { PullStreamState, SignalState } from '../enums/interface';
import type { ThumbTiming, Timing } from './timing';

export type { ThumbTiming, Timing };

export type InterfaceRecord = Of<typeof WHOLE_INTERFACE>;
export type InterfaceLink = InterfaceRecord['linkInfo'];
export type PlayerFile = Of<typeof PLAYER_FILE>;
export type PlayerEntry = Of<typeof PLAYER>;
export type MergedCell = NonNullable<InterfaceRecord['mosaicSourceList']>[number];
export type ThreeDSource = NonNullable<InterfaceRecord['threeD']>['presetSource'];
export type InterfaceMosaic = Of<typeof MAC_MOSAIC>;
export type InterfaceTestPattern = NonNullable<InterfaceRecord['testPattern']>;
export type StreamInfo = NonNullable<InterfaceRecord['streamInfo']>;

/** Whether the stream of an input arrives. */
export interface StreamStatus {
  interfaceId: number;
  state: PullStreamState;
  /** The signal that the input had at that time. With another signal the state may be out of date. */
  signal: SignalState;
}

export type PhysicalGroup = Of<typeof PHYSICAL_GROUP>;

export type InterfaceDriverDetail = Pick<InterfaceRecord, 'dpOutputDriver' | 'hdmiOutputDriver'>;
