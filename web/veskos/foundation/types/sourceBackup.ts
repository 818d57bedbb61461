/*
 * Types the backup settings of sources after the API contract.
 */
import type { FAILED_BACKUP_SWITCH, SOURCE_BACKUP } from '../../api/contract/records/interfaceShapes';
import type { Of } from '../../api/contract/records/shape';
import type { LayerSourceType } from '../enums/source';

/**
 * Narrower than the enum: a layer source of another kind is rejected at compile time.
 */
export type BackupSourceType = LayerSourceType.input | LayerSourceType.crop;

export type SourceBackupRecord = SourceBackupSetting['backup'][number];
export type SourceBackupSetting = Of<typeof SOURCE_BACKUP>;
export type FailedBackupSwitch = Of<typeof FAILED_BACKUP_SWITCH>;
