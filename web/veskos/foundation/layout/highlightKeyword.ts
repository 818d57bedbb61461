export const HIGHLIGHT_COLOUR = '#52c1ff';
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

/** Splits a text at a keyword. Every second piece is an occurrence of it. */
export function splitAtKeyword(text: string, keyword: string | undefined): string[] {
  if (!keyword) return [text];
  try {
    return text.split(new RegExp(`(${keyword.replace(/[\\^$.*+?()[\]{}|]/g, '\\$&')})`, 'iu'));
  } catch {
    // A pasted keyword can be too long for a regular expression.
    return [text];
  }
}

const escapeMarkup = (text: string) => text.replace(/[&<>"']/g, (sign) => CHARACTER_REFERENCES[sign] ?? sign);
