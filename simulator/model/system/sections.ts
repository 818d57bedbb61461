import type { FailedBackupSwitch, SourceBackupSetting } from '../../../web/veskos/foundation/types/sourceBackup';

export interface SystemSections {
  /** Its rows name the sources that really are on air. `runSourceBackup` sees to that. */
  sourceBackup: SourceBackupSetting;
  /** As last reported. */
  failedBackupSwitches: FailedBackupSwitch[];
  /** It could not show another source in any of its layers. */
  lacksBackupResources: boolean;
}
