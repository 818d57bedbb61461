export interface Redaction {
  isSecret(key: string): boolean;
  replacement: string;
}

/** A name with its separator, as in JSON (also inside a JSON text), a query (also percent-encoded) or a header line. */
const NAME = /(?<![\w-])([\w-]{1,64})(\\*["']|]|%22|%5D)?(?: *[:：] *| += +|=|%3[AD])/gi;
/** The password in the address of a camera or stream: "rtsp://user:password@host". */
const ADDRESS_PASSWORD = /(:\/\/[^\s/:"]*:)[^\s/"]+@/g;
/** The quote before a value. The bound keeps a long run of backslashes from being read again at each of them. */
const OPENING_QUOTE = /\\{0,31}["']/y;
const JSON_LITERAL = /[^\s,}\]]*/y;
const BARE_VALUE = /(?:(?:Bearer|Basic) +)?(?:(?!\\{0,31}")[^\s&])*/iy;

/** Hides the values of secret names in a text that was made from a record, an address or headers. */
export function redactText(given: string, { isSecret, replacement }: Redaction): string {
  const text = given.includes('@') ? given.replace(ADDRESS_PASSWORD, (_, head) => `${head}${replacement}@`) : given;
  let result = '';
  let copied = 0;
  NAME.lastIndex = 0;
  for (let match = NAME.exec(text); match; match = NAME.exec(text)) {
    const [, name = '', nameEnd = ''] = match;
    if (!isSecret(name)) continue;

    const start = NAME.lastIndex;
    const nameQuote = nameEnd.endsWith('"') ? nameEnd : '';
    const valueQuote = matchAt(OPENING_QUOTE, text, start);
    const end = valueQuote ? endOfQuoted(text, start, valueQuote) : endOfUnquoted(text, start, nameQuote !== '');
    if (end === start) continue;

    const quote = valueQuote || nameQuote;
    result += text.slice(copied, start) + quote + replacement + quote;
    copied = end;
    NAME.lastIndex = end;
  }
  return result + text.slice(copied);
}

function matchAt(pattern: RegExp, text: string, at: number): string {
  pattern.lastIndex = at;
  return pattern.exec(text)?.[0] ?? '';
}

/** Finds the closing quote. A value that was cut off before it takes the rest of the text with it. */
function endOfQuoted(text: string, start: number, quote: string): number {
  const escapes = quote.length - 1;
  let backslashes = 0;
  for (let at = start + quote.length; at < text.length; at++) {
    // Each level of nesting doubles the backslashes, so their count tells the closing quote from an inner one.
    if (text[at] === quote.at(-1) && backslashes % (2 * quote.length) === escapes) return at + 1;
    backslashes = text[at] === '\\' ? backslashes + 1 : 0;
  }
  return text.length;
}

function endOfUnquoted(text: string, start: number, isJson: boolean): number {
  if (text[start] === '{' || text[start] === '[') return endOfBrackets(text, start);
  return start + matchAt(isJson ? JSON_LITERAL : BARE_VALUE, text, start).length;
}

function endOfBrackets(text: string, start: number): number {
  let depth = 0;
  let at = start;
  while (at < text.length) {
    const character = text[at];
    if (character === '{' || character === '[') depth++;
    if ((character === '}' || character === ']') && --depth === 0) return at + 1;
    const quote = matchAt(OPENING_QUOTE, text, at);
    at = quote ? endOfQuoted(text, at, quote) : at + 1;
  }
  return text.length;
}
