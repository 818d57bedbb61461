/*
 * Runs the fader driver on fake time and compares the requests that it sends. The tests start from
 * two faders already driven to 10 and 20, then change values or report movements. The clock then
 * runs on for two seconds, so a needless request fails a test just as a missing one does.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { ControlKind } from '../../foundation/enums/desk';
import { FaderMotors } from './FaderMotors';
import type { BarPosition } from './knobValues';

// The driver measures the hand-off by `performance.now()` but waits for it with `setTimeout`, so
// both have to advance together.
beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

/** Binds two faders, whose values stand at 10 and 20 per cent. */
async function bindTwo() {
  const values = new Map([
    ['a', 10],
    ['b', 20],
  ]);
  const send = vi.fn(async (_positions: readonly BarPosition[]) => true);
  const tell = vi.fn((_positions: readonly BarPosition[]) => {});
  const motors = new FaderMotors({
    findPosition: (unique) => ({ unique, value: values.get(unique) ?? 0 }),
    tell,
    send,
  });
  /** Gives what the faders are sent from now on, until everything is at rest. */
  const readSent = async () => {
    // This forgets the calls only. Answers queued with `mockResolvedValueOnce` stay in line.
    send.mockClear();
    await vi.advanceTimersByTimeAsync(2000);
    return send.mock.calls.map(([positions]) =>
      Object.fromEntries(positions.map(({ unique, value }) => [unique, value])),
    );
  };
  motors.bind(['a', 'b'].map((unique, at) => ({ unique, type: ControlKind.pushRod, index: 4 + at })));
  await vi.advanceTimersByTimeAsync(1000);
  expect(send).toHaveBeenCalledExactlyOnceWith([
    { unique: 'a', value: 10 },
    { unique: 'b', value: 20 },
  ]);
  const change = (unique: string, value: number) => {
    values.set(unique, value);
    motors.driveSoon();
  };
  return { motors, send, tell, readSent, change };
}

test('a fader that the operator moves is left alone, while the others follow their values', async () => {
  const { motors, readSent, change } = await bindTwo();
  // The 300 ms wait starts here, and both changes below fall into it. When it ends, `a` stands at
  // its value of 60, so only `b` is sent.
  motors.noteMove({ unique: 'a', value: 60 });
  change('a', 60);
  change('b', 30);
  expect(await readSent()).toEqual([{ b: 30 }]);
});

test('a fader whose movement counted for nothing goes back once the hand is off it', async () => {
  const { motors, send, tell, readSent } = await bindTwo();
  // The last move comes at 1000 ms. The check at 1200 ms still finds the hand on the fader, and
  // the one at 1500 ms drives it.
  for (let percent = 40; percent <= 60; percent += 2) {
    motors.noteMove({ unique: 'a', value: percent });
    await vi.advanceTimersByTimeAsync(100);
  }
  expect(send).toHaveBeenCalledTimes(1);
  tell.mockClear();
  expect(await readSent()).toEqual([{ a: 10 }]);
  // `tell` hears first where a hand has left the fader, and then where it is driven.
  const readTold = () => tell.mock.calls.map(([positions]) => positions.find(({ unique }) => unique === 'a')?.value);
  expect(readTold()).toEqual([60, 10]);
});

test('a position that the desk has not taken is sent again, and where the value is by then', async () => {
  const { send, readSent, change } = await bindTwo();
  // Each refusal makes the driver forget where `a` stands, so it sends the value anew: 50 again,
  // then 40.
  send.mockResolvedValueOnce(false).mockImplementationOnce(async () => {
    change('a', 40);
    return false;
  });
  change('a', 50);
  expect(await readSent()).toEqual([{ a: 50 }, { a: 50 }, { a: 40 }]);
  change('b', 30);
  expect(await readSent()).toEqual([{ b: 30 }]);
});

test('a fader that is moved while it is being driven ends up at its value', async () => {
  const { motors, send, readSent, change } = await bindTwo();
  send.mockImplementationOnce(async () => {
    // The hand's 0 equals the new value. Were it kept as the known position, nothing more would be
    // sent, though the motor was heading for 50.
    motors.noteMove({ unique: 'a', value: 0 });
    change('a', 0);
    return true;
  });
  change('a', 50);
  expect(await readSent()).toEqual([{ a: 50 }, { a: 0 }]);
});
