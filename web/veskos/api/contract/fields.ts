import * as v from 'valibot';
import { isRecord } from '../../../common/isRecord';

// The parts of which the schemas of queries and bodies are made. Fields that a schema does not name are sent all the
// same.

/** The ratio that stands for the whole width or height in crops and masks. */
export const RATIO_SCALE = 100_000;

export const integer = v.pipe(v.number(), v.integer());
/** An id, or any other whole number that is not negative. */
export const id = v.pipe(v.number(), v.integer(), v.minValue(0));
export const between = (min: number, max: number) => v.pipe(v.number(), v.minValue(min), v.maxValue(max));
export const ratio = between(0, RATIO_SCALE);
export const port = between(0, 65_535);
export const onOff = v.picklist([0, 1]);
export const filledText = v.pipe(v.string(), v.nonEmpty());

/** An IPv4 address. It is empty where a port asks a DHCP server. */
export const address = v.union([v.literal(''), v.pipe(v.string(), v.ipv4())]);

export const rectangle = v.object({ x: integer, y: integer, width: id, height: id });
export const rgb = v.object({ R: v.number(), G: v.number(), B: v.number() });

export const listOf = <const Entries extends v.ObjectEntries>(entries: Entries) => v.array(v.object(entries));

/** A record that is passed on as it was read: typed for callers, and checked only for being a record. */
export const recordOf = <Fields extends object = Record<string, unknown>>() => v.custom<Fields>(isRecord, 'no record');
