/*
 * Drives settings made by createSetting on a fake clock and checks which values leave and when,
 * what is drawn, and what is taken back. The setups differ in their things: setUp keeps lamps in a
 * list and notes each request with its time, setUpSilence adds a first request that stays
 * unanswered, and setUpWall has a record of several fields. Each takes rules that replace its own.
 * Where an outcome hangs on a timer, a test has to start the change, advance the clock and only
 * then await the outcome, or it would wait forever.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { createSetting } from './createSetting';
import type { GestureRecord, Pace, SettingRules } from './setting';
import { createHand, STEP_REST_MS } from './useHand';

interface Lamp {
  id: number;
  level: number;
}

// The fake clock covers Date as well, so time stands still except where a test advances it, and
// the times in sent are exact.
beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

/** Sets up two lamps at one receiver, which answers after 30 ms. */
function setUp(rules: Partial<SettingRules<Lamp, number, string>> = {}) {
  const lamps = [1, 2].map((id): Lamp => ({ id, level: 0 }));
  // One entry per request: the milliseconds from the start to its leaving, then the value for each
  // thing.
  const sent: (number | string)[][] = [];
  const records: GestureRecord<Lamp, number>[] = [];
  const startedAt = Date.now();
  const setting = createSetting<Lamp, number, string>({
    read: ({ level }) => level,
    nameOf: ({ id }) => String(id),
    receiverOf: () => 'lamps',
    // Looks the lamp up by its id each time, because draw puts a new object in its place.
    track: ({ id }) => ({ key: id, find: () => lamps.find((lamp) => lamp.id === id) }),
    draw(edits) {
      for (const { thing, value } of edits) lamps[thing.id - 1] = { ...thing, level: value };
    },
    async send(_receiver, edits) {
      sent.push([Date.now() - startedAt, ...edits.map(({ value }) => value)]);
      await new Promise((resolve) => setTimeout(resolve, 30));
      return undefined;
    },
    tellRefusal: () => expect.unreachable('nothing is refused'),
    readBack: () => undefined,
    follow(record) {
      records.push(record);
      return undefined;
    },
    ...rules,
  });
  return { lamps, setting, sent, records };
}

/**
 * Level n is set at 20 × (n − 1) ms, and the end comes at 240. Without a pace, a value leaves at
 * once and then every 100 ms: at 100 the timer runs before the move to 6, so 5 is sent. Every 50
 * ms, the value at 150 is 8, which was set at 140. Moves 20 ms apart never leave a rest of 30, so
 * there only the end sends something.
 */
const PACES: [Pace | undefined, number[][]][] = [
  [
    undefined,
    [
      [0, 1],
      [100, 5],
      [200, 10],
      [240, 12],
    ],
  ],
  [
    { everyMs: 50 },
    [
      [0, 1],
      [50, 3],
      [100, 5],
      [150, 8],
      [200, 10],
      [240, 12],
    ],
  ],
  [{ afterRestMs: 30 }, [[240, 12]]],
  ['end', [[240, 12]]],
];

test.each(PACES)('with the pace %j the last value is sent at once', async (pace, expected) => {
  const { lamps, setting, sent } = setUp({ pace });
  const gesture = setting.begin(lamps.slice(0, 1));
  for (let level = 1; level <= 12; level++) {
    gesture.move(() => level);
    await vi.advanceTimersByTimeAsync(20);
  }
  const outcome = gesture.end();
  await vi.advanceTimersByTimeAsync(500);
  expect(await outcome).toBe(true);
  expect(sent).toEqual(expected);
});

test('a hand that rests has its value sent after the pause', async () => {
  const { lamps, setting, sent } = setUp({ pace: { afterRestMs: 200 } });
  setting.begin(lamps).move(() => 5);
  await vi.advanceTimersByTimeAsync(199);
  expect(sent).toEqual([]);
  await vi.advanceTimersByTimeAsync(1);
  expect(sent).toEqual([[200, 5, 5]]);
});

