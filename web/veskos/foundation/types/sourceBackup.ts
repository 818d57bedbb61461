import type { SignalState, SourceBackupSwitchMode } from '../enums/interface';
import type { OnOff } from '../enums/screen';
import type { LayerSourceType } from '../enums/source';

export type BackupSourceType = LayerSourceType.input | LayerSourceType.crop;

/** A main source and the one that stands in for it. */
export interface SourceBackupRecord {
  /** Some devices have none. */
  id?: number;
  /** Of a crop row: the pair of inputs that it follows. */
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
  /** The source on air. 0 and 0 leave the choice to the device. */
  usingSourceId: number;
  usingSourceType: BackupSourceType | LayerSourceType.empty;
  /** The device returns to the main source as soon as that has a signal. */
  primaryFirst: OnOff;
}

/** It is always written whole, with any further fields as they were read. */
export interface SourceBackupSetting {
  enable: OnOff;
  primaryFirst?: OnOff;
  /** Pairs and their crop rows in one list. */
  backup: SourceBackupRecord[];
}

interface BackupSwitchEnd {
  /** 1 is the main source. */
  type: number;
  source: { name: string };
  /** 1 is cut and fill, anything else keying. */
  funcType: number;
}

/** A layer that kept the device from switching a pair over. */
export interface FailedBackupSwitch {
  originalSource: BackupSwitchEnd;
  /** A `reason` of 1 is a conflict of the two functions, anything else a lack of resources. */
  targetSource: (BackupSwitchEnd & { reason: number })[];
  screenInfo: { id: number; name: string };
  layerInfo: { id: number; name: string };
}
