import type { SourceReference } from '../../../web/veskos/foundation/types/layer';
import type { SourceBackupRecord } from '../../../web/veskos/foundation/types/sourceBackup';
import { isSameSource } from '../interfaces/lookups';
import type { SystemSections } from './sections';

type Guarded = Pick<SystemSections, 'sourceBackup'>;

export type Side = 'primary' | 'backup';

export const SIDES: readonly Side[] = ['primary', 'backup'];

export const sourceOf = (pair: SourceBackupRecord, side: Side) => ({
  sourceId: pair[`${side}SourceId`],
  sourceType: pair[`${side}SourceType`],
});

export const otherSide = (side: Side): Side => (side === 'primary' ? 'backup' : 'primary');

export const getSideInUse = (pair: SourceBackupRecord): Side =>
  pair.usingSourceId === pair.backupSourceId && pair.usingSourceType === pair.backupSourceType ? 'backup' : 'primary';

/** The pair that guards a source, while the function is on. */
export const findRunningPair = ({ sourceBackup }: Guarded, source: SourceReference) =>
  sourceBackup.enable ? sourceBackup.backup.find((pair) => isSameSource(sourceOf(pair, 'primary'), source)) : undefined;

/** The source that is shown to whoever asks for this one: itself, or its backup. */
export function getSourceInUse(device: Guarded, asked: SourceReference): SourceReference {
  const pair = findRunningPair(device, asked);
  return pair ? sourceOf(pair, getSideInUse(pair)) : asked;
}
