import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { useDeviceSection } from '../../foundation/stores/useDeviceSection';
import type { SourceBackupSetting } from '../../foundation/types/sourceBackup';

/** Gives the backup setting of a device as it has told it last. */
export const useSourceBackupData = (sn: string): { sourceBackupData: SourceBackupSetting | undefined } => ({
  sourceBackupData: useDeviceSection(sn, DeviceStoreKey.sourceBackup)?.sourceBackup,
});
