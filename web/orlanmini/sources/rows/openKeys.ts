import { useCallback, useMemo, useState } from 'react';
import { isGroupKey } from '../model/sourceKeys';

/** A command to open exactly these groups. It is carried out once for each revision. */
export interface BulkExpandCommand {
  revision: number;
  keys: readonly string[];
}

export interface FoldedList {
  /** The keys of all that can be opened, from the top of the list down. */
  folds: readonly string[];
  /** Whether every group is open at first, and not only the topmost. */
  seedAllGroups?: boolean;
  bulkExpandCommand?: BulkExpandCommand;
  /** What a search has found, as a text that is another one for other sources. Absent without a search. */
  found?: string;
}

export interface OpenKeys {
  keys: ReadonlySet<string>;
  isSeeded: boolean;
  revision?: number;
  found?: string;
}

export const startOpenKeys = (initialKeys?: readonly string[]): OpenKeys => ({
  keys: new Set(initialKeys),
  isSeeded: initialKeys !== undefined,
});

function chooseKeys(old: OpenKeys, { folds, seedAllGroups, bulkExpandCommand }: FoldedList): OpenKeys['keys'] {
  if (bulkExpandCommand && bulkExpandCommand.revision !== old.revision) return new Set(bulkExpandCommand.keys);
  if (folds.length === 0) return old.keys;
  if (!old.isSeeded) return new Set(seedAllGroups ? folds.filter(isGroupKey) : folds.slice(0, 1));
  const known = new Set(folds);
  const kept = [...old.keys].filter((key) => known.has(key));
  return kept.length < old.keys.size ? new Set(kept) : old.keys;
}

/** Says what is open once the list is another one, or is told to open groups. A search opens all that it finds. */
export function followList(old: OpenKeys, list: FoldedList): OpenKeys {
  const { folds, bulkExpandCommand, found } = list;
  const revision = bulkExpandCommand?.revision;
  const isSeeded = old.isSeeded || folds.length > 0 || revision !== undefined;
  const chosen = chooseKeys(old, list);
  const isNewSearch = found !== undefined && found !== old.found;
  const keys = isNewSearch && folds.some((key) => !chosen.has(key)) ? new Set([...chosen, ...folds]) : chosen;
  const isSame = keys === old.keys && isSeeded === old.isSeeded && revision === old.revision && found === old.found;
  return isSame ? old : { keys, isSeeded, revision, found };
}

/** Gives what is open in a mounted list. This follows other groups before they are drawn, so no list shows up closed. */
export function useOpenKeys(list: FoldedList, initialKeys?: readonly string[]) {
  const [seen, setSeen] = useState(() => startOpenKeys(initialKeys));
  const { folds, seedAllGroups, bulkExpandCommand, found } = list;
  const open = useMemo(
    () => followList(seen, { folds, seedAllGroups, bulkExpandCommand, found }),
    [seen, folds, seedAllGroups, bulkExpandCommand, found],
  );
  if (open !== seen) setSeen(open);
  const toggle = useCallback((key: string) => setSeen((old) => ({ ...old, keys: toggleKey(old.keys, key) })), []);
  return { openKeys: open.keys, toggle };
}

/** Takes a key out of a set, or puts it in. */
export function toggleKey(keys: ReadonlySet<string>, key: string): ReadonlySet<string> {
  const next = new Set(keys);
  if (!next.delete(key)) next.add(key);
  return next;
}
