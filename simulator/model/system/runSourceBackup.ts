/*
 * Decides for each backup pair which of its two sources is on air, and passes the result on. The
 * setting is stored first, then rows with lost sources go, then signal states are read and sides
 * chosen, all written into the rows of `device.sourceBackup` themselves. Reports follow in a fixed
 * order: failed switches, the setting, layer sources, live backgrounds. A comparison with the
 * state before the run keeps an unchanged setting quiet.
 */
import { SignalState, SourceBackupSwitchMode } from '../../../web/veskos/foundation/enums/interface';
import { DeviceReportTag } from '../../../web/veskos/foundation/enums/reportTags';
import type {
  FailedBackupSwitch,
  SourceBackupRecord,
  SourceBackupSetting,
} from '../../../web/veskos/foundation/types/sourceBackup';
import { reportLiveBkgs } from '../interfaces/liveBackgrounds';
import { findSourceInput, isSameSource } from '../interfaces/lookups';
import { refreshLayerSources } from '../layers/layerReports';
import type { DeviceState } from '../state';
import { type Step, snapshot } from '../transact';
import { getSideInUse, getSourceInUse, otherSide, SIDES, type Side, sourceOf } from './backupPairs';
import { listFailedSwitches } from './keyingConflicts';

/**
 * Compares as JSON text, so a field that is undefined equals one that is left out.
 */
const differ = (a: unknown, b: unknown) => JSON.stringify(a) !== JSON.stringify(b);

/**
 * Switches the backup pairs by their rules. Layers and live backgrounds follow. Whoever has changed a signal, keying or
 * cut and fill, or taken a source away, calls this. A new setting is always reported, the present one only when it has
 * changed.
 */
export function runSourceBackup(step: Step, device: DeviceState, newSetting?: SourceBackupSetting): void {
  // Taken before the new setting is stored, since the rows are changed in place and the old sides
  // could not be told afterwards.
  const before = { sourceBackup: snapshot(device.sourceBackup) };
  if (newSetting) device.sourceBackup = newSetting;
  dropBrokenPairs(device);
  const failures = switchPairs(device);

  // Compared with the last report, so a lasting failure is told once, and an empty list is told
  // when it ends.
  if (differ(failures, device.failedBackupSwitches)) {
    device.failedBackupSwitches = failures;
    step.report(device, DeviceReportTag.hotBackupMutexTag, {
      nodeInfo: { sn: device.baseInfo.sn },
      switchInfo: failures,
    });
  }
  // The rows hold the signal states too, so a lost signal is reported even when no side changes.
  if (!newSetting && !differ(before.sourceBackup, device.sourceBackup)) return;

  step.report(device, DeviceReportTag.sourceBackupTag, { sourceBackup: device.sourceBackup });
  refreshLayerSources(step, device);
  // Only backgrounds with a source whose side in use has changed are reported.
  const backgrounds = device.liveBkgSourceList.filter(({ sourceList }) =>
    sourceList.some(({ primary }) => !isSameSource(getSourceInUse(before, primary), getSourceInUse(device, primary))),
  );
  reportLiveBkgs(step, device, DeviceReportTag.liveBkgEditTag, backgrounds);
}

function findInput(device: DeviceState, pair: SourceBackupRecord, side: Side) {
  const { sourceId, sourceType } = sourceOf(pair, side);
  return findSourceInput(device, sourceType, sourceId);
}

function dropBrokenPairs(device: DeviceState): void {
  const { sourceBackup } = device;
  // A row needs both its sources. Crop rows whose parent falls here go in the second pass; a
  // broken crop row goes alone and its parent stays.
  const whole = sourceBackup.backup.filter((pair) => SIDES.every((side) => findInput(device, pair, side)));
  sourceBackup.backup = whole.filter(
    ({ parentId }) => parentId === undefined || whole.some(({ id }) => id === parentId),
  );
}

/** Switches the pairs. A pair and its crop rows switch together or not at all. */
function switchPairs(device: DeviceState): FailedBackupSwitch[] {
  const { enable, backup: rows } = device.sourceBackup;
  // Comes before the sides are chosen, because `chooseSide` reads these states from the rows.
  for (const row of rows) {
    for (const side of SIDES) row[`${side}SourceState`] = findInput(device, row, side)?.state;
  }

  return rows
    .filter(({ parentId }) => parentId === undefined)
    .flatMap((pair) => {
      // The check for undefined keeps a pair without an id from taking every other parentless row
      // into its family.
      const family = rows.filter((row) => row === pair || (row.parentId !== undefined && row.parentId === pair.id));
      const present = enable ? getSideInUse(pair) : 'primary';
      const wanted = enable ? chooseSide(pair, present) : present;
      const failures = wanted === present ? [] : family.flatMap((row) => listFailedSwitches(device, row, wanted));
      // Written even without a switch, which fills in the sources in use of a new setting. One
      // failure keeps the whole family on its present side.
      for (const row of family) {
        const { sourceId, sourceType } = sourceOf(row, failures.length > 0 ? present : wanted);
        Object.assign(row, { usingSourceId: sourceId, usingSourceType: sourceType });
      }
      return failures;
    });
}

function chooseSide(pair: SourceBackupRecord, present: Side): Side {
  if (pair.switchMode === SourceBackupSwitchMode.manual) return present;
  const preferred = pair.primaryFirst ? 'primary' : present;
  const hasSignal = (side: Side) => pair[`${side}SourceState`] === SignalState.haveSignal;
  // With the primary back and the backup still good, `primaryFirst` 1 returns to the primary and 0
  // stays on the backup. With no signal on either side nothing moves.
  return [preferred, otherSide(preferred)].find(hasSignal) ?? present;
}
