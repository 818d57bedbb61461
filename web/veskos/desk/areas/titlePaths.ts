interface TitledNode {
  value: string | number;
  title: string;
  children?: readonly TitledNode[];
}

/** For each tree of choices the titles that lead to a value, or null where it is not. */
export const titlePathsOf = (roots: readonly TitledNode[], value: string | number): (string | null)[] =>
  roots.map((root) => findTitles(root, value)?.join('>') ?? null);

function findTitles({ value, title, children = [] }: TitledNode, wanted: string | number): string[] | undefined {
  if (value === wanted) return [title];
  for (const child of children) {
    const below = findTitles(child, wanted);
    if (below) return [title, ...below];
  }
  return undefined;
}
