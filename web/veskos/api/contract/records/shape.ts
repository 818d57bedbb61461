// A shape says at run time what a record of a device looks like, written as the record with its default values. Devices
// leave out what is zero, empty or off, and send some numbers as texts. `makeWhole` turns what they send into records
// that every reader can rely on.
import { isRecord } from '../../../../common/isRecord';

/** The result for a value that cannot be read. A record that needs this value is dropped from its list. */
export const UNUSABLE = Symbol('unusable');

const EMPTY: readonly never[] = Object.freeze([]);

type RecordContent = Extract<Content, { kind: 'record' }>;

type Content =
  | { kind: 'number' | 'text' | 'flag' | 'anything' }
  | { kind: 'list'; item: Shape }
  /** A list with a fixed number of places, each with a shape of its own. */
  | { kind: 'places'; places: readonly Shape[] }
  | {
      kind: 'record';
      fields: readonly (readonly [name: string, shape: Shape])[];
      isDivisible?: boolean;
      repeats?: Repeats;
    }
  | { kind: 'part'; of: Shape }
  | { kind: 'choice'; choose(value: unknown): Shape };

/**
 * The fields of a record that repeat others, each with the path of the field that it repeats. A field that is a record
 * itself has the path for each field in it.
 */
type Repeats = Readonly<Record<string, readonly string[] | Readonly<Record<string, readonly string[]>>>>;

interface Carrier<Value> {
  /** The value that takes the place of an absent one. */
  absent: unknown;
  /** Only carries the type. */
  readonly carries?: () => Value;
}

/** Made by `shapeOf`. */
export type Shape<Value = unknown> = Content & Carrier<Value>;

type Carried<Any extends Shape> = ReturnType<NonNullable<Any['carries']>>;

/** The type of a record, read from its shape. The fields are copied, so that messages call the type by its own name. */
export type Of<Any extends Shape> = { [Name in keyof Carried<Any>]: Carried<Any>[Name] };

/** The type of a value that is whole by these defaults. */
type ValueOf<Given> = [Given] extends [number | string | boolean]
  ? Given
  : [Given] extends [Carrier<infer Value>]
    ? Value
    : Given extends readonly [unknown, unknown, ...unknown[]]
      ? { -readonly [Place in keyof Given]: ValueOf<Given[Place]> }
      : Given extends readonly (infer Item)[]
        ? ValueOf<Item>[]
        : [MissingIn<Given>] extends [never]
          ? { -readonly [Name in keyof Given]: ValueOf<Given[Name]> }
          : Joined<
              { -readonly [Name in keyof Given as Exclude<Name, MissingIn<Given>>]: ValueOf<Given[Name]> },
              { -readonly [Name in keyof Given as Extract<Name, MissingIn<Given>>]?: ValueOf<Given[Name]> }
            >;

/** The fields that can be left out, because their value may be undefined. */
type MissingIn<Given> = {
  [Name in keyof Given]: [Given[Name]] extends [Carrier<infer Value>]
    ? undefined extends Value
      ? Name
      : never
    : never;
}[keyof Given];

/** Both records in one. Messages show its fields, where they would show `One & Other` in two parts. */
type Joined<One, Other> = One & Other extends infer Both ? { [Name in keyof Both]: Both[Name] } : never;

/**
 * Makes a shape from the default values of a record, and `Of` gives its type. A list contains what one of its items looks
 * like, and an enumeration is named at the number: `enable: 0 as OnOff`. Where a type is written out, because no shape
 * says it simply, the shape names it: `const CELL: Shape<GridCell> = shapeOf({ row: 0 })`.
 */
export const shapeOf = <Given>(defaults: Given) => toShape(defaults) as Shape<ValueOf<Given>>;

type OptionalField<Value> = {
  [Name in keyof Value]-?: object extends Pick<Value, Name> ? Name : never;
}[keyof Value];

/** The default values of a type that is written out. Replies name theirs, so that the table of requests can be read. */
export type Defaults<Value> =
  | Shape<Value>
  | ([Value] extends [number]
      ? number
      : [Value] extends [string]
        ? string
        : [Value] extends [boolean]
          ? boolean
          : Value extends readonly (infer Item)[]
            ? readonly [Defaults<Item>]
            : { readonly [Name in Exclude<keyof Value, OptionalField<Value>>]: Defaults<Value[Name]> } & {
                readonly [Name in OptionalField<Value>]?: Shape<Value[Name]>;
              });

const isShape = (value: unknown): value is Shape => isRecord(value) && 'kind' in value && 'absent' in value;

