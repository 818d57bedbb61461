// Works out what the rows of a section show for the things that are selected. It changes nothing.
import { isEqual } from '../../common/isEqual';
import { readPath } from './paths';
import type { FeatureElement, Field, FieldState, Option, Range, Section } from './section';

/**
 * The part of a field that the switch in the header needs. It can be passed on as a whole field,
 * as the members left out are optional.
 */
type SwitchField<Thing, Value> = Pick<Field<Thing, Value>, 'kind' | 'path' | 'labelId' | 'isMixed' | 'findObstacle'>;

/** Gives the fields that are offered, in the order of the table. */
export function readFields<Thing, Value>(
  section: Section<Thing, Value>,
  things: readonly Thing[],
): (FieldState & { field: Field<Thing, Value> })[] {
  // Compared with false on purpose: a section without a switch, or whose switch is not offered,
  // gives undefined and counts as on.
  const isOff = readSwitch(section, things)?.value === false;
  return section.fields.flatMap((field) => {
    const state = readField(section, field, things);
    // An empty list vanishes in flatMap, so the rows that remain keep their order without gaps.
    if (!state) return [];
    return {
      ...state,
      field,
      obstacle: state.obstacle ?? (isOff ? 'form.switchedOff' : undefined),
      isBindable: state.isBindable && !isOff,
    };
  });
}

/** Gives the switch in the header. Its value is true when any of the things is on. */
export function readSwitch<Thing, Value>(
  section: Section<Thing, Value>,
  things: readonly Thing[],
): FieldState | undefined {
  const { switchPath: path, titleId: labelId, isSwitchMixed: isMixed, findSwitchObstacle: findObstacle } = section;
  if (path === undefined) return undefined;
  // No feature is named, so support depends on the flag at the top of the description alone.
  const field: SwitchField<Thing, Value> = { kind: 'switch', path, labelId, isMixed, findObstacle };
  return readField(section, field, things);
}

/** What one thing has and allows. */
interface Entry<Thing, Value> {
  thing: Thing;
  value: Value;
  /** The field's element in the description. Missing when the field reads none, or when there is none. */
  element: FeatureElement | undefined;
  /** Whether the thing supports the field. Missing when nothing says so. */
  isSupported: boolean | undefined;
}

/**
 * Reads each thing into an entry, decides from the entries whether the field is offered, then
 * joins them into one state. Undefined means that the row is left out, while an obstacle keeps it
 * in place with a reason.
 */
