type Blank = null | undefined | 0 | false | '';

/** Makes one list out of the same list of several devices. */
export const flattenData = <Entry>(sections: readonly { data?: readonly (Entry | Blank)[] | null }[]) =>
  sections.flatMap(({ data }) => data ?? []).filter((entry): entry is Entry => Boolean(entry));