// The check takes 20 ms and fails only 9. In the first case the cancel comes at 10 ms, so 5 never
// leaves and just the return to 0 is sent. In the second, 5 has left before 9 is tried, and 0
// takes it back. In the third, 4 follows the failing 9 and is the only value sent.
test.each([
  ['a cancelled value that is being checked never leaves', [5], 'cancel', [0]],
  ['a cancel takes back what was sent, though a later value fails its check', [5, 9], 'cancel', [5, 0]],
  ['the last value is sent, though the one before it fails its check', [9, 4], 'end', [4]],
] as const)('%s', async (_name, levels, ending, expected) => {
  const { lamps, setting, sent } = setUp({
    async check(_receiver, edits) {
      await new Promise((resolve) => setTimeout(resolve, 20));
      return edits.every(({ value }) => value !== 9);
    },
  });
  const gesture = setting.begin(lamps.slice(0, 1));
  for (const level of levels) {
    gesture.move(() => level);
    // Each value waits for the answer to the one before, unless the gesture ends with it.
    await vi.advanceTimersByTimeAsync(ending === 'end' || level === levels.at(-1) ? 10 : 100);
  }
  gesture[ending]();
  await vi.advanceTimersByTimeAsync(500);
  expect([sent.map(([, level]) => level), lamps[0]?.level]).toEqual([expected, expected.at(-1)]);
});

// In the first case 5 has been taken as a step, so the end has nothing more to try. In the second,
// the end tries the refused 9 once more, and then 0 undoes the gesture. The way back leads to 0,
// where the gesture began, not to 5, the last value that was taken.
test.each([
  ['a step that is not taken is skipped, and the hand goes on', [3, 9, 5], true, [3, 9, 5]],
  ['an end that is not taken returns all to where the hand has found it', [3, 5, 9], false, [3, 5, 9, 9, 0]],
] as const)('where only the end of a gesture counts, %s', async (_name, levels, isTaken, expected) => {
  for (const by of ['the receiver', 'the check'] as const) {
    const tried: number[] = [];
    const judge = async (edits: readonly { value: number }[]) => {
      for (const { value } of edits) tried.push(value);
      await new Promise((resolve) => setTimeout(resolve, 20));
      return edits.every(({ value }) => value !== 9);
    };
    const { lamps, setting } = setUp({
      onlyEndCounts: true,
      // One side judges in each round, and the other accepts without a look, so the values in
      // tried come from a single place.
      check: async (_receiver, edits) => by === 'the receiver' || judge(edits),
      send: async (_receiver, edits) => (by === 'the check' || (await judge(edits)) ? undefined : 'no'),
      tellRefusal: () => undefined,
    });
    const gesture = setting.begin(lamps.slice(0, 1));
    for (const level of levels) {
      gesture.move(() => level);
      expect(lamps[0]?.level).toBe(level);
      await vi.advanceTimersByTimeAsync(200);
    }
    const end = gesture.end();
    await vi.advanceTimersByTimeAsync(500);
    expect([await end, lamps[0]?.level]).toEqual([isTaken, isTaken ? levels.at(-1) : 0]);
    // What returns to its place needs no check.
    expect(tried).toEqual(by === 'the receiver' || isTaken ? expected : expected.slice(0, -1));
  }
});

test('where only the end of a gesture counts, one that is given up since its receiver took too long returns all, too', async () => {
  const tellWait = vi.fn();
  const { lamps, setting } = setUp({
    onlyEndCounts: true,
    // Each answer takes 6000 ms, so 5 is held up behind 3 for longer than a change may wait.
    send: () => new Promise((resolve) => setTimeout(resolve, 6000)),
    tellWait,
  });
  const gesture = setting.begin(lamps.slice(0, 1));
  for (const level of [3, 5]) gesture.move(() => level);
  const end = gesture.end();
  await vi.advanceTimersByTimeAsync(15_000);
  expect([await end, lamps[0]?.level]).toEqual([false, 0]);
  expect(tellWait.mock.calls.filter(([, isGivenUp]) => isGivenUp)).toHaveLength(1);
});

test('a change whose thing goes while it waits is told of as such, and leaves nothing to take back', async () => {
  const [tellGone, tellWait] = [vi.fn(), vi.fn()];
  const { setting, lamps, sent, records } = setUp({
    async askReplaced() {
      await vi.advanceTimersByTimeAsync(10);
      // Takes both lamps out of the list, so that find gives undefined from now on. The answer is
      // true, since the array of removed lamps is truthy.
      return Boolean(lamps.splice(0, 2));
    },
    tellGone,
    tellWait,
  });
  const outcome = setting.set(lamps.slice(0, 1), () => 5);
  await vi.advanceTimersByTimeAsync(100);
  expect([await outcome, sent, tellWait.mock.calls.length]).toEqual([false, [], 0]);
  expect(tellGone.mock.calls).toEqual([[[expect.objectContaining({ id: 1 })]]]);
  // Equal values before and after mean that taking this gesture back would change nothing.
  expect(records[0]?.changes.map(({ before, after }) => [before, after])).toEqual([[0, 0]]);
});

