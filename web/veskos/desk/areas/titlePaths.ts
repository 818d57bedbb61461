// Trees of choices that are known by the way to them.
import type { FormatMessage, MessageId } from '../../foundation/messages/lookup';

export interface TitledNode {
  value: string | number;
  title: string;
  children?: readonly TitledNode[] | null;
}

/** Gives a choice with all that it lies in, from the top. Empty for one that is not there. */
export function findNodePath(roots: readonly TitledNode[], value: TitledNode['value']): TitledNode[] {
  for (const root of roots) {
    if (root.value === value) return [root];
    const below = findNodePath(root.children ?? [], value);
    if (below.length > 0) return [root, ...below];
  }
  return [];
}

/** For each tree of choices the titles that lead to a value, or null where it is not. */
export const titlePathsOf = (roots: readonly TitledNode[], value: TitledNode['value']): (string | null)[] =>
  roots.map(
    (root) =>
      findNodePath([root], value)
        .map(({ title }) => title)
        .join('>') || null,
  );

/** The same tree in the language of the page. Its titles are message ids. */
export const translateTreeTitles = (roots: readonly TitledNode[], formatMessage: FormatMessage): TitledNode[] =>
  roots.map(({ children, ...node }) => ({
    ...node,
    title: formatMessage({ id: node.title as MessageId }),
    children: children ? translateTreeTitles(children, formatMessage) : null,
  }));
