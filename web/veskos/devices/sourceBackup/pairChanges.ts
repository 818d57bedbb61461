// What an operator can do with the backup pairs of a device. Each change is made on the newest setting, and perhaps
// more than once, so it names its pair and what that becomes, never what is to be turned round.

import { getBackupSourceSignalState } from '../../device/connectors/sourceSignal';
import type { BackupChange } from '../../device/settings/changeSourceBackup';
import {
  changeFamily,
  getRoleOnAir,
  isCropRowOf,
  isSamePair,
  putOnAir,
  SourceBackupRole as Role,
} from '../../device/sources/backupPairRules';
import { SourceBackupSwitchMode as Mode, SignalState } from '../../foundation/enums/interface';
import { OnOff } from '../../foundation/enums/screen';
import { LayerSourceType } from '../../foundation/enums/source';
import type { InterfaceRecord } from '../../foundation/types/interface';
import type { BackupSourceType, SourceBackupRecord as Pair } from '../../foundation/types/sourceBackup';
import { toOnOff } from '../../foundation/utils/toOnOff';

export interface BackupSource {
  id: number;
  type: BackupSourceType;
  name: string;
}

/** The fields of a pair for which the device chooses the source on air by its own rules. */
const DEVICE_CHOOSES = { usingSourceId: 0, usingSourceType: LayerSourceType.empty } as const;

const changesFamily =
  (pair: Pair, change: (row: Pair) => Pair): BackupChange =>
  (setting) => ({ ...setting, backup: changeFamily(setting.backup, pair, change) });

export const setEnabled =
  (isOn: boolean): BackupChange =>
  (setting) => ({ ...setting, enable: toOnOff(isOn) });

/** Sets for all pairs whether the main source comes back, also for those that are added later. */
export const preferMainEverywhere =
  (isOn: boolean): BackupChange =>
  (setting) => ({
    ...setting,
    primaryFirst: toOnOff(isOn),
    backup: setting.backup.map((row) => ({ ...row, primaryFirst: toOnOff(isOn) })),
  });

export const preferMain = (pair: Pair, isOn: boolean): BackupChange =>
  changesFamily(pair, (row) => ({ ...row, primaryFirst: toOnOff(isOn), ...(isOn && DEVICE_CHOOSES) }));

/**
 * Lets the device switch a pair by itself, or ends that. Without the device's choice the main source is on air, until
 * the operator chooses.
 */
export const switchAutomatically = (pair: Pair, isOn: boolean): BackupChange =>
  changesFamily(pair, (row) =>
    isOn ? { ...row, switchMode: Mode.auto } : putOnAir({ ...row, switchMode: Mode.manual }, Role.main),
  );

export const chooseOnAir = (pair: Pair, role: Role): BackupChange =>
  changesFamily(pair, (row) => ({
    ...putOnAir(row, role),
    // Otherwise the device, which switches this pair by itself, would return to the main source at once.
    ...(row.switchMode === Mode.auto && { primaryFirst: OnOff.off }),
  }));

export const removePair =
  (pair: Pair): BackupChange =>
  (setting) => ({
    ...setting,
    backup: setting.backup.filter((row) => !isSamePair(row, pair) && !isCropRowOf(row, pair)),
  });

/** Makes a change that gives a main source a new backup, in place of that of these pairs. */
export const displacePairs =
  (lost: readonly Pair[], { id, type }: Omit<BackupSource, 'name'>, change: BackupChange): BackupChange =>
  (setting) => {
    const displaced = lost.filter((pair) => pair.primarySourceId === id && pair.primarySourceType === type);
    return change(displaced.reduce((left, pair) => removePair(pair)(left), setting));
  };

export const removeAllPairs: BackupChange = (setting) => ({ ...setting, backup: [] });

/** Gives rows ids, so that crop rows can name their pair. Some devices send theirs without. */
function withIds(rows: readonly Pair[]): Pair[] {
  let last = Math.max(0, ...rows.map(({ id = 0 }) => id));
  return rows.map((row) => (row.id === undefined ? { ...row, id: ++last } : row));
}

export const addPair =
  (pair: Pair): BackupChange =>
  (setting) =>
    setting.backup.some((row) => isSamePair(row, pair))
      ? setting
      : { ...setting, backup: withIds([...setting.backup, pair]) };

/**
 * Puts another source into a pair, whatever else has become of that while the operator chose. Its crop rows belonged to
 * the old sources. `settle` has the last word on what is on air then.
 */
export const replaceSource =
  (pair: Pair, role: Role, source: BackupSource, settle: (changed: Pair) => Pair): BackupChange =>
  (setting) => {
    const others = setting.backup.filter((row) => !isCropRowOf(row, pair));
    const changed = others.map((row) => (isSamePair(row, pair) ? settle(withSource(row, role, source)) : row));
    return { ...setting, backup: withIds(changed) };
  };

/**
 * Makes the id of a new pair. It is random, so that two consoles that add a pair at the same moment do not overwrite
 * each other's.
 */
export const createPairId = () => 1 + Math.floor(Math.random() * 2 ** 30);

/** Makes a pair of which both sources have still to be chosen. */
export const createPair = (primaryFirst: OnOff = OnOff.off): Pair => ({
  id: createPairId(),
  primarySourceId: 0,
  primarySourceType: LayerSourceType.input,
  backupSourceId: 0,
  backupSourceType: LayerSourceType.input,
  switchMode: Mode.auto,
  primaryFirst,
  ...DEVICE_CHOOSES,
});

export const isComplete = ({ primarySourceId, backupSourceId }: Pair) => primarySourceId !== 0 && backupSourceId !== 0;

/** Puts another source into a pair. What was on air by its role stays so. */
export function withSource(pair: Pair, role: Role, { id, type, name }: BackupSource): Pair {
  const changed: Pair =
    role === Role.main
      ? { ...pair, primarySourceId: id, primarySourceType: type, primarySourceName: name }
      : { ...pair, backupSourceId: id, backupSourceType: type, backupSourceName: name };
  return pair.usingSourceId === 0 ? changed : putOnAir(changed, getRoleOnAir(pair));
}

/**
 * Lets the device choose the source on air where the new one has no signal. It must not go on air only because it took
 * the place of one that had it.
 */
export function letDeviceChoose(pair: Pair, inputs: readonly InterfaceRecord[]): Pair {
  const states = (['main', 'backup'] as const).map((end) => getBackupSourceSignalState(end, pair, inputs));
  return pair.switchMode === Mode.auto && states.includes(SignalState.noSignal) ? { ...pair, ...DEVICE_CHOOSES } : pair;
}
