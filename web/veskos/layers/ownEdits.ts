// The layers' side of the echoes that are skipped while a layer or one of its settings moves.
import { awaitsEcho, forgetOwnValues, isOldEcho, noteOwnValue } from '../device/reports/ownEchoes';
import type { LayerRecord } from '../foundation/types/layer';

type Field = keyof LayerRecord;

const nameOf = (field: Field, sn: string, layerId: number) => `layer ${layerId} ${sn} ${field}`;

/**
 * Notes a value that is drawn before the device has it, so that its echo is recognised. The value has the form that the
 * field has in the layer's record.
 */
export const addInternalLayerUpdateKey = <Name extends Field>(
  field: Name,
  sn: string,
  layerId: number,
  value: LayerRecord[Name],
  isTakenBack = false,
): void => noteOwnValue(nameOf(field, sn, layerId), value, isTakenBack);

export const awaitsOwnEcho = (field: Field, sn: string, layerId: number) => awaitsEcho(nameOf(field, sn, layerId));

/**
 * Notes an echo of this console's own request, and says whether to skip it. That is true while a newer value of the
 * field is drawn.
 */
export const skipsOwnEcho = (
  field: Field,
  sn: string,
  layerId: number,
  value: unknown,
  isTold?: (drawn: unknown) => boolean,
) => isOldEcho(nameOf(field, sn, layerId), value, isTold);

export const forgetOwnEdits = forgetOwnValues;
