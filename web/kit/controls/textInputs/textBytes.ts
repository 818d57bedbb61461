import { sliceByMeasure } from '../textWidth';

export type LengthCalcMode = 'byte' | 'number';

const UNITS_BEYOND_ASCII = /[\u0080-\uffff]/g;

/** The length of a text in bytes. In the mode "byte" every unit beyond ASCII counts 2. */
export function measureTextBytes(text: unknown, mode: LengthCalcMode = 'byte'): number {
  if (typeof text !== 'string') return 0;
  return mode === 'number' ? text.length : text.length + (text.match(UNITS_BEYOND_ASCII)?.length ?? 0);
}

export function sliceTextBytes(text: string, start: number, limit: number, mode: LengthCalcMode = 'byte'): string {
  return sliceByMeasure(text, start, limit, (part) => measureTextBytes(part, mode));
}
