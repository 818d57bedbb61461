import type { SignalState, SourceBackupSwitchMode } from '../enums/interface';
import type { OnOff } from '../enums/screen';
import type { LayerSourceType } from '../enums/source';

export type BackupSourceType = LayerSourceType.input | LayerSourceType.crop;

/** A backup pair: a main source and the source that can replace it. */
export interface SourceBackupRecord {
  /** The id of the pair, which some devices do not give. */
  id?: number;
  /** The pair of inputs that a row for a crop follows. */
  parentId?: number;
  primarySourceId: number;
  primarySourceType: BackupSourceType;
  primarySourceName?: string;
  primarySourceState?: SignalState;
  backupSourceId: number;
  backupSourceType: BackupSourceType;
  backupSourceName?: string;
  backupSourceState?: SignalState;
  switchMode: SourceBackupSwitchMode;
  /** The source on air. An id and type of 0 leave the choice to the device. */
  usingSourceId: number;
  usingSourceType: BackupSourceType | LayerSourceType.empty;
  /** Whether the device returns to the main source as soon as that has a signal. */
  primaryFirst: OnOff;
}

/** The backup setting of a device. It is always sent whole, including fields that the console does not know. */
export interface SourceBackupSetting {
  enable: OnOff;
  primaryFirst?: OnOff;
  /** The pairs of inputs and the rows of their crops, in one list. */
  backup: SourceBackupRecord[];
}

interface BackupSwitchEnd {
  /** The role of the source. 1 means the main source. */
  type: number;
  source: { name: string };
  /** The function of the layer: 1 is cut and fill, anything else keying. */
  funcType: number;
}

/** A layer that prevented the device from switching a pair to its other source. */
export interface FailedBackupSwitch {
  originalSource: BackupSwitchEnd;
  /** The unusable sources. A `reason` of 1 is a conflict of functions, anything else a lack of resources. */
  targetSource: (BackupSwitchEnd & { reason: number })[];
  screenInfo: { id: number; name: string };
  layerInfo: { id: number; name: string };
}
