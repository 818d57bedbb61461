// @vitest-environment happy-dom
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react';
import { type ComponentProps, useState } from 'react';
import { afterEach, expect, test, vi } from 'vitest';
import { ControlKind, KnobPushRodIndex } from '../../../veskos/foundation/enums/desk';
import { DeskUseType } from '../../model/enums';
import { type FaderMovement, VirtualFader } from './VirtualFader';

const TRAVEL_PX = 136;

afterEach(cleanup);

type Changes = Partial<ComponentProps<typeof VirtualFader>>;

/** Shows a fader whose owner takes over each value that it gives. */
function showFader(changes: Changes = {}) {
  const onSliderChange = vi.fn<(movement: FaderMovement) => void>();
  function Owner(props: Changes) {
    const [value, setValue] = useState(changes.value ?? 0);
    return (
      <VirtualFader
        unique="width"
        type={ControlKind.pushRod}
        index={KnobPushRodIndex.pushRod1}
        label="Fader 1"
        useType={DeskUseType.useModel}
        isSend={true}
        onSliderChange={(movement) => {
          onSliderChange(movement);
          if (movement.isPickedUp) setValue(movement.value / 40.96);
        }}
        {...changes}
        value={value}
        {...props}
      />
    );
  }
  const { container, rerender } = render(<Owner />);
  const knob = screen.getByRole('slider');
  let clientY = 0;
  let pointerType = 'mouse';
  const at = () => ({ clientY, pointerId: 1, button: 0, pointerType });
  return {
    press(y = 500, type = 'mouse') {
      clientY = y;
      pointerType = type;
      fireEvent.pointerDown(knob, at());
    },
    move(percent: number) {
      clientY -= (percent / 100) * TRAVEL_PX;
      fireEvent.pointerMove(knob, at());
    },
    release: () => fireEvent.lostPointerCapture(knob, at()),
    change: (props: Changes) => rerender(<Owner {...props} />),
    sent: () => onSliderChange.mock.calls.splice(0).map(([{ value, isPickedUp }]) => [value, isPickedUp]),
    lit: () =>
      Math.round(
        (Number.parseFloat(container.querySelector<HTMLElement>('.lit')?.style.height ?? '') / TRAVEL_PX) * 100,
      ),
    hasMarker: () => container.querySelector('.marker') !== null,
  };
}

test('a fader takes over its value only where that is, and then moves it without a jump', () => {
  const { press, move, release, sent, lit, hasMarker, change } = showFader({ value: 50 });
  press();
  move(0);
  expect(sent()).toEqual([]);
  move(30);
  expect([sent(), lit(), hasMarker()]).toEqual([[[1228, false]], 0, true]);
  move(0.2);
  expect(sent()).toEqual([]);
  move(20);
  expect([sent(), lit(), hasMarker()]).toEqual([[[2048, true]], 50, false]);
  move(100);
  move(1);
  expect(sent()).toEqual([
    [4096, true],
    [4096, true],
  ]);
  move(-61.2);
  release();
  expect([sent(), lit()]).toEqual([[[3686, true]], 90]);

  // Another press begins where the knob is, wherever it meets the knob.
  press(480);
  move(0);
  expect(sent()).toEqual([]);
  move(-10);
  release();
  expect(sent()).toEqual([[3276, true]]);

  // A value that was set elsewhere must be picked up anew, even one that is near.
  change({ value: 77 });
  expect([lit(), hasMarker()]).toEqual([0, true]);
});

test('a finger that rolls as it taps moves no fader, and one that goes on moves it without a jump', () => {
  const { press, move, release, sent } = showFader();
  press(500, 'touch');
  move(6);
  release();
  expect(sent()).toEqual([]);
  press(500, 'touch');
  move(20);
  move(10);
  expect(sent()).toEqual([[409, true]]);
});

test('a fader keeps its value when it moves on before the page is drawn anew', () => {
  const { press, move, sent, lit } = showFader({ value: 20 });
  press();
  act(() => {
    move(25);
    move(25);
  });
  expect([sent(), lit()]).toEqual([
    [
      [1024, true],
      [2048, true],
    ],
    50,
  ]);
});

test('a fader that is let go where its value did not follow has to pick it up anew', () => {
  const { press, move, release, lit, hasMarker, change } = showFader({ value: 50 });
  press();
  move(50);
  change({ value: 50 });
  move(5);
  expect([lit(), hasMarker()]).toEqual([55, false]);
  release();
  expect([lit(), hasMarker()]).toEqual([0, true]);
});

test.each<[string, Changes, unknown]>([
  ['one without a function lights nothing', { unique: '' }, [[[1638, false]], 0]],
  ['one that sends nothing lights all the same', { isSend: false }, [[], 40]],
])('%s', (_, changes, expected) => {
  const { press, move, sent, lit } = showFader(changes);
  press();
  move(40);
  expect([sent(), lit()]).toEqual(expected);
});

test('the fifth control of the desk is the first fader, and a click selects it', () => {
  const onSelect = vi.fn();
  showFader({ useType: DeskUseType.configModel, isShowOrder: true, onSelect, value: 50 });
  expect(screen.getByText('1')).toBeDefined();
  fireEvent.click(screen.getByRole('button', { name: 'Fader 1' }));
  expect(onSelect).toHaveBeenCalledWith({ unique: 'width', type: ControlKind.pushRod, index: 4 });
});
