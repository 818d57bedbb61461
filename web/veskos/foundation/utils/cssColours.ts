/** Turns "#1AF" or "#11AAFF" into "rgb(17,170,255)". Anything else gives an empty text. */
export function hexToRgb(color: string): string {
  const digits = /^#([\da-f]{3}|[\da-f]{6})$/i.exec(color)?.[1];
  if (!digits) return '';
  const pairs = digits.length === 3 ? [...digits].map((digit) => digit + digit) : (digits.match(/../g) ?? []);
  return `rgb(${pairs.map((pair) => Number.parseInt(pair, 16)).join(',')})`;
}

export const toCssColour = ({ R, G, B }: Record<'R' | 'G' | 'B', number>) => `rgb(${R}, ${G}, ${B})`;
