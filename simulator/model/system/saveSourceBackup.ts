/*
 * Checks a whole backup setting and then hands it to `runSourceBackup`, which stores it and
 * switches by it. Each row must be sound among the others and, if the setting is enabled, must not
 * bring a keyed source into a layer with cut and fill. The checks run before the first write, so a
 * refused setting leaves the stored one as it was.
 */
import { ReplyCode } from '../../../web/veskos/foundation/enums/replyCodes';
import type { SourceBackupRecord, SourceBackupSetting } from '../../../web/veskos/foundation/types/sourceBackup';
import { isSameSource } from '../interfaces/lookups';
import { requireSource } from '../layers/layerSources';
import { refuse } from '../Refusal';
import type { DeviceState } from '../state';
import type { Step } from '../transact';
import { findRunningPair, getSideInUse, SIDES, sourceOf } from './backupPairs';
import { listBlockingLayers } from './keyingConflicts';
import { runSourceBackup } from './runSourceBackup';

export function saveSourceBackup(step: Step, device: DeviceState, setting: SourceBackupSetting): void {
  for (const pair of setting.backup) {
    requireSoundPair(device, pair, setting.backup);
    if (setting.enable && isAgainstCutAndFill(device, pair)) {
      refuse('the keying of a source conflicts with cut and fill', ReplyCode.backupAgainstCutFill);
    }
  }
  runSourceBackup(step, device, setting);
}

function requireSoundPair(device: DeviceState, pair: SourceBackupRecord, rows: SourceBackupRecord[]): void {
  const { id, parentId } = pair;
  const primary = sourceOf(pair, 'primary');
  // Left out by identity, so that a row is not taken for its own duplicate.
  const others = rows.filter((row) => row !== pair);
  for (const side of SIDES) requireSource(device, sourceOf(pair, side));
  if (isSameSource(primary, sourceOf(pair, 'backup'))) refuse(`source ${primary.sourceId} cannot be its own backup`);
  // Only primaries must differ. Several rows may share one backup.
  if (others.some((row) => isSameSource(primary, sourceOf(row, 'primary')))) {
    refuse(`source ${primary.sourceId} has two backups`);
  }
  // Rows without an id do not count as duplicates of each other.
  if (id !== undefined && others.some((row) => row.id === id)) refuse(`two pairs have the id ${id}`);
  // A parent must be a top row itself, so families are one level deep, as `switchPairs` expects.
  if (parentId !== undefined && !others.some((row) => row.id === parentId && row.parentId === undefined)) {
    refuse(`no pair ${parentId}`);
  }
}

/** Whether cut and fill forbids a new pair. An old pair is let pass, or it would block every other change. */
function isAgainstCutAndFill(device: DeviceState, pair: SourceBackupRecord): boolean {
  const running = findRunningPair(device, sourceOf(pair, 'primary'));
  const isNew = !running || !isSameSource(sourceOf(running, 'backup'), sourceOf(pair, 'backup'));
  // A new pair may bring in either source, so both sides are checked. An old one is checked only
  // for a side that the setting itself turns to: running on 1 and saved with 2 in use, only the
  // backup is checked.
  const comingSides = isNew ? SIDES : [getSideInUse(pair)].filter((side) => side !== getSideInUse(running));
  return comingSides.some((side) => listBlockingLayers(device, pair, side).length > 0);
}
