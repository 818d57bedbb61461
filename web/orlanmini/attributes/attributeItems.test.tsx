// @vitest-environment happy-dom
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react';
import { Form } from 'antd';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { FaderKnobAttrItem } from './FaderKnobAttrItem';
import { TitledNumberInput } from './TitledNumberInput';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => {
  cleanup();
  vi.useRealTimers();
});

function type(name: string, value: number): void {
  const field = screen.getByRole('spinbutton', { name });
  act(() => field.focus());
  fireEvent.change(field, { target: { value: String(value) } });
  act(() => field.blur());
}

test('a number is told within its range, and the last of several again when the hand rests', () => {
  const [onChange, onAfterChange] = [vi.fn(), vi.fn()];
  const { unmount } = render(
    <TitledNumberInput title="Width" value={5} onChange={onChange} onAfterChange={onAfterChange} />,
  );
  type('Width', 150);
  expect(onChange).toHaveBeenLastCalledWith(100);
  act(() => vi.advanceTimersByTime(150));
  type('Width', 40);
  act(() => vi.advanceTimersByTime(199));
  expect(onAfterChange).not.toHaveBeenCalled();
  act(() => vi.advanceTimersByTime(1));
  type('Width', 41);
  unmount();
  expect(onAfterChange.mock.calls).toEqual([[40], [41]]);
});

test('a number beyond its range stays when its field is only visited', () => {
  const onChange = vi.fn();
  render(<TitledNumberInput title="X" value={-30} onChange={onChange} />);
  act(() => screen.getByRole('spinbutton').focus());
  act(() => screen.getByRole('spinbutton').blur());
  expect(onChange.mock.calls).toEqual([[-30]]);
});

test('a reset gives the default, after what was typed', () => {
  const told: string[] = [];
  render(
    <TitledNumberInput
      title="Width"
      value={5}
      showReset={true}
      defaultValue={7}
      onChange={(value) => told.push(`change ${value}`)}
      onAfterChange={(value) => told.push(`after ${value}`)}
    />,
  );
  type('Width', 9);
  fireEvent.click(screen.getByRole('button', { name: 'Reset' }));
  act(() => vi.runAllTimers());
  expect(told).toEqual(['change 9', 'after 9', 'change 7']);
});

test('an attribute is a field of the form around it', async () => {
  const [onValuesChange, onStop, onBlur] = [vi.fn(), vi.fn(), vi.fn()];
  const resetAttributeItem = vi.fn(() => ({ max: 800 }));
  render(
    <Form initialValues={{ size: { width: 300, height: 200 } }} onValuesChange={onValuesChange}>
      <FaderKnobAttrItem
        title="Width"
        paramKey="width"
        parentField={{ name: 'size' }}
        param={{ min: 64, max: 1920 }}
        isLockAspect={true}
        initAspectValue={1.5}
        resetAttributeItem={resetAttributeItem}
        onValueChangeStop={onStop}
        onBlurChange={onBlur}
      />
    </Form>,
  );
  expect(screen.getByRole('spinbutton').getAttribute('aria-valuenow')).toBe('300');
  type('Width', 900);
  act(() => vi.runAllTimers());
  const size = { width: 800 };
  expect(onValuesChange).toHaveBeenCalledWith({ size }, expect.objectContaining({ size }));
  expect([onStop.mock.calls, onBlur.mock.calls]).toEqual([[[size]], [[size, 'width']]]);
  const told = { size, ratioEnable: true, aspect: 1.5 };
  await vi.waitFor(() => expect(resetAttributeItem).toHaveBeenLastCalledWith(told));
});
