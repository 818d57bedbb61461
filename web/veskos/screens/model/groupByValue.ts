import type { Edit } from '../../../kit/form/setting';

type Alike<Thing, Value> = [Edit<Thing, Value>, ...Edit<Thing, Value>[]];

/** Gathers the edits that can go in one request, because they give their things the same value. */
export function groupByValue<Thing, Value>(edits: readonly Edit<Thing, Value>[]): Alike<Thing, Value>[] {
  const groups = new Map<string, Alike<Thing, Value>>();
  for (const edit of edits) {
    const name = JSON.stringify(edit.value);
    const group = groups.get(name);
    if (group) group.push(edit);
    else groups.set(name, [edit]);
  }
  return [...groups.values()];
}
