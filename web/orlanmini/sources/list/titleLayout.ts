// Shortens the title of a group, with the names of the groups around it. The group's own name comes last and matters
// most, so the middle is left out first.

/** What is drawn of a title. */
export type TitleLayout =
  | { mode: 'full' }
  /** The first and the last characters of a single name. */
  | { mode: 'chars'; headLen: number; tailLen: number }
  /** The first names, and the last one. */
  | { mode: 'ellipsis'; prefixCount: number };

export const CRUMB_SEPARATOR = '>';
export const TITLE_ELLIPSIS = '...';
const ELLIPSIS_CLASS = 'console-group-title-text__ellipsis';
const DEFAULT_SEPARATOR_CLASS = 'console-group-title-text__crumb-sep';

export interface TitleClassNames {
  sepClassName?: string;
  /** The class of the group's own name. */
  crumbClassName?: string;
  /** The class of the names of the groups around it. */
  mutedCrumbClassName?: string;
}

export interface TitlePart {
  text: string;
  className: string | undefined;
}

/** The texts of a layout, in the order in which they stand. */
export function listTitleParts(titles: readonly string[], layout: TitleLayout, classes: TitleClassNames): TitlePart[] {
  const { sepClassName = DEFAULT_SEPARATOR_CLASS, crumbClassName, mutedCrumbClassName } = classes;
  const own = titles.at(-1) ?? '';
  const ellipsis = { text: TITLE_ELLIPSIS, className: ELLIPSIS_CLASS };
  const separator = { text: CRUMB_SEPARATOR, className: sepClassName };
  const bright = (text: string): TitlePart => ({ text, className: crumbClassName });
  const around = (count: number) =>
    titles.slice(0, count).flatMap((text) => [{ text, className: mutedCrumbClassName }, separator]);
  if (layout.mode === 'chars') {
    return [bright(own.slice(0, layout.headLen)), ellipsis, bright(own.slice(own.length - layout.tailLen))];
  }
  if (layout.mode === 'ellipsis') return [...around(layout.prefixCount), ellipsis, separator, bright(own)];
  return titles.length > 0 ? [...around(titles.length - 1), bright(own)] : [];
}

function* listCandidates(titles: readonly string[]): Generator<TitleLayout> {
  const [only = ''] = titles;
  if (titles.length === 1) {
    for (let shown = only.length; shown >= 2; shown -= 1) {
      const headLen = Math.ceil(shown / 2);
      yield { mode: 'chars', headLen, tailLen: shown - headLen };
    }
  } else {
    for (let prefixCount = titles.length - 1; prefixCount >= 0; prefixCount -= 1)
      yield { mode: 'ellipsis', prefixCount };
  }
}

/** The longest layout that fits. `measure` gives the width of one. */
export function chooseTitleLayout(
  titles: readonly string[],
  availableWidth: number,
  measure: (layout: TitleLayout) => number,
): TitleLayout {
  const full: TitleLayout = { mode: 'full' };
  if (titles.length === 0 || availableWidth <= 0 || measure(full) <= availableWidth) return full;
  if (titles.length === 1 && !titles[0]) return full;
  for (const layout of listCandidates(titles)) if (measure(layout) <= availableWidth) return layout;
  return titles.length === 1 ? { mode: 'chars', headLen: 1, tailLen: 1 } : { mode: 'ellipsis', prefixCount: 0 };
}
