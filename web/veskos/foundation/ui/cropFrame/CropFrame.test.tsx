import '../../../../../tests/support/drawnInProcess';
import { cleanup, fireEvent, render } from '@testing-library/react';
import { afterEach, expect, test, vi } from 'vitest';
import { CropFrame } from './CropFrame';

afterEach(cleanup);

test.for([
  ['mouse', 2, 0, 1],
  // A finger rolls as it taps, or scrolls the panel, and what is cropped may be on air.
  ['touch', 9, 0, 0],
  ['touch', 8, 40, 0],
  ['touch', 20, 8, 1],
] as const)(
  'a %s that goes %i pixels across and %i down moves the frame %i times',
  ([pointerType, byX, byY, count]) => {
    vi.spyOn(HTMLElement.prototype, 'clientWidth', 'get').mockReturnValue(200);
    const onMove = vi.fn(() => true);
    const { container } = render(
      <CropFrame
        picture={{ width: 1920, height: 1080 }}
        frame={{ x: 100, y: 100, width: 800, height: 600 }}
        least={64}
        onEnd={() => {}}
        onCancel={() => {}}
        onMove={onMove}
      >
        {null}
      </CropFrame>,
    );
    const pointer = { pointerId: 1, pointerType, button: 0, isPrimary: true };
    const frame = container.querySelector('.frame') ?? expect.unreachable();
    fireEvent.pointerDown(frame, { ...pointer, clientX: 50, clientY: 50 });
    fireEvent.pointerMove(frame, { ...pointer, clientX: 50 + byX, clientY: 50 + byY });
    fireEvent.pointerUp(frame, { ...pointer, clientX: 50 + byX, clientY: 50 + byY });
    expect(onMove).toHaveBeenCalledTimes(count);
  },
);