/** Makes a shape whose type the caller knows. */
export function toShape(defaults: unknown): Shape {
  if (isShape(defaults)) return defaults;
  if (typeof defaults === 'number') return { kind: 'number', absent: defaults };
  if (typeof defaults === 'string') return { kind: 'text', absent: defaults };
  if (typeof defaults === 'boolean') return { kind: 'flag', absent: defaults };
  if (Array.isArray(defaults)) {
    if (defaults.length === 1) return { kind: 'list', item: toShape(defaults[0]), absent: EMPTY };
    return withDefault({ kind: 'places', places: defaults.map(toShape) }, []);
  }
  const fields = Object.entries(defaults as object).map(([name, value]) => [name, toShape(value)] as const);
  return withDefault({ kind: 'record', fields }, {});
}

/** Gives a shape its default record. All readers share this one, so nobody may write into it. */
const withDefault = (content: Content, empty: object): Shape => ({
  ...content,
  absent: Object.freeze(makeWhole({ ...content, absent: UNUSABLE }, empty)),
});

/** A value whose absence means something. It stays absent, and is made whole where it is present. */
export const optional = <Given>(defaults: Given) =>
  ({ ...toShape(defaults), absent: undefined }) as Shape<ValueOf<Given> | undefined>;

/** A record whose absence stands for other values than zeros. A number that is missing within it is still zero. */
export const absentAs = <Given>(absent: NoInfer<ValueOf<Given>>, defaults: Given) =>
  ({ ...toShape(defaults), absent: Object.freeze(absent) }) as Shape<ValueOf<Given>>;

/** An attribute that devices also report in parts, such as the name alone. What such a part leaves out stays. */
export const divisible = <Given>(defaults: Given) =>
  ({ ...toShape(defaults), isDivisible: true }) as Shape<ValueOf<Given>>;

/** A record in which some fields repeat others. Some devices leave out the repetition, which does not make it zero. */
export const repeating = <Value>(shape: Shape<Value>, repeats: Repeats) => ({ ...shape, repeats }) as Shape<Value>;

/** Reads what a field of a record repeats. */
export function readRepeated(record: unknown, from: Repeats[string]): unknown {
  if (isPath(from)) return from.reduce<unknown>((value, name) => (isRecord(value) ? value[name] : undefined), record);
  return Object.fromEntries(Object.entries(from).map(([name, path]) => [name, readRepeated(record, path)]));
}

const isPath = (from: Repeats[string]): from is readonly string[] => Array.isArray(from);

/** Values without which a record is unusable, because the page tells it from others by them. */
export const ID: Shape<number> = { kind: 'number', absent: UNUSABLE };
export const KEY_TEXT: Shape<string> = { kind: 'text', absent: UNUSABLE };

/** A value whose loss does harm, because an empty one in its place would pass for the truth. Null is no list here. */
export const required = <Given>(defaults: Given): Shape<ValueOf<Given>> => {
  const shape = shapeOf(defaults);
  return choiceOf(() => shape);
};

/** A value that passes as it came. */
export const ANYTHING: Shape<never> = { kind: 'anything', absent: undefined };

/** The same with its type. A field that may be absent is `anything<string | undefined>()`. */
export const anything = <Value>(): Shape<Value> => ANYTHING;

/**
 * A record that carries only the attributes that have changed. No attribute is added to it, but each one is made whole,
 * because a missing number in it is zero. So are the items of a list, which replaces the old one.
 */
export const partOf = <Given>(defaults: Given): Shape<Partial<ValueOf<Given>>> => ({
  kind: 'part',
  of: toShape(defaults),
  absent: UNUSABLE,
});

/** Makes the shape of a record that comes in several forms. */
export const choiceOf = <Value>(choose: (value: unknown) => Shape<Value>): Shape<Value> => ({
  kind: 'choice',
  choose,
  absent: UNUSABLE,
});

export const oneOrManyOf = <Given>(defaults: Given): Shape<ValueOf<Given> | ValueOf<Given>[]> => {
  const one = toShape(defaults);
  const many: Shape = { kind: 'list', item: one, absent: UNUSABLE };
  return choiceOf((value) => (Array.isArray(value) ? many : one)) as Shape<ValueOf<Given> | ValueOf<Given>[]>;
};

type NoteDropped = (item: unknown) => void;

/** What a value is in a report of changes: the record of which only some attributes come, or one of these. */
export type PartialKind = 'record' | 'attribute';

