/*
 * Checks the arithmetic between control movements and values in both directions. Movements are
 * applied to an attribute that stands at 50 in a range of 0 to 100 unless a case overrides it, and
 * the new value or those of its children are compared. The last table goes the other way, from a
 * value to the fader's position.
 */
import { expect, test } from 'vitest';
import type { BindFieldAttr } from '../../../kit/form/section';
import { ControlKind } from '../../foundation/enums/desk';
import { applyKnobPushValue, barPercent } from './knobValues';

const { knob, pushRod } = ControlKind;

const attribute = (figures: Partial<BindFieldAttr> = {}): BindFieldAttr => ({
  id: ['a'],
  unique: 'x',
  min: 0,
  max: 100,
  step: 1,
  value: 50,
  ...figures,
});

// A knob value below 1 in size is a fraction of the range: 0.1 of 1920 adds 192 to 100, but a slow
// turn adds at most 25. Ranges count as 8000 at most, hence 800. For a fader, half of 255 is
// 127.5, which rounds to 128.
test.for<[string, object, Partial<BindFieldAttr>, number]>([
  ['steps', { type: knob, value: 3 }, {}, 53],
  ['steps of their own size', { type: knob, value: 3 }, { step: 5 }, 65],
  ['steps of a tenth', { type: knob, value: 3 }, { step: 0.1, value: 0.1 }, 0.4],
  ['the slightest turn', { type: knob, value: -0.0001 }, {}, 49],
  ['the slightest turn of a coarse value', { type: knob, value: 0.001 }, { step: 10 }, 60],
  ['a fraction of the range', { type: knob, value: 0.1 }, { max: 1920, value: 100 }, 292],
  ['a slow fraction', { type: knob, value: 0.1, frameValue: 1 }, { max: 1920, value: 100 }, 125],
  ['a fast fraction', { type: knob, value: 0.1, frameValue: 2 }, { max: 1920, value: 100 }, 292],
  ['a fraction of a huge range', { type: knob, value: 0.1 }, { max: 250_000, value: 0 }, 800],
  ['past the end', { type: knob, value: -80 }, {}, 0],
  ['half way up', { type: pushRod, value: 50 }, { max: 255 }, 128],
  ['half way up from another start', { type: pushRod, value: 50 }, { min: 64, max: 131_070 }, 65_567],
  ['all the way up', { type: pushRod, value: 100 }, { min: 64, max: 131_070 }, 131_070],
])('%s', ([, movement, figures, value]) => {
  expect(applyKnobPushValue(movement as never, attribute(figures)).value).toBe(value);
});

// The attribute itself starts at 50, so a relative fader at 70 adds 20 to each child: 50 becomes
// 70, while 90 and 99 stop at the maximum of 100.
test.for<[string, object, Partial<BindFieldAttr>, number[]]>([
  ['a knob moves the things by the same amount', { type: knob, value: 5 }, {}, [55, 95, 100]],
  ['a fader sets them alike', { type: pushRod, value: 70 }, {}, [70, 70, 70]],
  ['unless they are relative', { type: pushRod, value: 70 }, { childrenValChangedType: 'relative' }, [70, 100, 100]],
])('%s', ([, movement, figures, values]) => {
  const children = [50, 90, 99].map((value, at) => ({ id: String(at), value }));
  const moved = applyKnobPushValue(movement as never, attribute({ ...figures, children }));
  expect(moved.children?.map(({ value }) => value)).toEqual(values);
});

// Values outside the range stop at either end. A range from 0 to 0 gives 0 without dividing by its
// width.
test.for([
  [128, 255, 50],
  [0, 0, 0],
  [-5, 10, 0],
  [11, 10, 100],
  [1, 0, 0],
])('the fader of %i in a range up to %i stands at %i per cent', ([value = 0, max = 0, percent]) => {
  expect(barPercent(value, max, 0)).toBe(percent);
});
