/*
 * Checks which value stays when reports, readings and own changes reach `NewestValues` out of
 * order. Each test gets its instance from `keep`, which holds the value in a variable and has no
 * `ask` unless the test passes one. Where a test calls `tagSequence.next()` matters: the number it
 * gives decides whether a change counts as older or newer than a request.
 */
import { expect, onTestFinished, test, vi } from 'vitest';
import { DeviceReportTag as Tag } from '../../foundation/enums/reportTags';
import { tagSequence } from '../../foundation/ids/tagSequence';
import { type Keeper, NewestValues } from './NewestValues';

interface Thing {
  id: number;
  colour?: string;
  width?: number;
}

function keep(first: Thing[], rest: Partial<Keeper<Thing[]>> = {}) {
  let value = first;
  const newest = new NewestValues<Thing[]>({
    read: () => value,
    write(next) {
      value = next;
    },
    ...rest,
  });
  return { newest, read: () => value };
}

test('an entry that was put before others stays there when an older report comes late', () => {
  const [onAir, next] = [{ id: 1 }, { id: 2 }];
  const { newest, read } = keep([onAir]);
  // The number is taken before the entry is put in, so the mark of entry 2 is higher than the
  // report's. The report lacks that entry, which therefore stays, and the old order puts it back
  // in front.
  const seq = tagSequence.next(Tag.screenTakeTag);
  newest.change(() => [next, onAir]);
  newest.change(() => [onAir], { tag: Tag.screenTakeTag, seq, by: 'this console' });
  expect(read()).toEqual([next, onAir]);
});

test('a reading leaves what has changed meanwhile, by whoever, and takes in the rest', () => {
  const { newest, read } = keep([{ id: 1, colour: 'red', width: 1 }, { id: 2 }]);
  const takeIn = newest.beginReading(tagSequence.next());
  // This also drops entry 2. Its removal is marked as newer than the reading, so the reply does
  // not bring it back.
  newest.change(([first]) => [{ id: 1, ...first, colour: 'blue' }]);
  newest.change((list) => [...list, { id: 3 }], { tag: Tag.layerListTag, seq: 0, by: 'another console' });
  takeIn([{ id: 1, colour: 'red', width: 9 }, { id: 2 }]);
  expect(read()).toEqual([{ id: 1, colour: 'blue', width: 9 }, { id: 3 }]);
});

test('a reading that is under way brings what an unclear report has left to it', () => {
  const ask = vi.fn();
  const { newest, read } = keep([{ id: 1, width: 1 }], { ask });
  const seq = tagSequence.next();
  newest.beginReading(tagSequence.next())([{ id: 1, width: 2 }]);
  const takeIn = newest.beginReading(tagSequence.next());
  // The number of this report is lower than that of the reading already taken in, so width 2 stays
  // and the device is asked. The place is not marked as changed, which lets the open reading bring
  // 3.
  newest.change(() => [{ id: 1, width: 3 }], { tag: Tag.layerListTag, seq, by: 'this console' });
  expect([read(), ask.mock.calls.length]).toEqual([[{ id: 1, width: 2 }], 1]);
  takeIn([{ id: 1, width: 3 }]);
  expect(read()).toEqual([{ id: 1, width: 3 }]);
});

test('a late report of another console leaves what that has changed since, and the device is asked', () => {
  const ask = vi.fn();
  const { newest, read } = keep([{ id: 1, colour: 'red', width: 1 }], { ask });
  const report = (seq: number, thing: Omit<Thing, 'id'>, source = 'other') =>
    newest.change(([first]) => [{ id: 1, ...first, ...thing }], {
      tag: Tag.layerListTag,
      seq,
      by: 'another console',
      source,
    });
  report(8, { width: 33 });
  // Late after 8, but only the width has a newer mark from the same console: 33 stays, while blue
  // is taken. Reports 7 and 6 each ask once. Report 5 is not late, since each console numbers its
  // own requests.
  report(7, { width: 22, colour: 'blue' });
  report(6, { width: 11 });
  expect([read(), ask.mock.calls.length]).toEqual([[{ id: 1, colour: 'blue', width: 33 }], 2]);
  report(5, { width: 44 }, 'a third');
  report(9, { colour: 'green' });
  expect([read(), ask.mock.calls.length]).toEqual([[{ id: 1, colour: 'green', width: 44 }], 2]);
});