test('a change whose thing is replaced during its check is told of as such, and not drawn in the new one', async () => {
  const tellGone = vi.fn();
  let name = 'old';
  const { lamps, setting, sent } = setUp({
    track: ({ id }) => {
      // Keeps the name of the moment when the thing was first tracked. Once the name changes, this
      // find gives undefined, although a lamp with the same id is still there.
      const own = name;
      return { key: own, find: () => (name === own ? lamps.find((lamp) => lamp.id === id) : undefined) };
    },
    async check() {
      await new Promise((resolve) => setTimeout(resolve, 1000));
      return true;
    },
    tellGone,
  });
  const outcome = setting.set(lamps.slice(0, 1), () => 1);
  await vi.advanceTimersByTimeAsync(500);
  name = 'new';
  await vi.advanceTimersByTimeAsync(1000);
  expect([await outcome, lamps[0]?.level, sent, tellGone.mock.calls.length]).toEqual([false, 0, [], 1]);
});

test('a whole-screen request starts from the first record', async () => {
  // Puts both lamps in one record, so the value of the first is the base for both: 10 + 1 gives 11
  // twice, where lamp 2 by itself would have become 1.
  const { lamps, setting, sent } = setUp({ recordOf: () => 'all' });
  Object.assign(lamps[0] as Lamp, { level: 10 });
  void setting.set(lamps, (level) => level + 1);
  expect(lamps.map(({ level }) => level)).toEqual([11, 11]);
  expect(sent).toEqual([[0, 11, 11]]);
});

test('two controls on one record, moved together, lose nothing', async () => {
  const { lamps, setting, sent } = setUp();
  const gestures = [setting.begin(lamps), setting.begin(lamps)];
  // A move is a function of the current value, so the steps add up across both gestures: 1 + 1 +
  // 10 + 10 = 22. If each gesture reckoned from its own start, the steps of the other would be
  // lost.
  for (const { move } of gestures) move((level) => level + 1);
  for (const { move } of gestures) move((level) => level + 10);
  const outcomes = gestures.map(({ end }) => end());
  await vi.advanceTimersByTimeAsync(500);
  expect(await Promise.all(outcomes)).toEqual([true, true]);
  expect(sent.at(-1)?.slice(1)).toEqual([22, 22]);
});

// The columns are the way of the second change, its delay, the values that fail the check, and the
// final level. The check ends at 20 ms and the answer comes 30 ms later, so 0 and 10 fall into the
// check and 25 into the request. Where 1 fails, the second change counts from 0 again and gives 10
// instead of 11.
test.each([
  ['none is lost', 'set', 0, [], 11],
  ['none is lost', 'set', 10, [], 11],
  ['none is lost', 'set', 25, [], 11],
  ['the other one stays when one fails', 'set', 10, [1], 10],
  ['none is lost when the second is a drag', 'begin', 10, [], 11],
  ['the drag stays when the click fails', 'begin', 10, [1], 10],
] as const)(
  'of two changes while the first is checked, %s (%s after %i ms)',
  async (_, way, afterMs, bad, expected) => {
    const { lamps, setting, sent, records } = setUp({
      async check(_receiver, edits) {
        await new Promise((resolve) => setTimeout(resolve, 20));
        return edits.every(({ value }) => !bad.some((level) => level === value));
      },
    });
    void setting.set(lamps, (level) => level + 1);
    await vi.advanceTimersByTimeAsync(afterMs);
    if (way === 'set') void setting.set(lamps, (level) => level + 10);
    else {
      const drag = setting.begin(lamps);
      drag.move((level) => level + 10);
      void drag.end();
    }
    await vi.advanceTimersByTimeAsync(500);
    expect([sent.at(-1)?.slice(1), lamps[0]?.level]).toEqual([[expected, expected], expected]);
    // Each can be taken back by itself.
    const steps = records.map(({ changes: [made] }) => (made ? made.after - made.before : 0));
    // A change that failed has a step of 0 and is left out here.
    expect(steps.filter((step) => step !== 0)).toEqual(expected === 11 ? [1, 10] : [10]);
  },
);

