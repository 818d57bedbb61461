// @vitest-environment happy-dom
import { fireEvent, render, screen } from '@testing-library/react';
import { useRef } from 'react';
import { expect, test, vi } from 'vitest';
import { PressDirection } from './stepNumber';
import { useWheelSteps } from './useWheelSteps';

// The hook does nothing unless the active element lies in the box, so without the focus the
// sideways check would pass for the wrong reason and the last one would fail.
test('a turn of the wheel steps the field, and a sideways movement does not', () => {
  const step = vi.fn();
  function Field() {
    const box = useRef<HTMLInputElement>(null);
    useWheelSteps(box, true, step);
    return <input ref={box} />;
  }
  render(<Field />);
  const field = screen.getByRole('textbox');
  field.focus();
  fireEvent.wheel(field, { deltaX: 20 });
  expect(step).not.toHaveBeenCalled();
  fireEvent.wheel(field, { deltaY: -20 });
  fireEvent.wheel(field, { deltaY: 20 });
  // An upward turn is negative and gives `zoomIn`; the Shift flag, the second argument, is left
  // out of the comparison.
  expect(step.mock.calls.map(([direction]) => direction)).toEqual([PressDirection.zoomIn, PressDirection.zoomOut]);
});
