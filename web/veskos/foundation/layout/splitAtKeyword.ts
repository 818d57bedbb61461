/** Splits a text at a keyword, in upper or lower case. Every second piece is an occurrence of it. */
export function splitAtKeyword(text: string, keyword: string | undefined): string[] {
  if (!keyword) return [text];
  try {
    return text.split(new RegExp(`(${keyword.replace(/[\\^$.*+?()[\]{}|]/g, '\\$&')})`, 'iu'));
  } catch {
    // A pasted keyword can be too long for a regular expression.
    return [text];
  }
}
