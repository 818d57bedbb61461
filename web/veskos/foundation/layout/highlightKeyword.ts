import { splitAtKeyword } from './splitAtKeyword';

/** The colour of what is found in the frame of the console. */
export const HIGHLIGHT_COLOUR = '#52c1ff';
/** The colour of what is found in the lists of sources. */
export const SECOND_HIGHLIGHT_COLOUR = '#2D9CDB';

const CHARACTER_REFERENCES: Readonly<Record<string, string>> = {
  '&': '&amp;',
  '<': '&lt;',
  '>': '&gt;',
  '"': '&quot;',
  "'": '&#39;',
};

/** Gives markup in which every occurrence of the keyword is coloured, in upper or lower case. */
export function highlightKeyword(
  text: string | null | undefined,
  keyword?: string,
  tag: keyof HTMLElementTagNameMap = 'span',
  colour = HIGHLIGHT_COLOUR,
): string {
  const mark = (match: string) => `<${tag} style="color:${escapeMarkup(colour)};">${match}</${tag}>`;
  // The text is searched before it is escaped, or "amp" would be found inside "&amp;".
  return splitAtKeyword(text ?? '', keyword)
    .map(escapeMarkup)
    .map((piece, index) => (index % 2 === 1 ? mark(piece) : piece))
    .join('');
}

const escapeMarkup = (text: string) => text.replace(/[&<>"']/g, (sign) => CHARACTER_REFERENCES[sign] ?? sign);

export const highlightSearchText: typeof highlightKeyword = (text, searchText, tag, colour = SECOND_HIGHLIGHT_COLOUR) =>
  highlightKeyword(text, searchText, tag, colour);