test('a reading under a gesture leaves what that has drawn, and the device is asked again', () => {
  let from: number | undefined;
  let askCount = 0;
  const { newest, read } = keep([{ id: 1, colour: 'red', width: 1 }], {
    findUnanswered: () => from,
    ask: () => askCount++,
  });
  newest.change(() => [{ id: 1, colour: 'blue', width: 1 }]);
  tagSequence.next();
  // Only the width is drawn from this number on. The reading remembers it when it begins, so
  // clearing `from` before the reply changes nothing: width 2 stays, and the older colour gives
  // way to green.
  from = tagSequence.newest() + 1;
  newest.change(() => [{ id: 1, colour: 'blue', width: 2 }]);
  const takeIn = newest.beginReading(tagSequence.next());
  from = undefined;
  takeIn([{ id: 1, colour: 'green', width: 1 }]);
  expect([read(), askCount]).toEqual([[{ id: 1, colour: 'green', width: 2 }], 1]);
});

test('what cannot be read follows the own report, though that of another console has come in between', () => {
  const { newest, read } = keep([{ id: 1, width: 1 }]);
  newest.change(() => [{ id: 1, width: 2 }]);
  const seq = tagSequence.next();
  newest.change(() => [{ id: 1, width: 9 }], { tag: Tag.layerListTag, seq: 0, by: 'another console' });
  // The other console's change makes this report unclear, but without `ask` an unclear report is
  // taken.
  newest.change(() => [{ id: 1, width: 2 }], { tag: Tag.layerListTag, seq, by: 'this console' });
  expect(read()).toEqual([{ id: 1, width: 2 }]);
});

test.each(['this console', 'another console'] as const)(
  'the list that a take ends with is taken in, though %s has changed another layer during it',
  (by) => {
    const ask = vi.fn();
    const { newest, read } = keep(
      [
        { id: 1, width: 1 },
        { id: 2, width: 1 },
      ],
      { ask },
    );
    const seq = tagSequence.next(Tag.screenTakeTag);
    const other = { id: 2, width: 5 };
    const cause = {
      tag: Tag.layerWindowTag,
      by,
      seq: by === 'this console' ? tagSequence.next(Tag.layerWindowTag) : 0,
    };
    newest.change(([first]) => [first ?? other, other], cause);
    // The take has a lower number than the own change of layer 2, but that was reported under
    // another tag and at another place. So nothing is unclear, and `ask` is not called.
    newest.change(() => [{ id: 1, width: 9 }, other], { tag: Tag.layerListTag, seq, by: 'this console' });
    expect([read(), ask.mock.calls]).toEqual([[{ id: 1, width: 9 }, other], []]);
  },
);

test.each([
  ['is drawn ahead', () => undefined],
  ['was reported', () => ({ tag: Tag.layerListTag, seq: tagSequence.next(), by: 'this console' as const })],
])('a change that %s casts doubt on the reports of others for a minute', (_, findCause) => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const ask = vi.fn();
  const { newest, read } = keep([{ id: 1, width: 1 }], { ask });
  const report = (width: number) =>
    newest.change(() => [{ id: 1, width }], { tag: Tag.layerListTag, seq: 0, by: 'another console' });
  newest.change(() => [{ id: 1, width: 2 }], findCause());
  // The doubt ends at exactly 60,000 ms. One millisecond earlier, width 3 is taken but the device
  // is asked; at the limit, width 4 is taken without asking.
  vi.advanceTimersByTime(59_999);
  report(3);
  expect(ask).toHaveBeenCalledTimes(1);
  vi.advanceTimersByTime(1);
  report(4);
  expect([read(), ask.mock.calls.length]).toEqual([[{ id: 1, width: 4 }], 1]);
});