test('a refused value goes, though others have changed another field of the record meanwhile', async () => {
  let lamp = { id: 1, look: { level: 0, hue: 0 } };
  const setting = createSetting<typeof lamp, typeof lamp.look, string>({
    read: ({ look }) => look,
    nameOf: () => 'lamp',
    receiverOf: () => 'lamp',
    track: () => ({ key: 1, find: () => lamp }),
    draw([edit]) {
      if (edit) lamp = { ...lamp, look: edit.value };
    },
    async send() {
      // Somebody else's change arrives while the request is under way. The refusal may then put
      // back only level, and hue has to keep its 7.
      lamp = { ...lamp, look: { ...lamp.look, hue: 7 } };
      return 'no power';
    },
    tellRefusal: () => undefined,
    readBack: () => undefined,
  });
  expect(await setting.set([lamp], (look) => ({ ...look, level: 5 }))).toBe(false);
  expect(lamp.look).toEqual({ level: 0, hue: 7 });
});

// A change that waits is worked out again before it leaves. If the first is refused, the second
// starts from the empty list and sends only its own name. If a report of others replaces the list
// at 10 ms, both names are added to that list in their order.
test.each([
  ['a refused change leaves the one that waits behind it alone', true, ['second']],
  ['both of two changes are sent, though a report of others lacked the first', false, ['theirs', 'first', 'second']],
])('%s', async (_, isRefused, expected) => {
  let list = { names: [] as string[] };
  const sent: string[][] = [];
  const setting = createSetting<typeof list, string[], string>({
    read: ({ names }) => names,
    nameOf: () => 'list',
    receiverOf: () => 'list',
    track: () => ({ key: 1, find: () => list }),
    draw([edit]) {
      if (edit) list = { names: edit.value };
    },
    async send(_receiver, [edit]) {
      sent.push(edit?.value ?? []);
      await new Promise((resolve) => setTimeout(resolve, 30));
      // The requests are counted after the wait. The second has not left by then, so the first is
      // the one refused.
      return isRefused && sent.length === 1 ? 'no room' : undefined;
    },
    tellRefusal: () => undefined,
    readBack: () => undefined,
  });
  // Takes the name out before adding it, so that running the same change again does not double it.
  const add = (name: string) => setting.set([list], (names) => [...names.filter((one) => one !== name), name]);
  const outcomes = [add('first'), add('second')];
  await vi.advanceTimersByTimeAsync(10);
  if (!isRefused) list = { names: ['theirs'] };
  await vi.advanceTimersByTimeAsync(500);
  expect([await Promise.all(outcomes), sent.at(-1), list.names]).toEqual([[!isRefused, true], expected, expected]);
});

test('steps are one gesture until they rest, and a hand that has gone still hands in what it had', async () => {
  const { lamps, setting, records } = setUp();
  const hand = createHand(setting, lamps);
  const isOver = async () => {
    const over = vi.fn();
    void records.at(-1)?.settled.then(over);
    await vi.advanceTimersByTimeAsync(0);
    return over.mock.calls.length > 0;
  };
  // Each pause is 100 ms short of the rest, so the next step comes in time and all three share one
  // record. The gesture is over when the full STEP_REST_MS has passed since the last release.
  for (let step = 0; step < 3; step++) {
    hand.move((level) => level + 1);
    hand.release(true);
    await vi.advanceTimersByTimeAsync(STEP_REST_MS - 100);
  }
  expect([records.length, await isOver()]).toEqual([1, false]);
  await vi.advanceTimersByTimeAsync(100);
  expect(await isOver()).toBe(true);

  // No release follows this move. The gesture is over within 100 ms all the same, with a record of
  // its own and the 9 kept.
  hand.hold(false);
  hand.move(() => 9);
  await vi.advanceTimersByTimeAsync(100);
  expect([records.length, await isOver(), lamps[0]?.level]).toEqual([2, true, 9]);
});

