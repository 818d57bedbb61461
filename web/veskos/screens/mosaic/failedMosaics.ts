import { ownedBy } from '../../api/stores/owners';
import { createAtom } from '../../foundation/stores/atom';

/**
 * The guids of the screens whose last change of outputs was not taken. Changes that are still unsent or unanswered are
 * the `mosaicDrafts` of the screen store.
 */
export const failedMosaicsAtom = ownedBy('project', createAtom<readonly string[]>('failed-mosaics', []));

export function noteMosaicOutcome(guid: string, isTaken: boolean): void {
  const failed = failedMosaicsAtom.get();
  if (failed.includes(guid) !== isTaken) return;
  failedMosaicsAtom.set(isTaken ? failed.filter((other) => other !== guid) : [...failed, guid]);
}