/**
 * Gives a value that is whole by its shape, or `UNUSABLE`. Unknown fields stay. Whatever is right already keeps its
 * identity, so a large list costs no more than a walk through it. An unusable item of a list is dropped by itself.
 */
export function makeWhole(shape: Shape, value: unknown, noteDropped?: NoteDropped, part?: PartialKind): unknown {
  if (shape.kind === 'anything') return value;
  if (value === null && shape.kind === 'list') return EMPTY;
  if (value === undefined || value === null) return part ? undefined : shape.absent;
  switch (shape.kind) {
    case 'part':
      return makeWhole(shape.of, value, noteDropped, 'record');
    case 'choice':
      return makeWhole(shape.choose(value), value, noteDropped, part);
    case 'record': {
      // Some services put a list into a record where others do not, and both are read here.
      const record = Array.isArray(value) && shape.fields.some(([name]) => name === 'list') ? { list: value } : value;
      if (isRecord(record)) {
        const whole = makeRecordWhole(shape, record, noteDropped, part);
        // Nobody can tell an optional record that cannot be read from one that is absent.
        if (part || whole !== UNUSABLE) return whole;
      }
      break;
    }
    case 'list': {
      const data = typeof value === 'string' ? parseJson(value) : value;
      const list = isRecord(data) ? ('list' in data ? (data.list ?? []) : [data]) : data;
      if (Array.isArray(list)) return makeListWhole(shape.item, list, noteDropped, part !== undefined);
      break;
    }
    case 'places':
      if (Array.isArray(value)) {
        const next = shape.places.map((place, at) => makeWhole(place, value[at], noteDropped));
        return next.length === value.length && next.every((one, at) => one === value[at]) ? value : next;
      }
      break;
    default: {
      const plain = toPlain(shape.kind, value);
      if (plain !== undefined) return plain;
    }
  }
  // The value has another type than the shape says. In a part it stays, so that the report's handler can see that it
  // does not understand it.
  return part ? value : shape.absent;
}

/** Whether a record within a report of changes leaves out what has not changed. */
export const isPartialRecord = ({ isDivisible = false }: RecordContent, part: PartialKind | undefined) =>
  part === 'record' || (part === 'attribute' && isDivisible);

function makeRecordWhole(
  content: RecordContent,
  record: Record<string, unknown>,
  noteDropped: NoteDropped | undefined,
  part: PartialKind | undefined,
): unknown {
  const { fields, repeats = {} } = content;
  const isPartial = isPartialRecord(content, part);
  let whole = record;
  for (const [name, shape] of fields) {
    const old = record[name];
    if (old === undefined && isPartial) continue;
    const next = old === undefined ? shape.absent : makeWhole(shape, old, noteDropped, part && 'attribute');
    if (next === UNUSABLE) return UNUSABLE;
    if (next === old) continue;
    if (whole === record) whole = { ...record };
    whole[name] = next;
  }
  if (part || whole === record) return whole;
  for (const [name, path] of Object.entries(repeats)) {
    if (record[name] === undefined || record[name] === null) whole[name] = readRepeated(whole, path) ?? whole[name];
  }
  return whole;
}

/**
 * In a part of a record an unusable item stays as it came, because the handler would take a shorter list for the truth.
 */
function makeListWhole(shape: Shape, list: unknown[], noteDropped: NoteDropped | undefined, isOfPart: boolean) {
  let changed: unknown[] | undefined;
  for (const [at, item] of list.entries()) {
    const whole = item === null ? UNUSABLE : makeWhole(shape, item, noteDropped);
    const next = whole === UNUSABLE && isOfPart ? item : whole;
    if (next !== item) changed ??= list.slice(0, at);
    if (next === UNUSABLE) noteDropped?.(item);
    else changed?.push(next);
  }
  return changed ?? list;
}

/** Reads the JSON text of a list, with which some devices answer. */
function parseJson(text: string): unknown {
  try {
    return JSON.parse(text);
  } catch {
    return undefined;
  }
}

function toPlain(kind: 'number' | 'text' | 'flag', value: unknown): number | string | boolean | undefined {
  const type = typeof value;
  if (kind === 'text') return type === 'string' || type === 'number' ? String(value) : undefined;
  if (kind === 'flag') return type === 'boolean' || type === 'number' ? Boolean(value) : undefined;
  if (type === 'number') return value as number;
  if (type !== 'boolean' && (type !== 'string' || (value as string).trim() === '')) return undefined;
  const number = Number(value);
  return Number.isFinite(number) ? number : undefined;
}
