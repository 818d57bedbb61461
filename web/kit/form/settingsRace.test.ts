import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { createRandom } from '../../../simulator/createRandom';
import { createSetting } from './createSetting';

type Part = 'a' | 'b' | 'c';
type Parts = Record<Part, number>;

const PARTS: readonly Part[] = ['a', 'b', 'c'];
const SEEDS = Array.from({ length: 200 }, (_, at) => at + 1);

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

/**
 * Sets up a record with three parts. Its receiver takes a while for each check and each request, and refuses some.
 * `isShared` says that one setting sends the whole record; else each part has a setting of its own.
 */
function setUp(random: () => number, isShared: boolean) {
  const received: Parts = { a: 0, b: 0, c: 0 };
  const page = { thing: { value: { ...received } } };
  async function answer(): Promise<boolean> {
    const isTaken = random() > 0.2;
    await new Promise((resolve) => setTimeout(resolve, 5 + random() * 60));
    return isTaken;
  }
  const settingFor = (sent: readonly Part[]) =>
    createSetting<{ value: Parts }, Parts, string>({
      read: ({ value }) => value,
      nameOf: () => 'thing',
      receiverOf: () => 'device',
      track: () => ({ key: 'thing', find: () => page.thing }),
      draw([edit]) {
        if (edit) page.thing = { value: edit.value };
      },
      check: answer,
      async send(_receiver, edits) {
        if (!(await answer())) return 'refused';
        for (const { value } of edits) for (const part of sent) received[part] = value[part];
        return undefined;
      },
      tellRefusal: () => undefined,
      readBack: () => undefined,
    });
  const whole = settingFor(PARTS);
  const settings = { a: settingFor(['a']), b: settingFor(['b']), c: settingFor(['c']) };
  return { page, received, settingOf: (part: Part) => (isShared ? whole : settings[part]) };
}

test.each([true, false])(
  'the page shows what the receiver has after any quick changes, shared: %s',
  async (isShared) => {
    for (const seed of SEEDS) {
      const random = createRandom(seed);
      const { page, received, settingOf } = setUp(random, isShared);
      for (let count = 0; count < 6; count++) {
        const part = PARTS[Math.floor(random() * PARTS.length)] ?? 'a';
        const toRandom = (old: Parts): Parts => ({ ...old, [part]: number });
        let number = random();
        if (random() < 0.5) void settingOf(part).set([page.thing], toRandom);
        else {
          const { move, end } = settingOf(part).begin([page.thing]);
          for (let step = 0; step < 3; step++) {
            number = random();
            move(toRandom);
            await vi.advanceTimersByTimeAsync(random() * 60);
          }
          void end();
        }
        await vi.advanceTimersByTimeAsync(random() * 100);
      }
      await vi.advanceTimersByTimeAsync(3000);
      expect(page.thing.value, `seed ${seed}`).toEqual(received);
    }
  },
);
