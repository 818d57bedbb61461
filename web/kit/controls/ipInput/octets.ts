export enum IpType {
  ip = 'ip',
  gateway = 'gateway',
  subnet = 'subnet',
}

export const OCTET_INDEXES = [0, 1, 2, 3] as const;
export const OCTET_DIGITS = 3;

const OCTET_MAX = 255;

/** A whole address. One that is still being typed does not match. */
export const IP_ADDRESS = /^\d+(\.\d+){3}$/;

export function splitAddress(address: string | null | undefined): string[] {
  const parts = (address ?? '').split('.');
  return OCTET_INDEXES.map((index) => parts[index] ?? '');
}

/** Joins the octets. A partly filled address keeps its empty ones between the dots. */
export function joinOctets(octets: readonly string[]): string {
  return octets.some((octet) => octet !== '') ? octets.join('.') : '';
}

/** The octets after `text` was typed into one of them, or nothing when it is refused. */
export function typeOctet(
  octets: readonly string[],
  index: number,
  text: string,
  firstMin: number,
  firstMax = OCTET_MAX,
) {
  // An input method types digits of full width.
  const digits = text.normalize('NFKC');
  if (!/^\d*$/.test(digits)) return undefined;
  return octets.with(index, limitOctet(digits.slice(0, OCTET_DIGITS), index, firstMin, firstMax));
}

/** The octets in their final form: within the limits and without leading zeros. */
export function settleOctets(
  octets: readonly string[],
  type: `${IpType}`,
  firstMin: number,
  firstMax = OCTET_MAX,
): string[] {
  return octets.map((octet, index) => {
    if (!/^\d+$/.test(octet)) return '';
    const min = index === 0 && type !== IpType.subnet ? firstMin : 0;
    const max = index === 0 ? firstMax : OCTET_MAX;
    return String(Math.max(min, Math.min(max, Number(octet))));
  });
}

function limitOctet(digits: string, index: number, firstMin: number, firstMax: number): string {
  if (digits === '') return '';
  const max = index === 0 ? firstMax : OCTET_MAX;
  if (Number(digits) > max) return String(max);
  if (index === 0) return Number(digits) < firstMin ? String(firstMin) : digits;
  return digits.startsWith('0') ? '0' : digits;
}
