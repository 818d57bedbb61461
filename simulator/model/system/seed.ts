/*
 * Builds the backup part of a device's first state. The machine room starts with backup enabled
 * and four rows, while other devices start with it off and no rows. Crop rows 2 and 3 name pair 1
 * as their parent, so they switch with it, and both have crop 1003 as their backup.
 */
import { SignalState, SourceBackupSwitchMode } from '../../../web/veskos/foundation/enums/interface';
import { OnOff } from '../../../web/veskos/foundation/enums/screen';
import { LayerSourceType } from '../../../web/veskos/foundation/enums/source';
import type { BackupSourceType, SourceBackupRecord } from '../../../web/veskos/foundation/types/sourceBackup';
import { MACHINE_ROOM_SN } from '../nodes/seed';
import type { SystemSections } from './sections';

const { input, crop } = LayerSourceType;

/**
 * Starts on the primary, with a signal on both sides. `change` is spread last, so it can replace a
 * default as well as add a `parentId`.
 */
const createPair = (
  id: number,
  type: BackupSourceType,
  [primarySourceId, backupSourceId]: readonly [number, number],
  change: Partial<SourceBackupRecord> = {},
): SourceBackupRecord => ({
  id,
  primarySourceId,
  primarySourceType: type,
  primarySourceState: SignalState.haveSignal,
  backupSourceId,
  backupSourceType: type,
  backupSourceState: SignalState.haveSignal,
  usingSourceId: primarySourceId,
  usingSourceType: type,
  switchMode: SourceBackupSwitchMode.auto,
  primaryFirst: OnOff.off,
  ...change,
});

/** Two decks whose crops back each other up as well, and a player that is switched by hand. */
const MACHINE_ROOM_PAIRS = [
  createPair(1, input, [71, 72]),
  createPair(2, crop, [1001, 1003], { parentId: 1 }),
  createPair(3, crop, [1002, 1003], { parentId: 1 }),
  createPair(4, input, [1, 51], { switchMode: SourceBackupSwitchMode.manual }),
];

/**
 * The rows are cloned, so each call gives out its own and the shared constant stays untouched.
 */
export const seedSystem = (sn: string): SystemSections => ({
  sourceBackup:
    sn === MACHINE_ROOM_SN
      ? { enable: OnOff.on, primaryFirst: OnOff.off, backup: structuredClone(MACHINE_ROOM_PAIRS) }
      : { enable: OnOff.off, primaryFirst: OnOff.off, backup: [] },
  failedBackupSwitches: [],
  lacksBackupResources: false,
});
