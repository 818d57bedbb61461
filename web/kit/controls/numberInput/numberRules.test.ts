import { describe, expect, it } from 'vitest';
import { evaluateExpression } from './expression';
import { displayText, entryForValue, entryOf, followValue, type NumberEntry, type NumberRules } from './numberEntry';
import { precisionFromStep } from './rounding';
import { committedNumber } from './settleNumber';
import { isStepBlocked, PressDirection, stepNumber } from './stepNumber';
import { typeNumber } from './typeNumber';

type Settings = Partial<NumberRules>;

const { zoomIn: UP, zoomOut: DOWN } = PressDirection;

const rulesWith = (settings: Settings): NumberRules => ({
  min: -Infinity,
  max: Infinity,
  precision: 0,
  precisionType: 'round',
  fitStep: false,
  loop: false,
  isExpression: false,
  isShowTxt: false,
  allowClear: false,
  maxLength: 10,
  mixedText: 'Mixed',
  ...settings,
});

/** Types a text key by key over the selected text of a field. Its owner hands every report back. */
function typeKeys(keys: string, settings: Settings, start: NumberEntry = entryOf('9')) {
  const rules = rulesWith(settings);
  const reports: (number | '')[] = [];
  let entry = start;
  for (const [index, key] of [...keys].entries()) {
    const typing = typeNumber(entry, (index > 0 ? displayText(entry, rules) : '') + key, rules);
    entry = typing.entry;
    if (typing.report === undefined) continue;
    reports.push(typing.report);
    entry = followValue(entry, typing.report, false, rules.precision);
  }
  return { shown: displayText(entry, rules), reports, committed: committedNumber(entry, rules).value };
}

describe('typing a number', () => {
  it.each<[string, Settings, string, number[], number]>([
    ['12.345', { precision: 2 }, '12.34', [1, 12, 12.3, 12.34], 12.34],
    ['59,94', { precision: 2 }, '59.94', [5, 59, 59.9, 59.94], 59.94],
    ['0。5', { precision: 1 }, '0.5', [0, 0.5], 0.5],
    ['１２', {}, '12', [1, 12], 12],
    ['1,920', {}, '1920', [1, 19, 192, 1920], 1920],
    ['5', { min: 10 }, '5', [], 10],
    ['150', { max: 100 }, '100', [1, 15, 100], 100],
    ['-80', { min: -50 }, '-50', [-8, -50], -50],
    ['-50', { min: -100, max: -10 }, '-50', [-50], -50],
    ['007', {}, '7', [0, 7], 7],
    ['1.50', { precision: 2 }, '1.5', [1, 1.5], 1.5],
    ['12.00', { precision: 2 }, '12.00', [1, 12], 12],
    ['59.904', { precision: 3 }, '59.904', [5, 59, 59.9, 59.904], 59.904],
    ['-0.5', { precision: 1 }, '-0.5', [0, -0.5], -0.5],
    ['1a.e-2', { min: 0 }, '12', [1, 12], 12],
    ['-', {}, '-', [], 0],
    ['1234', { maxLength: 3 }, '123', [1, 12, 123], 123],
    ['10', { isShowTxt: true, min: 1 }, '10', [1, 10], 10],
    ['13', { fitStep: true, step: 5 }, '13', [1, 13], 15],
    ['0.7', { fitStep: true, step: 0.1, precision: 1, precisionType: 'floor' }, '0.7', [0, 0.7], 7 * 0.1],
  ])('%s with %o shows %s', (keys, settings, shown, reports, committed) => {
    expect(typeKeys(keys, settings)).toEqual({ shown, reports, committed });
  });

  it.each<[string, Settings, number]>([
    ['12*3+4', { precision: 1 }, 40],
    ['2/3', { precision: 2, precisionType: 'floor' }, 0.66],
    ['0.29', { precision: 2, precisionType: 'floor' }, 0.29],
    ['0.07', { precision: 2, precisionType: 'ceil' }, 0.07],
    ['1+', {}, 1],
    ['5/0', { max: 100 }, 100],
    ['5/0', {}, 5],
    ['3*x4', {}, 12],
  ])('the expression %s with %o commits %d', (keys, settings, committed) => {
    expect(typeKeys(keys, { ...settings, isExpression: true })).toMatchObject({ committed });
  });

  it.each([
    ['Mixed5', 'Mixed', 5],
    ['혼5합', '혼합', 5],
    ['Mixed500', 'Mixed', 100],
    ['0', 'Mixed', 0],
    ['Mixe', 'Mixed', undefined],
  ])('reads %s over the placeholder %s as %s', (text, mixedText, report) => {
    const typing = typeNumber(entryForValue(3, true, 0), text, rulesWith({ mixedText, max: 100 }));
    expect([typing.report, typing.entry.isMixed]).toEqual([report, report === undefined]);
  });

  it('shows dashes for an unset value, types on after them and commits them unchanged', () => {
    const rules = rulesWith({ isShowTxt: true, min: -10 });
    const unset = entryOf('0');
    expect(displayText(unset, rules)).toBe('--');
    expect(committedNumber(unset, rules).value).toBe(0);
    expect(typeNumber(unset, '--7', rules)).toMatchObject({ entry: { text: '7' }, report: 7 });
    expect(typeNumber(unset, '-', rules)).toMatchObject({ entry: { text: '' }, report: '' });
  });

  it('keeps what is being typed, whether its echo comes late or somebody else has changed the value', () => {
    const rules = rulesWith({ precision: 1 });
    const typed = typeNumber(typeNumber(entryOf('9'), '1', rules).entry, '12', rules).entry;
    expect(followValue(typed, 1, false, 1).text).toBe('12');
    expect(followValue(typed, 40, false, 1).text).toBe('12');
    expect(followValue(entryOf('12'), 40, false, 1).text).toBe('40.0');
  });
});

