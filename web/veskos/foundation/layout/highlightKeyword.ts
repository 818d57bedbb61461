export const HIGHLIGHT_COLOUR = '#52c1ff';
export const SECOND_HIGHLIGHT_COLOUR = '#2D9CDB';

const CHARACTER_REFERENCES: Readonly<Record<string, string>> = {
  '&': '&amp;',
  '<': '&lt;',
  '>': '&gt;',
  '"': '&quot;',
  "'": '&#39;',
};

/** Markup in which every occurrence of the keyword is coloured, whatever its case. The text shows as it was typed. */
export function highlightKeyword(
  text: string | null | undefined,
  keyword?: string,
  tag: keyof HTMLElementTagNameMap = 'span',
  colour = HIGHLIGHT_COLOUR,
): string {
  const mark = (match: string) => `<${tag} style="color:${escapeMarkup(colour)};">${match}</${tag}>`;
  // Searching comes before escaping, or "amp" would be found inside "&amp;".
  return splitAtKeyword(text ?? '', keyword)
    .map(escapeMarkup)
    .map((piece, index) => (index % 2 === 1 ? mark(piece) : piece))
    .join('');
}

/** Every second piece is a match. */
export function splitAtKeyword(text: string, keyword: string | undefined): string[] {
  if (!keyword) return [text];
  try {
    return text.split(new RegExp(`(${keyword.replace(/[\\^$.*+?()[\]{}|]/g, '\\$&')})`, 'iu'));
  } catch {
    // A pasted keyword can be too long for a pattern.
    return [text];
  }
}

const escapeMarkup = (text: string) => text.replace(/[&<>"']/g, (sign) => CHARACTER_REFERENCES[sign] ?? sign);