function readField<Thing, Value>(
  section: Section<Thing, Value>,
  field: Field<Thing, Value>,
  things: readonly Thing[],
): FieldState | undefined {
  const { setting } = section;
  // Used only to look for obstacles of the setting. Values, ranges and options come from the
  // selected things.
  const meant = setting.listMeant?.(things) ?? things;
  const entries = things.map((thing) => readEntry(section, field, thing));
  // Things whose support is unknown have no vote. If none is known, the field is still offered,
  // with 'form.notDescribed' as its obstacle unless the field names one of its own.
  const known = entries.filter(({ isSupported }) => isSupported !== undefined);
  const supporting = known.filter(({ isSupported }) => isSupported);
  const isOffered =
    setting.offeredBy === 'some' ? known.length === 0 || supporting.length > 0 : supporting.length === known.length;
  // An empty selection would pass either test above, since zero equals zero, so it is ruled out
  // separately.
  if (things.length === 0 || !isOffered) return undefined;

  const isDescribed = setting.offeredBy === 'some' ? known.length > 0 : known.length === entries.length;
  // Things that lack support must not narrow the range: one with Support 0 and Max 5 leaves the
  // other's maximum at 100.
  const range = readRange(field, supporting);
  const options = readOptions(field, supporting);
  const shown = entries.map(
    ({ thing, value }) => field.standIn?.(value, thing) ?? toShown(field, readPath(value, field.path), thing),
  );
  // A knob may move only some of the things, and then only their values are joined. The positions
  // match because shown has one value for each entry. If it moves none, all values count.
  const movable = shown.filter((_, at) => {
    const entry = entries[at];
    return entry && (field.knob?.moves?.(entry.value, entry.thing) ?? true);
  });
  const told = movable.length > 0 ? movable : shown;
  const [first] = supporting;
  // The first reason found wins: the field's own, then a missing description, then an empty common
  // range or list. Ranges of 10 to 100 and 101 to 200 give a minimum of 101 above a maximum of
  // 100.
  const fieldObstacle =
    entries.map(({ value, thing }) => field.findObstacle?.(value, thing)).find(Boolean) ??
    (isDescribed ? undefined : 'form.notDescribed') ??
    (range.min > range.max || options?.length === 0 ? 'form.nothingInCommon' : undefined);
  const stored = first && readDefault(field, first.element);
  // An obstacle of the setting is shown before one of the field, but isBindable looks at the
  // field's obstacle alone.
  return {
    kind: field.kind,
    labelId: field.labelId,
    id: things.map(setting.nameOf),
    unique: field.knob?.unique ?? field.path,
    ...range,
    value: joinValues(field, told),
    mixed:
      told.some((value) => !isEqual(value, told[0])) ||
      entries.some(({ value, thing }) => field.isMixed?.(value, thing)),
    ...(things.length > 1 && {
      children: things.map((thing, at) => ({ id: setting.nameOf(thing), value: shown[at] })),
    }),
    ...(field.knob?.isRelative && { childrenValChangedType: 'relative' }),
    ...(field.knob?.related && first && { relatedBiz: field.knob.related(first.thing) }),
    options,
    default: first && stored !== undefined ? toShown(field, stored, first.thing) : undefined,
    obstacle: meant.map(setting.findObstacle).find(Boolean) ?? fieldObstacle,
    suffix: field.unit?.suffix,
    isExact: field.isExact,
    isOfBackground: field.isOfBackground,
    isBindable: field.knob !== undefined && !fieldObstacle,
  };
}

function readEntry<Thing, Value>(
  { setting, feature }: Section<Thing, Value>,
  field: Field<Thing, Value>,
  thing: Thing,
): Entry<Thing, Value> {
  const value = setting.read(thing);
  const isFitting = field.isOffered?.(value, thing) ?? true;
  if (!feature) return { thing, value, element: undefined, isSupported: isFitting };
  const top = feature(thing);
  // Without a description support stays unknown, unless the field itself already rules the thing
  // out.
  if (!top) return { thing, value, element: undefined, isSupported: isFitting ? undefined : false };
  const element = field.feature === undefined ? undefined : top.child(field.feature);
  const isMissing = field.feature !== undefined && !element;
  return { thing, value, element, isSupported: isFitting && !isMissing && readSupport(top, field.feature) };
}

/** Whether an element is supported. Without a flag, the one above it counts, and without any it is supported. */
function readSupport(top: FeatureElement, path = ''): boolean {
  const names = path.split('.').filter(Boolean);
  // Lists the path from the innermost element outwards: 'A.B' gives 'A.B' and then 'A'. The first
  // flag found decides, so a child with Support 1 is supported under a parent with 0.
  const places = names.map((_, count) => names.slice(0, names.length - count).join('.'));
  const flags = [...places.map((place) => top.child(place)?.number('Support')), top.number('Support')];
  return (flags.find((flag) => flag !== undefined) ?? 1) !== 0;
}

const isNumeric = ({ kind }: Pick<Field<never, never>, 'kind'>) => kind === 'slider' || kind === 'number';

const CHOICES: readonly FieldState['kind'][] = ['select', 'buttons'];

/** Where a slider begins and ends when nothing says so. Some devices leave out the usual limits. */
const USUAL_LIMITS = { min: 0, max: 100 };

