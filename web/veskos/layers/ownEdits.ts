// While a layer is dragged, the device echoes places that the hand has left already. Drawn, they would pull it back.
import { isEqual } from '../../common/isEqual';
import type { LayerRecord } from '../foundation/types/layer';

type Field = keyof LayerRecord;

interface Edits {
  /** What was drawn and has not been echoed, oldest first. Not every one of them is sent. */
  values: unknown[];
  timer?: ReturnType<typeof setTimeout>;
}

/** After the last edit of a field. An echo that has not come by then is lost, or the device has made another value. */
const ECHO_WAIT_MS = 2000;

const pending = new Map<string, Edits>();

const keyOf = (field: Field, sn: string, layerId: number) => `${field} ${layerId} ${sn}`;

/** For whoever draws an edit before the device has it. The value has the form that the field has in the layer. */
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

/** Takes note of an echo of this console's own request. True while a newer edit of the field is drawn. */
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
