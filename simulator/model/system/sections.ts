import type { FailedBackupSwitch, SourceBackupSetting } from '../../../web/veskos/foundation/types/sourceBackup';

export interface SystemSections {
  /** The backup pairs. Their rows name the sources that are really on air; `runSourceBackup` sees to that. */
  sourceBackup: SourceBackupSetting;
  /** The failed switches, as they were last reported. */
  failedBackupSwitches: FailedBackupSwitch[];
  /** Whether the device lacks the resources to show another source in any of its layers. */
  lacksBackupResources: boolean;
}