/** Sets up a lamp whose first request gets no answer within this time. */
function setUpSilence(silenceMs: number, rules: Partial<SettingRules<Lamp, number, string>> = {}) {
  const told: (readonly [number, boolean])[] = [];
  const bench = setUp({
    async send(_receiver, edits, { isStillMeant }) {
      const isFirst = bench.sent.length === 0;
      const note = () => bench.sent.push([Date.now() - startedAt, ...edits.map(({ value }) => value)]);
      note();
      if (!isFirst) return undefined;
      await new Promise((resolve) => setTimeout(resolve, silenceMs));
      // Asks after the silence whether the value still counts. If so, the second note records its
      // repetition, which is how [3000, 5] comes to follow [0, 5].
      if (!isStillMeant()) return 'no answer';
      note();
      return undefined;
    },
    tellRefusal: () => undefined,
    tellWait: (_things, isGivenUp) => told.push([Date.now() - startedAt, isGivenUp]),
    ...rules,
  });
  const startedAt = Date.now();
  return { ...bench, told, set: (level: number) => bench.setting.set(bench.lamps.slice(0, 1), () => level) };
}

test('a value without an answer is sent again, unless somebody else has changed it or a newer one waits', async () => {
  const alone = setUpSilence(3000);
  const outcome = alone.set(5);
  await vi.advanceTimersByTimeAsync(4000);
  expect([await outcome, alone.sent]).toEqual([
    true,
    [
      [0, 5],
      [3000, 5],
    ],
  ]);

  const shared = setUpSilence(3000);
  const lost = shared.set(5);
  // The 8 of somebody else means that 5 no longer counts. It is not repeated, its outcome is
  // false, and the 8 stays.
  shared.lamps[0] = { id: 1, level: 8 };
  await vi.advanceTimersByTimeAsync(4000);
  expect([await lost, shared.sent, shared.lamps[0]?.level]).toEqual([false, [[0, 5]], 8]);

  const hurried = setUpSilence(3000);
  const outcomes = [hurried.set(5)];
  await vi.advanceTimersByTimeAsync(500);
  // The 7 waits behind the silent 5 from 500 ms on and leaves at 3000 in place of the repetition.
  // The older change then counts as done, too. The notice at 2500 comes after 2000 ms of waiting.
  outcomes.push(hurried.set(7));
  await vi.advanceTimersByTimeAsync(4000);
  expect([await Promise.all(outcomes), hurried.sent]).toEqual([
    [true, true],
    [
      [0, 5],
      [3000, 7],
    ],
  ]);
  expect(hurried.told).toEqual([[2500, false]]);
});

test.each([
  [
    'a silent host holds up nothing that is for others',
    1,
    [
      [0, 5],
      [500, 7],
      [3000, 5],
    ],
    [],
  ],
  [
    'a newer value for one of two that share a silent request leaves in place of its repetition',
    2,
    [
      [0, 5, 5],
      [3000, 5, 7],
    ],
    [[2500, false]],
  ],
] as const)('%s', async (_name, count, expected, notices) => {
  // Gives each lamp a host of its own. With a count of 1, the silent request concerns lamp 1
  // alone, so the 7 for lamp 2 leaves at 500. With 2, lamp 2 is part of the silent request, so its
  // 7 waits until 3000 and goes out together with the 5 for lamp 1.
  const { setting, lamps, sent, told } = setUpSilence(3000, { hostOf: ({ id }) => String(id) });
  const outcomes = [setting.set(lamps.slice(0, count), () => 5)];
  await vi.advanceTimersByTimeAsync(500);
  outcomes.push(setting.set(lamps.slice(1), () => 7));
  await vi.advanceTimersByTimeAsync(4000);
  expect([await Promise.all(outcomes), sent, told]).toEqual([[true, true], expected, notices]);
  expect(lamps.map(({ level }) => level)).toEqual([5, 7]);
});

test('a change that has waited for 5 s is given up', async () => {
  const { set, sent, told, lamps } = setUpSilence(6000);
  const outcomes = [set(5)];
  await vi.advanceTimersByTimeAsync(100);
  outcomes.push(set(7));
  await vi.advanceTimersByTimeAsync(7000);
  expect(await Promise.all(outcomes)).toEqual([false, false]);
  expect([sent, lamps[0]?.level]).toEqual([[[0, 5]], 0]);
  // The second change waits from 100 ms on, so the notice comes 2000 ms later, at 2100. That it is
  // given up is told at 6000, when the silent request ends, and neither value is sent after that.
  expect(told).toEqual([
    [2100, false],
    [6000, true],
  ]);
});

