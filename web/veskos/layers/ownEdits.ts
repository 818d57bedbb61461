// An own edit is a change that this console has drawn ahead of the device. The device reports, or echoes, each value
// that it takes. While a layer is dragged, such an echo names a place that the layer has left already. Drawing it would
// pull the layer back, so this file knows which echoes to skip.
import { isEqual } from '../../common/isEqual';
import type { LayerRecord } from '../foundation/types/layer';

type Field = keyof LayerRecord;

interface Edits {
  /**
   * The drawn values that have not been echoed, oldest first. Some never will be, because not every drawn value is
   * sent.
   */
  values: unknown[];
  timer?: ReturnType<typeof setTimeout>;
}

/**
 * How long echoes are awaited after the last edit of a field. An echo that has not come by then is lost, or the device
 * has stored another value.
 */
const ECHO_WAIT_MS = 2000;

const pending = new Map<string, Edits>();

const keyOf = (field: Field, sn: string, layerId: number) => `${field} ${layerId} ${sn}`;

/**
 * Notes a value that is drawn before the device has it, so that its echo is recognised. The value has the form that the
 * field has in the layer's record.
 */
export function addInternalLayerUpdateKey<Name extends Field>(
  field: Name,
  sn: string,
  layerId: number,
  value: LayerRecord[Name],
): void {
  const key = keyOf(field, sn, layerId);
  const edits = pending.get(key) ?? { values: [] };
  pending.set(key, edits);
  edits.values.push(value);
  clearTimeout(edits.timer);
  edits.timer = setTimeout(() => pending.delete(key), ECHO_WAIT_MS);
}

export const awaitsOwnEcho = (field: Field, sn: string, layerId: number) => pending.has(keyOf(field, sn, layerId));

/**
 * Notes an echo of this console's own request, and says whether to skip it. That is true while a newer value of the
 * field is drawn.
 */
export function skipsOwnEcho(field: Field, sn: string, layerId: number, value: unknown): boolean {
  const key = keyOf(field, sn, layerId);
  const edits = pending.get(key);
  if (!edits) return false;
  const newest = edits.values.at(-1);
  edits.values.splice(0, edits.values.findIndex((drawn) => isEqual(drawn, value)) + 1);
  if (edits.values.length === 0) {
    clearTimeout(edits.timer);
    pending.delete(key);
  }
  return !isEqual(newest, value);
}

export function forgetOwnEdits(): void {
  for (const { timer } of pending.values()) clearTimeout(timer);
  pending.clear();
}
