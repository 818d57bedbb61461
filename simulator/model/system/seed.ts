import { OnOff } from '../../../web/veskos/foundation/enums/screen';
import type { SystemSections } from './sections';

export const seedSystem = (): SystemSections => ({
  sourceBackup: { enable: OnOff.off, primaryFirst: OnOff.off, backup: [] },
  failedBackupSwitches: [],
});