test('a change is given up when the rest of its record cannot be read, unless it takes something off', async () => {
  const tellWait = vi.fn();
  const { setting, sent, lamps } = setUp({
    askUnseen: async () => false,
    takesOff: (level) => level === 0,
    tellWait,
  });
  async function set(level: number) {
    const outcome = setting.set(lamps.slice(0, 1), () => level);
    await vi.advanceTimersByTimeAsync(100);
    return outcome;
  }
  Object.assign(lamps[0] ?? {}, { level: 3 });
  expect([await set(5), lamps[0]?.level, sent]).toEqual([false, 3, []]);
  expect(tellWait.mock.calls).toEqual([[[expect.objectContaining({ id: 1 })], true]]);
  // The 0 leaves although the rest of the record stays unread. Its time is 100 because the first
  // call of set has moved the clock.
  expect([await set(0), lamps[0]?.level, sent]).toEqual([true, 0, [[100, 0]]]);
});

test('of two hosts that one request serves, only the one that does not tell its record has its change given up', async () => {
  const { setting, sent, lamps } = setUp({
    hostOf: ({ id }) => String(id),
    // Each host is asked for its own things, so the first of them tells which host it is. The one
    // of lamp 1 answers false, and the request goes out with a single 5, for lamp 2.
    askUnseen: async (_, things) => things[0]?.id !== 1,
  });
  void setting.set(lamps.slice(0, 2), () => 5);
  await vi.advanceTimersByTimeAsync(100);
  expect([lamps.slice(0, 2).map(({ level }) => level), sent]).toEqual([[0, 5], [[0, 5]]]);
});

test('what takes something off leaves at once, and again once the request before it is over', async () => {
  const { set, sent, lamps } = setUpSilence(6000, { takesOff: (level) => level === 0 });
  const outcomes = [set(5)];
  await vi.advanceTimersByTimeAsync(100);
  outcomes.push(set(0));
  await vi.advanceTimersByTimeAsync(7000);
  // The 0 does not wait for the silent request and leaves at 100 ms. It goes out once more at
  // 6000, when that request is over, so it is also the last value sent.
  expect([await Promise.all(outcomes), sent, lamps[0]?.level]).toEqual([
    [true, true],
    [
      [0, 5],
      [100, 0],
      [6000, 0],
    ],
    0,
  ]);
});

interface Wall {
  value: { width: number; colour: string; height?: number };
}

/** Sets up a wall whose size and colour are one record, so that two settings may change it. */
function setUpWall(rules: Partial<SettingRules<Wall, Wall['value'], string>> = {}) {
  const page: { wall: Wall } = { wall: { value: { width: 1, colour: 'red' } } };
  const records: GestureRecord<Wall, Wall['value']>[] = [];
  const setting = createSetting<Wall, Wall['value'], string>({
    read: ({ value }) => value,
    nameOf: () => 'wall',
    receiverOf: () => 'wall',
    track: () => ({ key: 'wall', find: () => page.wall }),
    draw: ([edit]) => {
      if (edit) page.wall = { value: edit.value };
    },
    send: async () => undefined,
    tellRefusal: () => undefined,
    readBack: () => undefined,
    follow(record) {
      records.push(record);
      return undefined;
    },
    ...rules,
  });
  // Plays the part of others: it changes the colour without the setting and keeps the other fields
  // as they are now.
  const paint = (colour: string) => {
    page.wall = { value: { ...page.wall.value, colour } };
  };
  return { page, setting, records, paint };
}

test('what a gesture did is taken back, and what others have done stays', async () => {
  const { page, setting, records, paint } = setUpWall();
  const gesture = setting.begin([page.wall]);
  gesture.move((old) => ({ ...old, width: 2 }));
  paint('blue');
  gesture.move((old) => ({ ...old, width: 3 }));
  await gesture.end();
  // Takes the width from 3 back to 1 in one go. The blue that came between the two moves is no
  // part of the gesture's changes.
  setting.takeBack(records[0]?.changes ?? []);
  expect(page.wall.value).toEqual({ width: 1, colour: 'blue' });
});

