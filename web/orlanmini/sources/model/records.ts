// The sources and groups on the small device's page. `SourceThumb` is what the page hands in. `SignalRecord` is what the
// views draw for the same source.
import type { InterfaceLink, InterfaceRecord, ThumbTiming } from '../../../veskos/foundation/types/interface';
import type { InterfaceAudio } from '../../../veskos/foundation/types/interfaceAudio';
import type { CropRatios } from '../../../veskos/foundation/types/source';
import type { SourceBackupRecord } from '../../../veskos/foundation/types/sourceBackup';
import type { InterfaceLinkType, InterfaceType, SignalState, SourceLinkMode } from '../../model/enums';
import { SourceType } from '../../model/enums';

/** The parent of a top-level group that the operator has made. */
export const ROOT_PARENT_ID = -1;
/** The parent of a top-level group that the device offers by itself. */
export const BUILTIN_PARENT_ID = -2;

/** The type that counts for a source without one, in every key. */
export const DEFAULT_SOURCE_TYPE = SourceType.input;

/** Whether a parent is the top level, which flat lists call 0. */
export const isTopLevelParent = (parentId: number): boolean =>
  parentId === 0 || parentId === ROOT_PARENT_ID || parentId === BUILTIN_PARENT_ID;

/** A named part of an input. */
export interface SourceCrop {
  /** The id of the crop, above 0. Some devices write it as text. */
  cropId?: number | string;
  /** The ids of the input and, in some records, of the crop itself. */
  cropIdObj?: { sourceId?: number; sourceType?: SourceType; id?: number };
  name?: string;
  crop?: CropRatios;
  backupData?: SourceBackupRecord;
}

/**
 * A source as the page hands it in. It is never changed in place, so that an unchanged record means an unchanged
 * source.
 */
export interface SourceThumb {
  sourceId: number;
  sourceType?: SourceType;
  name?: string;
  sn?: string;
  state?: SignalState;
  type?: InterfaceType;
  capacity?: InterfaceLinkType;
  linkState?: InterfaceRecord['linkState'];
  isLink?: SourceLinkMode;
  linkInfo?: InterfaceLink;
  actualThumbTiming?: ThumbTiming;
  presetThumbTiming?: ThumbTiming;
  threeD?: InterfaceRecord['threeD'];
  crops?: readonly SourceCrop[];
  /** The crop, when the source is one. A group can list it without its input. */
  ownCrop?: SourceCrop;
  backupData?: SourceBackupRecord;
  audio?: InterfaceAudio;
  sourceDisabled?: boolean;
  /** The address of a network camera. */
  sourceIp?: string;
}

/** What the views draw for a source, or for a crop of one. */
export interface SignalRecord
  extends Pick<
    SourceThumb,
    | 'sn'
    | 'state'
    | 'type'
    | 'linkState'
    | 'linkInfo'
    | 'actualThumbTiming'
    | 'presetThumbTiming'
    | 'threeD'
    | 'backupData'
    | 'audio'
    | 'sourceDisabled'
    | 'sourceIp'
  > {
  /** The `sourceId` of the source. A crop has that of its input. */
  interfaceId: number;
  sourceType: SourceType;
  general: { name?: string };
  auxiliaryInfo: {
    /** Whether there is a signal: 1 if there is. */
    online: 0 | 1;
    connectorInfo: { type?: InterfaceType; capacity?: InterfaceLinkType };
  };
  crops: readonly SourceCrop[];
  cropId?: number | string;
  cropIdObj?: SourceCrop['cropIdObj'];
  cropInfo?: SourceCrop;
}

/** A group with all that is in it. */
export interface GroupNode {
  groupId: number;
  groupName: string;
  parentId: number;
  sourceList?: readonly SourceThumb[];
  children?: readonly GroupNode[];
}

/** How the list draws its sources. */
export enum SourceDisplay {
  card = 'card',
  list = 'list',
}

/** The size of the list's rows. It follows the style of the panel, and not what the page runs on. */
export enum CardStyle {
  pc = 'pc',
  console = 'console',
}

export const DEFAULT_PANEL_STYLE = 'default';

/** The state of the editor for groups while it is closed. */
export const CLOSED_EDITOR_STATE = { open: false } as const;

/** The state of "Collapse All" before its first press. */
export const INITIAL_BULK_EXPAND_STATE: {
  allExpanded: boolean;
  revision: number;
  keys: readonly string[];
} = { allExpanded: true, revision: 0, keys: [] };
