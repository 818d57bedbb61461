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
  /** By interface id. An IP input without an entry has no signal. */
  pullStreamStates: Record<number, PullStreamState>;
  /** The paths of uploaded files, by interface id. */
  edidFiles: Record<number, string>;
  sdpFiles: Record<number, string>;
  /** For each fed column of the audio matrix, the row that feeds it. Both by their headers. */
  audioRoutes: Record<string, string>;
  /** The channels that the audio matrix lists as invalid, since nothing can be heard on them. */
  deadChannels: { interfaceId: number; channelIndex: number }[];
  /** Presets may still name a deleted source, so no id is given out twice. */
  lastSourceId: number;
}