test('a step counts once, though another part of its record changes before it is sent', async () => {
  const bench = setUpWall({
    async askUnseen() {
      // Replaces the record while the step is waiting, so the step has to be worked out on the new
      // one. Counted from the width before it, 1, that gives 2. Run on top of what it had already
      // drawn, it would give 3.
      bench.paint('blue');
      return true;
    },
  });
  await bench.setting.set([bench.page.wall], (old) => ({ ...old, width: old.width + 1 }));
  expect(bench.page.wall.value).toEqual({ width: 2, colour: 'blue' });
});

test.each(['rests', 'goes on'])(
  'a drag carries what others have changed during its check, though the hand %s',
  async (way) => {
    const sent: Wall['value'][] = [];
    const { page, setting, paint } = setUpWall({
      async check() {
        await new Promise((resolve) => setTimeout(resolve, 20));
        return true;
      },
      async send(_receiver, edits) {
        sent.push(...edits.map(({ value }) => value));
        return undefined;
      },
    });
    const { move, end } = setting.begin([page.wall]);
    move((old) => ({ ...old, width: 2 }));
    await vi.advanceTimersByTimeAsync(10);
    paint('blue');
    if (way === 'goes on') move((old) => ({ ...old, width: 3 }));
    await vi.advanceTimersByTimeAsync(300);
    expect([await end(), page.wall.value]).toEqual([true, sent.at(-1)]);
    // Even the 2, whose check began while the wall was red, leaves with blue, because the paint at
    // 10 ms comes before the check ends at 20.
    expect(sent).toEqual([2, ...(way === 'goes on' ? [3] : [])].map((width) => ({ width, colour: 'blue' })));
  },
);

test('a refused change does not stay because another part of its record has changed meanwhile', async () => {
  const { page, setting, paint } = setUpWall({
    async send() {
      await new Promise((resolve) => setTimeout(resolve, 30));
      return 'no';
    },
  });
  const outcome = setting.set([page.wall], (old) => ({ ...old, width: 2 }));
  await vi.advanceTimersByTimeAsync(10);
  paint('blue');
  await vi.advanceTimersByTimeAsync(50);
  expect([await outcome, page.wall.value]).toEqual([false, { width: 1, colour: 'blue' }]);
});

// The check and the request take 20 ms each. The second change therefore comes during the first
// one's check after 5 ms, during its request after 25, and after both at 45.
test.each([
  ['clicks', 5],
  ['clicks', 25],
  ['clicks', 45],
  ['drags', 5],
  ['drags', 25],
] as const)('of quick changes to one record none is lost during the checks: %s every %i ms', async (kind, pauseMs) => {
  const sent: Wall['value'][] = [];
  const { page, setting } = setUpWall({
    async check() {
      await new Promise((resolve) => setTimeout(resolve, 20));
      return true;
    },
    async send(_receiver, edits) {
      sent.push(...edits.map(({ value }) => value));
      await new Promise((resolve) => setTimeout(resolve, 20));
      return undefined;
    },
  });
  // Sets its own field on the value it is handed. A copy taken at the click could lack what the
  // changes before it have done.
  const click = (change: Partial<Wall['value']>) => setting.set([page.wall], (old) => ({ ...old, ...change }));
  const outcomes = [click({ width: 2 })];
  await vi.advanceTimersByTimeAsync(pauseMs);
  outcomes.push(click({ colour: 'blue' }));
  await vi.advanceTimersByTimeAsync(pauseMs);
  if (kind === 'clicks') outcomes.push(click({ height: 3 }));
  else {
    const { move, end } = setting.begin([page.wall]);
    for (const height of [1, 2, 3]) move((old) => ({ ...old, height }));
    outcomes.push(end());
  }
  await vi.advanceTimersByTimeAsync(300);
  const all = { width: 2, colour: 'blue', height: 3 };
  expect([await Promise.all(outcomes), page.wall.value, sent.at(-1)]).toEqual([[true, true, true], all, all]);
});

test('a drag goes on at its pace when the clock of the computer is set back', async () => {
  const { lamps, setting, sent } = setUp();
  const gesture = setting.begin(lamps);
  gesture.move(() => 1);
  // Sets Date back by an hour but leaves the timers alone. If the pace were reckoned from Date,
  // the 2 would be due an hour late and missing below.
  vi.setSystemTime(Date.now() - 3_600_000);
  gesture.move(() => 2);
  await vi.advanceTimersByTimeAsync(200);
  expect(sent.map(([, level]) => level)).toEqual([1, 2]);
});
