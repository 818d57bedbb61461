// @vitest-environment happy-dom
import { act, cleanup, renderHook } from '@testing-library/react';
import { afterEach, describe, expect, it, vi } from 'vitest';
import { ColorHistory, SolidColorHistory } from './colorHistory';
import { readColor, toHex } from './colorValue';
import { usePickedColor } from './usePickedColor';

const RED = { r: 255, g: 0, b: 0, a: 1 };

afterEach(() => {
  cleanup();
  localStorage.clear();
  vi.useRealTimers();
});

it.each([
  ['#f00', '#FF0000'],
  ['#1677ff80', '#1677FF80'],
  ['#00000000', '#00000000'],
  [{ R: 1, G: 2, B: 3 }, '#010203'],
  [{ R: 1, G: 2, B: 3, A: 0 }, '#01020300'],
  ['#12345', undefined],
])('reads %j as %s', (given, hex) => {
  const color = readColor(given);
  expect(color && toHex(color)).toBe(hex);
});

describe('the history', () => {
  it('keeps ten colours, each once and the newest first, over a reload', () => {
    const history = new ColorHistory();
    for (const digit of '0123456789A5') history.setColors(`#00000${digit}`);
    expect(new ColorHistory().colors.map(([hex]) => hex?.at(-1)).join('')).toBe('5A98764321');
    expect(JSON.parse(localStorage.getItem('color_picker_history') ?? '')).toMatchObject({ version: '1.0.0' });
  });

  it('always has eight slots for solid backgrounds', () => {
    const [picker, other] = [new SolidColorHistory(), new SolidColorHistory()];
    picker.setColors('#111111');
    other.setColors('#222222');
    picker.setColors('#111111');
    expect(picker.colors).toHaveLength(8);
    expect(new SolidColorHistory().colors).toEqual([['#111111'], ['#222222'], [], [], [], [], [], []]);
  });

  it.each(['{', 'null', '{"data":7}', '{"data":[3,["url(x)"]]}'])('starts empty over the stored text %s', (stored) => {
    localStorage.setItem('color_picker_history', stored);
    expect(new ColorHistory().colors).toEqual([]);
  });
});

describe('the reports', () => {
  function pickWith(action: (picked: ReturnType<typeof usePickedColor>) => void) {
    vi.useFakeTimers();
    const callbacks = { onChange: vi.fn(), onChangeComplete: vi.fn() };
    const { result } = renderHook(() => usePickedColor({ id: 'border', value: { R: 9, G: 9, B: 9 }, ...callbacks }));
    act(() => action(result.current));
    vi.advanceTimersByTime(200);
    return {
      ...callbacks,
      color: result.current.color,
      stored: new ColorHistory('color_picker_history_border').colors,
    };
  }

  it('carry only the last colour of a burst', () => {
    const { onChange, onChangeComplete, color, stored } = pickWith(({ change, complete }) => {
      change({ ...RED, r: 100 });
      change(RED);
      complete(RED);
    });
    const report = [
      { R: 255, G: 0, B: 0, A: 1 },
      { hex: '#FF0000', rgb: RED },
    ];
    expect([onChange.mock.calls, onChangeComplete.mock.calls]).toEqual([[report], [report]]);
    expect([color, stored]).toEqual([RED, [['#FF0000']]]);
  });

  it('tell of no fill as a change only, which the history does not keep', () => {
    const { onChange, onChangeComplete, stored } = pickWith(({ clear }) => clear());
    expect(onChange.mock.calls).toEqual([[{ R: 0, G: 0, B: 0, A: 0 }, 'TRANSPARENT']]);
    expect([onChangeComplete.mock.calls, stored]).toEqual([[], []]);
  });
});
