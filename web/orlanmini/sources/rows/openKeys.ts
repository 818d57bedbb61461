import { useCallback, useMemo, useState } from 'react';
import type { GroupNode } from '../model/records';
import { isGroupKey } from '../model/sourceKeys';

/** A command to open exactly these groups. It is carried out once for each revision. */
export interface BulkExpandCommand {
  revision: number;
  keys: readonly string[];
}

/** What is open in a list at first. Without either, that is the first group alone. */
export interface FirstOpen {
  initialExpandedKeys?: readonly string[];
  seedAllGroups?: boolean;
}

export interface FoldedList extends FirstOpen {
  /** The keys of all that can be opened. This is another list as soon as something comes, goes or is found. */
  folds: readonly string[];
  /** Whether the list shows what a search has found. */
  isSearch?: boolean;
  bulkExpandCommand?: BulkExpandCommand;
}

export interface OpenKeys {
  keys: ReadonlySet<string>;
  /** What could be opened when the keys were last chosen. Absent before the first groups. */
  folds?: readonly string[];
  revision?: number;
}

function listFirstOpen({ folds, initialExpandedKeys, seedAllGroups }: FoldedList): readonly string[] {
  const groups = folds.filter(isGroupKey);
  return initialExpandedKeys ?? (seedAllGroups ? groups : groups.slice(0, 1));
}

/** Says what is open once the list is another one, or is told to open groups. A search opens all that it finds. */
export function followList(old: OpenKeys, list: FoldedList): OpenKeys {
  const { folds, isSearch, bulkExpandCommand } = list;
  const command = bulkExpandCommand?.revision === old.revision ? undefined : bulkExpandCommand;
  const isOther = folds.length > 0 && folds !== old.folds;
  if (!command && !isOther) return old;
  const known = new Set(folds);
  const kept = (old.folds ? [...old.keys] : listFirstOpen(list)).filter((key) => known.has(key));
  const keys = new Set([...(command?.keys ?? kept), ...(isSearch && isOther ? folds : [])]);
  return { keys, folds, revision: bulkExpandCommand?.revision };
}

export interface ShownList extends FirstOpen, Pick<FoldedList, 'bulkExpandCommand'> {
  /** The groups that the list shows. A search leaves only some of them. */
  groups: readonly GroupNode[];
  /** What a search has found, as a text that is another one for other sources. Absent without a search. */
  found?: string;
  /** All groups and their members, as a text that is another one once something comes, goes or moves. */
  members: string;
}

/** Gives what is open in a mounted list. This follows other groups before they are drawn, so no list shows up closed. */
export function useOpenKeys(listFolds: (groups: readonly GroupNode[]) => readonly string[], list: ShownList) {
  const [seen, setSeen] = useState<OpenKeys>({ keys: new Set() });
  const { groups, found, members, bulkExpandCommand, initialExpandedKeys, seedAllGroups } = list;
  const isSearch = found !== undefined;
  const folds = useMemo(() => listFolds(groups), [isSearch, found ?? members]);
  const open = followList(seen, { folds, isSearch, bulkExpandCommand, initialExpandedKeys, seedAllGroups });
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
