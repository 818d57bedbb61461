import type { KitSize } from '../theme/sizes';
import { isThemeId, type ThemeId } from '../theme/tokens';

/** What the address of the kit page may say: `?section=buttons&theme=9&locale=ko-KR&size=small&touch=true`. */
export interface Choices {
  /** The name of a file in `sections/`. Without one, all sections are shown. */
  section?: string;
  theme?: ThemeId;
  locale?: string;
  size?: KitSize;
  touch?: boolean;
}

export const SIZES: KitSize[] = ['small', 'middle', 'large'];

export function readChoices(search: string): Choices {
  const query = new URLSearchParams(search);
  return {
    section: query.get('section') ?? undefined,
    theme: [Number(query.get('theme') ?? undefined)].find(isThemeId),
    locale: query.get('locale') ?? undefined,
    size: SIZES.find((size) => size === query.get('size')),
    touch: ['true', '1'].includes(query.get('touch') ?? '') || undefined,
  };
}

export function writeChoices(choices: Choices): string {
  const given = Object.entries(choices).filter(([, value]) => value !== undefined);
  return `?${new URLSearchParams(given.map(([name, value]) => [name, String(value)]))}`;
}
