import type { PullStreamState } from '../../../web/veskos/foundation/enums/interface';
import type { InterfaceRecord } from '../../../web/veskos/foundation/types/interface';
import type { SdiMatrixSource } from '../../../web/veskos/foundation/types/sdiMatrix';
import type { IpCameraInput, LiveBkgItem, SourceGroup } from '../../../web/veskos/foundation/types/source';

export interface InterfaceSections {
  interfaceList: InterfaceRecord[];
  inputSourceGroupList: SourceGroup[];
  liveBkgSourceList: LiveBkgItem[];
  ipCameraList: IpCameraInput[];
  /** What the outputs of the SDI matrix show, by interface id. */
  sdiMatrix: Record<number, Pick<SdiMatrixSource, 'sourceType' | 'sourceId'>>;
  /** The streams that IP inputs look for, by interface id. An input without an entry has no signal. */
  pullStreamStates: Record<number, PullStreamState>;
  /** The paths of uploaded files, by interface id. */
  edidFiles: Record<number, string>;
  sdpFiles: Record<number, string>;
  /** The routes of the audio matrix: for each fed column the row that feeds it, both by their headers. */
  audioRoutes: Record<string, string>;
  /** The channels that the audio matrix lists as invalid, since nothing can be heard on them. */
  deadChannels: { interfaceId: number; channelIndex: number }[];
  /** The last id of a source. No id is used again, because presets may still name a deleted source. */
  lastSourceId: number;
}
