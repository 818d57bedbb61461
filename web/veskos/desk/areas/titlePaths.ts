// Trees of choices, in which a choice is known by the way to it.
import type { FormatMessage, MessageId } from '../../foundation/messages/lookup';

export interface TitledNode {
  value: string | number;
  title: string;
  children?: readonly TitledNode[] | null;
}

/** Gives a choice with all that it lies in, from the top. Gives an empty list for one that is not there. */
export function findNodePath(roots: readonly TitledNode[], value: TitledNode['value']): TitledNode[] {
  for (const root of roots) {
    if (root.value === value) return [root];
    const below = findNodePath(root.children ?? [], value);
    if (below.length > 0) return [root, ...below];
  }
  return [];
}

/** Gives for each tree of choices the titles that lead to a value, or null where it is not. */
export const titlePathsOf = (roots: readonly TitledNode[], value: TitledNode['value']): (string | null)[] =>
  roots.map(
    (root) =>
      findNodePath([root], value)
        .map(({ title }) => title)
        .join('>') || null,
  );

/** Gives a tree, whose titles are message ids, in the language of the page. */
export const translateTreeTitles = (roots: readonly TitledNode[], formatMessage: FormatMessage): TitledNode[] =>
  roots.map(({ children, ...node }) => ({
    ...node,
    title: formatMessage({ id: node.title as MessageId }),
    children: children ? translateTreeTitles(children, formatMessage) : null,
  }));