describe('stepping', () => {
  it.each<[string, PressDirection, boolean, Settings, number]>([
    ['1.3', UP, false, { step: 0.5 }, 2],
    ['1.3', UP, false, { step: 0.5, precisionType: 'floor' }, 1.5],
    ['0.2', UP, false, { precision: 1 }, 0.3],
    ['2', UP, true, { precision: 1 }, 3],
    ['0.7', UP, true, { step: 0.07, precisionType: 'floor' }, 1.4],
    ['4', DOWN, true, { shiftStep: 4 }, 0],
    ['98', UP, true, { max: 100 }, 100],
    ['5', UP, false, { min: 10 }, 10],
    ['', DOWN, false, {}, -1],
    ['359', UP, false, { min: 0, max: 360, loop: true }, 0],
    ['1', DOWN, false, { min: 0, max: 360, loop: true }, 360],
  ])('from %s %s (Shift %s) with %o gives %d', (text, direction, isShift, settings, value) => {
    expect(stepNumber(entryOf(text), direction, isShift, rulesWith(settings))).toBe(value);
  });

  it.each<[string, NumberEntry, Settings, boolean[]]>([
    ['at the top', entryOf('100'), { max: 100 }, [true, false]],
    ['at the top of a loop', entryOf('100'), { max: 100, loop: true }, [false, false]],
    ['when empty', entryOf(''), { min: 0 }, [false, false]],
    ['when mixed', entryForValue(1, true, 0), {}, [true, true]],
    ['in an upside-down range', entryOf('1'), { min: 5, max: 2 }, [true, true]],
    ['in an expression', typeNumber(entryOf('3'), '3*', rulesWith({ isExpression: true })).entry, {}, [true, true]],
  ])('is blocked as it should be %s', (_, entry, settings, blocked) => {
    expect([UP, DOWN].map((direction) => isStepBlocked(entry, direction, rulesWith(settings)))).toEqual(blocked);
  });

  it('derives the decimals from the step', () => {
    expect([1, 50, 0.5, 0.25, 1e-7, 0.1 + 0.2].map(precisionFromStep)).toEqual([0, 0, 1, 2, 7, 1]);
  });
});

it.each([
  ['2+3*4-6/2', 11],
  ['8/4/2', 1],
  ['10-2-3', 5],
  ['-2*-3', 6],
  ['1--.5', 1.5],
  ['2**3', Number.NaN],
  ['1.2.3', Number.NaN],
  ['alert(1)', Number.NaN],
])('evaluates %s to %d', (text, value) => {
  expect(evaluateExpression(text)).toBe(value);
});
