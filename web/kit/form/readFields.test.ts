/*
 * Checks what a section shows for the selected things and what a change or a reset makes of a
 * stored look. Plain nested objects play the description of a thing: toFeature gives them the
 * interface that the reading code expects, and toSection builds a section with a single field
 * around them. The table of rows goes through readFields and compares only the parts of the state
 * that a row lists. The later tests call the functions from changeField and resetField directly on
 * LOOK.
 */
import { expect, test } from 'vitest';
import { changeField, resetField } from './changeField';
import { readFields } from './readFields';
import type { FeatureElement, Field, FieldState, Section } from './section';

interface Look {
  on: number;
  width: number;
  style: number;
  colour: { R: number; G: number; B: number; opacity: number };
}

/** An element of a description, with numbers for its attributes. */
interface Element {
  [name: string]: Element | number | number[];
}

interface Thing {
  name: string;
  look: Look;
  described?: Element;
  isLocked?: boolean;
}

/**
 * The section is on and the width is 10 unless a row overrides it. The opacity is there to show
 * that a new colour without one leaves it alone.
 */
const LOOK: Look = { on: 1, width: 10, style: 1, colour: { R: 1, G: 2, B: 3, opacity: 40 } };
/**
 * The name is built from the arguments, so things made from different numbers can be told apart by
 * it. Without a first argument the thing has no description at all, which differs from an empty
 * one.
 */
const thing = (described?: Element, look: Partial<Look> = {}): Thing => ({
  name: JSON.stringify([described, look]),
  look: { ...LOOK, ...look },
  described,
});

/**
 * Answers paths from nested objects, walking one name at a time. For WIDE, the number at
 * 'Width.Max' is 100, and a child 'Style' is undefined. An empty path gives the element itself,
 * because the filter drops the empty name.
 */
function toFeature(element: Element): FeatureElement {
  const at = (path: string) =>
    path
      .split('.')
      .filter(Boolean)
      .reduce<unknown>((part, name) => (part as Element | undefined)?.[name], element);
  return {
    child: (path) => (at(path) === undefined ? undefined : toFeature(at(path) as Element)),
    number: (path) => (typeof at(path) === 'number' ? (at(path) as number) : undefined),
    // Flattening lets a single number and a list be read alike, and a missing entry gives an empty
    // list.
    numbers: (path) => [at(path) ?? []].flat() as number[],
  };
}

/**
 * Puts one field into a section, by default a slider for the width, with the given members laid
 * over it. Leaving out offeredBy has the same effect as 'every'.
 */
function toSection(field: Partial<Field<Thing, Look>>, offeredBy?: 'every' | 'some'): Section<Thing, Look> {
  // Reading must not change anything, so a call of begin or set fails the test.
  const never = () => expect.unreachable('nothing is changed');
  return {
    titleId: 'look',
    setting: {
      read: ({ look }) => look,
      nameOf: ({ name }) => name,
      offeredBy,
      begin: never,
      set: never,
      findObstacle: ({ isLocked }) => (isLocked ? 'locked' : undefined),
    },
    // A thing without a description gives undefined here, which the reading code treats as unknown
    // support, not as a refusal.
    feature: ({ described }) => described && toFeature(described),
    switchPath: 'on',
    fields: [{ kind: 'slider', path: 'width', labelId: 'width', feature: 'Width', ...field }],
  };
}

/**
 * The default of 20 differs from the stored width of 10, so a row can tell which of the two was
 * read. Together with NARROW, the common range is 20 to 100.
 */
const WIDE = { Width: { Min: 10, Max: 100, Step: 2, Value: 20 } };
const NARROW = { Width: { Min: 20, Max: 200 } };
const styles = { kind: 'buttons', path: 'style', feature: 'Style' } as const;
const options = () => [1, 2, 3].map((value) => ({ value, labelId: `style ${value}` }));

type Row = [
  what: string,
  field: Partial<Field<Thing, Look>>,
  things: Thing[],
  expected: Partial<FieldState> | 'not offered',
  offeredBy?: 'every' | 'some',
];

/**
 * Limits can be traced from LOOK and WIDE. The section's own range gives 10 * 3 = 30, which is
 * below the described 100 and therefore wins. In the row with millimetres, 10 to 100 is divided by
 * 10 and becomes 1 to 10, while the step of 0.1 comes from the unit as it is.
 */
