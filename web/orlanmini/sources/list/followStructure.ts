import { collectNestedGroups, describeMembers } from '../model/groupSets';
import type { SourceListStore } from '../model/sourceListStore';

/**
 * Tells how often groups or their members have come, gone, moved or got other names. Signals change far more often, and
 * do not count. Gives the function that ends it.
 */
export function followStructure(store: SourceListStore, tell: (revision: number) => void): () => void {
  let known = '';
  let revision = 0;
  function look(): void {
    const { groups } = store.getState();
    const names = collectNestedGroups(groups).map(({ groupName }) => groupName);
    const structure = [describeMembers(groups), ...names].join('\n');
    if (structure === known) return;
    known = structure;
    tell(++revision);
  }
  look();
  return store.subscribe(look);
}