/** The range that every thing allows. */
function readRange<Thing, Value>(field: Field<Thing, Value>, entries: readonly Entry<Thing, Value>[]): Range {
  const ranges = isNumeric(field) ? entries.map((entry) => readOwnRange(field, entry)) : [];
  // The highest minimum and the lowest maximum form the overlap. With no ranges, Math.max gives
  // -Infinity and Math.min gives Infinity, which the checks below replace with the usual ends.
  const [lowest, highest] = [Math.max(...ranges.map(({ min }) => min)), Math.min(...ranges.map(({ max }) => max))];
  const ends = field.kind === 'slider' ? USUAL_LIMITS : { min: Number.MIN_SAFE_INTEGER, max: Number.MAX_SAFE_INTEGER };
  return {
    min: Number.isFinite(lowest) ? lowest : ends.min,
    max: Number.isFinite(highest) ? highest : ends.max,
    step: ranges.length > 0 ? Math.max(...ranges.map(({ step }) => step)) : 1,
  };
}

function readOwnRange<Thing, Value>(field: Field<Thing, Value>, { thing, value, element }: Entry<Thing, Value>): Range {
  const own = field.range?.(value, thing) ?? {};
  // A missing limit becomes infinite, so it never beats a real one, neither here nor when things
  // are compared.
  const min = Math.max(element?.number('Min') ?? -Infinity, own.min ?? -Infinity);
  const max = Math.min(element?.number('Max') ?? Infinity, own.max ?? Infinity);
  const step = own.step ?? element?.number('Step') ?? 1;
  if (!field.unit) return { min, max, step };
  // Infinite limits skip the conversion, because they mean that no limit was given.
  const toOwnUnit = (stored: number) =>
    Number.isFinite(stored) ? (field.unit?.toShown?.(stored, thing) ?? stored) : stored;
  return { min: toOwnUnit(min), max: toOwnUnit(max), step: field.unit.step ?? step };
}

function readOptions<Thing, Value>(
  field: Field<Thing, Value>,
  entries: readonly Entry<Thing, Value>[],
): readonly Option[] | undefined {
  const [first, ...others] = entries.map((entry) => {
    const allowed = entry.element?.numbers('Enum') ?? [];
    const options = field.options?.(entry.thing);
    // An empty or missing list in the description restricts nothing, so the field's own options
    // stay as they are.
    if (allowed.length === 0) return options;
    if (options) return options.filter(({ value }) => allowed.includes(Number(value)));
    return CHOICES.includes(field.kind) ? allowed.map((value) => ({ value, labelId: String(value) })) : undefined;
  });
  // Keeps the order and labels of the first thing. Lists of 1, 2 and 2, 3 leave only 2.
  return first?.filter(({ value }) => others.every((list) => list?.some((option) => option.value === value)));
}

/**
 * Switches become true or false whatever is stored, so 0 reads as off. Values that are not numbers
 * pass through without a unit.
 */
function toShown<Thing, Value>(field: Field<Thing, Value>, stored: unknown, thing: Thing): unknown {
  if (field.kind === 'switch') return Boolean(stored);
  return typeof stored === 'number' && field.unit?.toShown ? field.unit.toShown(stored, thing) : stored;
}

/** The one value for all things. Differing numbers are shown by the smallest, and a switch is on when any is. */
function joinValues(
  { kind, showsFirst }: Pick<Field<never, never>, 'kind' | 'showsFirst'>,
  values: readonly unknown[],
): unknown {
  if (showsFirst) return values[0];
  if (kind === 'switch') return values.some(Boolean);
  // Other values are left out, as a single undefined would turn the smallest number into NaN.
  const numbers = values.filter((value) => typeof value === 'number');
  return isNumeric({ kind }) && numbers.length > 0 ? Math.min(...numbers) : values[0];
}

/** The default in the description, as a stored number. */
export function readDefault({ kind }: Pick<Field<never, never>, 'kind'>, element: FeatureElement | undefined): unknown {
  if (kind !== 'colour') return element?.number('Value');
  const [R, G, B] = ['R', 'G', 'B'].map((channel) => element?.number(`${channel}.Value`));
  // A colour counts only with all three channels. A channel of 0 is valid, so the check is for
  // undefined.
  return [R, G, B].includes(undefined) ? undefined : { R, G, B };
}
