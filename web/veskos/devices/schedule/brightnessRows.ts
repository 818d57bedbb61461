import type { BrightnessTable } from '../../foundation/types/schedule';
import { LUX_VALUE_LIMITS, PLAN_ROW_LIMITS } from './planRules';

type Rows = BrightnessTable['rows'];

export interface BatchWish {
  segments: number;
  lux: { lower: number; upper: number };
  brightness: { lower: number; upper: number };
}

/** The step from the last row of a table to a new one. */
const USUAL_LUX_STEP = 100;

/** Makes evenly spaced rows, one more than segments. Without room for values that rise there are none. */
export function spreadRows({ segments, lux, brightness }: BatchWish): Rows | undefined {
  if (lux.upper - lux.lower < segments) return undefined;
  const at = ({ lower, upper }: BatchWish['lux'], index: number) => lower + ((upper - lower) * index) / segments;
  return Array.from({ length: segments + 1 }, (_, index) => ({
    lux: Math.round(at(lux, index)),
    brightness: Math.round(at(brightness, index) * 10) / 10,
  }));
}

/** Adds a row. Gives the same table when it can have no further one. */
export function addRow(rows: Rows): Rows {
  const last = rows.at(-1);
  if (!last) return [{ lux: LUX_VALUE_LIMITS.BATCH_ADD_LOWER_DEFAULT, brightness: 100 }];
  if (rows.length >= PLAN_ROW_LIMITS.TOTAL_MAX || last.lux >= LUX_VALUE_LIMITS.MAX) return rows;
  const step = last.lux - (rows.at(-2)?.lux ?? last.lux - USUAL_LUX_STEP);
  return [...rows, { ...last, lux: Math.min(last.lux + step, LUX_VALUE_LIMITS.MAX) }];
}

/** Gives a row another light. Another row for the same light makes room for it. */
export const changeLight = (rows: Rows, from: number, to: number): Rows =>
  // The change may have been made already.
  rows.some(({ lux }) => lux === from)
    ? rows.filter(({ lux }) => lux !== to).map((row) => (row.lux === from ? { ...row, lux: to } : row))
    : rows;

/** Puts rows in the order of their light, which has to rise from row to row. Of several for the same light one stays. */
export const orderRows = (rows: Rows): Rows =>
  rows
    .filter(({ lux }, at) => rows.findIndex((one) => one.lux === lux) === at)
    .toSorted((one, other) => one.lux - other.lux);
