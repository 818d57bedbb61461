import { isEqual } from '../web/common/isEqual';
import { isRecord } from '../web/common/isRecord';
import { isPartialRecord, type PartialKind, readRepeated, type Shape } from '../web/veskos/api/contract/records/shape';

const ID_NAME = /id$/i;

/**
 * Writes a record with as little as a service may send: null for an empty list, ids as texts, and nothing where the
 * default says the same.
 */
export function toSparsest(shape: Shape, value: unknown, part?: PartialKind, name = ''): unknown {
  switch (shape.kind) {
    case 'part':
      return toSparsest(shape.of, value, 'record');
    case 'choice': {
      const chosen = shape.choose(value);
      const sparse = toSparsest(chosen, value, part);
      // What tells the forms of a record apart is always said.
      return sparse !== null && shape.choose(sparse) === chosen ? sparse : value;
    }
    case 'number':
      return typeof value === 'number' && ID_NAME.test(name) ? String(value) : value;
    case 'list':
      if (!Array.isArray(value)) return value;
      return value.length === 0 ? null : value.map((item) => toSparsest(shape.item, item, undefined, name));
    case 'places':
      return Array.isArray(value) ? value.map((one, at) => toSparsest(shape.places[at] as Shape, one)) : value;
    case 'record': {
      if (!isRecord(value)) return value;
      const sparse = { ...value };
      const isPartial = isPartialRecord(shape, part);
      for (const [field, ofField] of shape.fields) {
        if (!(field in value)) continue;
        const isSaid = !isPartial && ofField.kind !== 'list' && isEqual(value[field], ofField.absent);
        if (isSaid) delete sparse[field];
        else sparse[field] = toSparsest(ofField, value[field], part && 'attribute', field);
      }
      for (const [field, repeated] of part ? [] : Object.entries(shape.repeats ?? {})) {
        if (isEqual(value[field], readRepeated(value, repeated))) delete sparse[field];
        else sparse[field] = value[field];
      }
      return sparse;
    }
    default:
      return value;
  }
}