const ROWS: Row[] = [
  [
    'one thing has its own range',
    {},
    [thing(WIDE)],
    { min: 10, max: 100, step: 2, value: 10, default: 20, mixed: false },
  ],
  ['a slider without limits has the usual ones', {}, [thing({ Width: { Value: 20 } })], { min: 0, max: 100 }],
  [
    'a missing limit is no limit for others',
    {},
    [thing({ Width: { Max: 300 } }), thing(NARROW)],
    { min: 20, max: 200 },
  ],
  ['ranges are intersected', {}, [thing(WIDE), thing(NARROW)], { min: 20, max: 100 }],
  [
    'a range of the section narrows further',
    { range: ({ width }) => ({ max: width * 3 }) },
    [thing(WIDE)],
    { max: 30 },
  ],
  [
    'nothing in common',
    {},
    [thing(WIDE), thing({ Width: { Min: 101, Max: 200 } })],
    { obstacle: 'form.nothingInCommon' },
  ],
  ['a missing description', {}, [thing(WIDE), thing()], { obstacle: 'form.notDescribed', min: 10 }],
  ['a missing description among screens', {}, [thing(WIDE), thing()], { obstacle: undefined, max: 100 }, 'some'],
  ['no description at all among screens', {}, [thing()], { obstacle: 'form.notDescribed' }, 'some'],
  ['layers need support by all', {}, [thing(WIDE), thing({})], 'not offered'],
  ['screens need support by one', {}, [thing(WIDE), thing({ Width: { Support: 0, Max: 5 } })], { max: 100 }, 'some'],
  ['screens without any support', {}, [thing({})], 'not offered', 'some'],
  ['the flag of the parent counts', {}, [thing({ Support: 0, ...WIDE })], 'not offered'],
  ['its own flag comes first', {}, [thing({ Support: 0, Width: { Support: 1, Max: 9 } })], { max: 9 }],
  ['the smallest of differing numbers', {}, [thing(WIDE, { width: 30 }), thing(WIDE)], { value: 10, mixed: true }],
  ['one thing whose parts differ', { isMixed: () => true }, [thing(WIDE)], { value: 10, mixed: true }],
  [
    'a switch is on when any is',
    { kind: 'switch', path: 'on', feature: undefined },
    [thing({}), thing({}, { on: 0 })],
    { value: true, mixed: true },
  ],
  [
    'options are those that all allow',
    { ...styles, options },
    [thing({ Style: { Enum: [1, 2] } }), thing({ Style: { Enum: [2, 3] } })],
    { options: [{ value: 2, labelId: 'style 2' }] },
  ],
  [
    'options of the description alone',
    styles,
    [thing({ Style: { Enum: [4] } })],
    { options: [{ value: 4, labelId: '4' }] },
  ],
  ['all options where nothing is listed', { ...styles, options }, [thing({ Style: {} })], { options: options() }],
  ['why the thing cannot be changed comes first', {}, [{ ...thing(), isLocked: true }], { obstacle: 'locked' }],
  [
    'why the value cannot be changed',
    { findObstacle: ({ style }) => (style === 1 ? 'soft' : undefined) },
    [thing(WIDE)],
    { obstacle: 'soft' },
  ],
  ['a section that is off', {}, [thing(WIDE, { on: 0 })], { obstacle: 'form.switchedOff' }],
  ['a section that is on for one thing', {}, [thing(WIDE, { on: 0 }), thing(WIDE)], { obstacle: undefined }],
  [
    'shown in another unit',
    { unit: { toShown: (stored) => stored / 10, toStored: (shown) => shown * 10, suffix: 'mm', step: 0.1 } },
    [thing(WIDE)],
    { value: 1, min: 1, max: 10, step: 0.1, default: 2, suffix: 'mm' },
  ],
  [
    'as a knob knows it',
    { knob: { unique: 'w', isRelative: true } },
    [thing(WIDE), thing(WIDE, { width: 12 })],
    { unique: 'w', childrenValChangedType: 'relative', isBindable: true },
  ],
  ['nothing is selected', {}, [], 'not offered'],
];

test.each(ROWS)('%s', (_what, field, things, expected, offeredBy) => {
  // There is one field, so the first state is the whole result. A field that is not offered leaves
  // the list empty and the state undefined.
  const [state] = readFields(toSection(field, offeredBy), things);
  if (expected === 'not offered') expect(state).toBeUndefined();
  else expect(state).toMatchObject(expected);
});

const colour = { kind: 'colour', path: 'colour', labelId: 'colour' } as const;
/**
 * Shown numbers are twice the stored ones, so handing on 30 must store 15.
 */
const doubled = { toShown: (stored: number) => stored * 2, toStored: (shown: number) => shown / 2 };

test.each<[string, Partial<Field<Thing, Look>>, unknown, Partial<Look> | undefined]>([
  ['a number in its unit', { unit: doubled }, 30, { width: 15 }],
  ['no number', {}, Number.NaN, undefined],
  ['a cleared field', {}, '', undefined],
  ['a switch that is stored as a number', { kind: 'switch', path: 'on' }, false, { on: 0 }],
  ['a colour, whose opacity stays', colour, { R: 9, G: 9, B: 9 }, { colour: { R: 9, G: 9, B: 9, opacity: 40 } }],
  [
    'what follows from the new value',
    { complete: (look) => ({ ...look, style: look.width }) },
    3,
    { width: 3, style: 3 },
  ],
])('a row hands on %s', (_what, field, shown, expected) => {
  const [row] = toSection(field).fields;
  const change = row && changeField(row, shown);
  // An expected undefined passes both when changeField gives no function and when the function
  // gives no value. Otherwise the result must equal LOOK with just the listed members replaced.
  expect(change?.(LOOK, thing())).toEqual(expected && { ...LOOK, ...expected });
});

test('a reset gives each thing its own default', () => {
  const section = toSection({});
  const [field] = section.fields;
  const reset = field ? resetField(section, field) : expect.unreachable();
  const described: Element[] = [WIDE, { Width: { Value: 7 } }, {}];
  const widths = described.map((element) => reset(LOOK, thing(element)).width);
  // The first two things take their described defaults of 20 and 7. The last one describes none,
  // so it keeps the 10 from LOOK.
  expect(widths).toEqual([20, 7, 10]);
});
