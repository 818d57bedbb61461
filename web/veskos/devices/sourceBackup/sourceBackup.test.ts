import { expect, test } from 'vitest';
import { startLiveConsole } from '../../../../tests/support/liveConsole';
import { startModel } from '../../../../tests/support/modelBench';
import { A } from '../../../../tests/support/showBench';
import { changeSourceBackup } from '../../device/settings/changeSourceBackup';
import { SourceBackupRole as Role } from '../../device/sources/backupPairRules';
import { SubcardOnlineState } from '../../foundation/enums/cards';
import { SignalState } from '../../foundation/enums/interface';
import { LayerSourceType } from '../../foundation/enums/source';
import type { InterfaceRecord } from '../../foundation/types/interface';
import type { SourceBackupRecord as Pair } from '../../foundation/types/sourceBackup';
import {
  addPair,
  chooseOnAir,
  createPair,
  displacePairs,
  letDeviceChoose,
  preferMain,
  removePair,
  replaceSource,
  setEnabled,
  switchAutomatically,
} from './pairChanges';
import { pairCrops, putCropRows } from './pairCrops';
import { listSourceChoices, toPairTree } from './sourceChoices';

const { input, crop } = LayerSourceType;

const pairOf = (primarySourceId: number, backupSourceId: number, change: Partial<Pair> = {}): Pair => ({
  ...createPair(),
  id: primarySourceId,
  primarySourceId,
  backupSourceId,
  usingSourceId: primarySourceId,
  usingSourceType: input,
  ...change,
});
const cropRow = (parentId: number, primarySourceId: number, backupSourceId: number): Pair => ({
  ...pairOf(primarySourceId, backupSourceId, { parentId, usingSourceType: crop }),
  primarySourceType: crop,
  backupSourceType: crop,
});

test('quick changes leave each other and a switch-over alone, and a refused one goes with its reason', async () => {
  const { service, toasts } = await startLiveConsole();
  const read = () => service.state.devices[A]?.sourceBackup;
  const change = (made: Parameters<typeof changeSourceBackup>[1]) => changeSourceBackup(A, made);
  await change(setEnabled(true));
  await change(addPair(pairOf(1, 2)));

  const endpoint = 'PUT system/ctrl/source-backup';
  service.faults.add({ kind: 'delay', endpoint, delayMs: 100, times: 1 });
  const first = change(addPair(pairOf(3, 7)));
  const second = change(addPair(pairOf(9, 12)));
  service.cause(A, 'signal', { interfaceId: 1, signal: 'none' });
  expect(await Promise.all([first, second])).toEqual([true, true]);
  expect(read()?.backup).toMatchObject([{ id: 1, usingSourceId: 2 }, { id: 3 }, { id: 9 }]);

  service.faults.add({ kind: 'refusal', endpoint, code: 8297, times: 1 });
  expect(await change(addPair(pairOf(5, 10)))).toBe(false);
  expect(toasts).toEqual([expect.stringContaining('mutually exclusive')]);
  await change(removePair(pairOf(3, 7)));
  expect(read()?.backup.map(({ id }) => id)).toEqual([1, 9]);

  // Without its report, a change still counts for the next one.
  service.faults.add({ kind: 'dropReports', endpoint, times: 1 });
  await change(addPair(pairOf(5, 10)));
  await change(removePair(pairOf(9, 12)));
  expect(read()?.backup.map(({ id }) => id)).toEqual([1, 5]);
});

test('what each choice of the operator makes of a pair and its crop rows', () => {
  const pair = pairOf(1, 2, { primaryFirst: 1, usingSourceId: 2 });
  const setting = { enable: 1 as const, backup: [pair, cropRow(1, 101, 102), pairOf(3, 4)] };
  const read = (made: ReturnType<typeof setEnabled>) =>
    made(setting).backup.map(({ usingSourceId, switchMode, primaryFirst }) => [
      usingSourceId,
      switchMode,
      primaryFirst,
    ]);
  const other = [3, 0, 0];
  expect(read(switchAutomatically(pair, false))).toEqual([[1, 1, 1], [101, 1, 0], other]);
  expect(read(switchAutomatically(pair, true))).toEqual([[2, 0, 1], [101, 0, 0], other]);
  expect(read(chooseOnAir(pair, Role.backup))).toEqual([[2, 0, 0], [102, 0, 0], other]);
  expect(read(preferMain(pair, true))).toEqual([[0, 0, 1], [0, 0, 1], other]);
  expect(read(removePair(pair))).toEqual([other]);

  // Replaces a backup that was on air. Its successor is on air too, unless it has no signal.
  const replace = (state: SignalState) =>
    replaceSource(pair, Role.backup, { id: 103, type: crop, name: 'Part' }, (changed) =>
      letDeviceChoose(changed, [
        { interfaceId: 1, state: SignalState.haveSignal, crops: [] },
        { interfaceId: 5, state, crops: [{ cropId: 103 }] },
      ] as never),
    );
  expect(read(replace(SignalState.haveSignal))).toEqual([[103, 0, 1], other]);
  expect(read(replace(SignalState.noSignal))).toEqual([[0, 0, 1], other]);
});

test('a choice that took its time changes only what was chosen', () => {
  const [pair, other] = [pairOf(1, 2), pairOf(3, 4)];
  const withoutId = { ...pair, id: undefined };
  const replace = (chosen: Pair) => replaceSource(chosen, Role.main, { id: 9, type: input, name: 'New' }, (row) => row);
  // Meanwhile the desk has switched the pair to its backup.
  const switched = { ...pair, usingSourceId: 2, switchMode: 1, primaryFirst: 0 } as const;
  const expected = { primarySourceId: 9, backupSourceId: 2, usingSourceId: 2, switchMode: 1 };
  expect(replace(pair)({ enable: 1, backup: [switched, other] }).backup).toMatchObject([expected, other]);
  expect(replace(withoutId)({ enable: 1, backup: [{ ...switched, id: undefined }, other] }).backup).toMatchObject([
    { ...expected, id: 4 },
    other,
  ]);
  expect(replace(pair)({ enable: 1, backup: [other] }).backup).toEqual([other]);

  const { rows } = pairCrops(pair, [pair], [withCrops(1, 1), withCrops(2, 1)], false);
  expect(rows).toMatchObject([{ usingSourceId: 101 }]);
  expect(putCropRows(rows)({ enable: 1, backup: [switched] }).backup).toMatchObject([switched, { usingSourceId: 201 }]);
  expect(putCropRows(rows)({ enable: 1, backup: [other] }).backup).toEqual([other]);
});

const withCrops = (interfaceId: number, count: number) =>
  ({
    interfaceId,
    crops: Array.from({ length: count }, (_, at) => ({ cropId: interfaceId * 100 + at + 1, name: `${at}` })),
  }) as InterfaceRecord;

test.for([
  [
    'as many as the smaller side has',
    3,
    2,
    false,
    [],
    [
      [101, 201],
      [102, 202],
    ],
  ],
  [
    'the last one shared',
    3,
    2,
    true,
    [],
    [
      [101, 201],
      [102, 202],
      [103, 202],
    ],
  ],
  [
    'more backups than needed',
    2,
    3,
    false,
    [],
    [
      [101, 201],
      [102, 202],
    ],
  ],
  ['no crop to share', 2, 0, true, [], []],
  [
    'the first is there',
    3,
    3,
    false,
    [[101, 201]],
    [
      [102, 202],
      [103, 203],
    ],
  ],
  [
    'the first was deleted',
    3,
    3,
    false,
    [
      [102, 202],
      [103, 203],
    ],
    [[101, 201]],
  ],
  ['only one is free', 3, 2, false, [[101, 202]], [[102, 201]]],
] as const)('crops are paired: %s', ([, mainCount, backupCount, mayShare, present, expected]) => {
  const pair = pairOf(1, 2);
  const rows = [pair, ...present.map(([main, backup]) => cropRow(1, main, backup))];
  const made = pairCrops(pair, rows, [withCrops(1, mainCount), withCrops(2, backupCount)], mayShare);
  expect(made.rows.map(({ primarySourceId, backupSourceId }) => [primarySourceId, backupSourceId])).toEqual(expected);
  expect(made.replaced).toEqual([]);
});

test('a crop that has a backup of its own is asked for first, and then loses that', () => {
  const pair = pairOf(1, 2);
  const own = { ...cropRow(1, 101, 301), id: 9, parentId: undefined };
  const made = pairCrops(pair, [pair, own], [withCrops(1, 1), withCrops(2, 1)], false);
  expect(made.replaced).toEqual([own]);
  const { backup } = putCropRows(made.rows)({ enable: 1, backup: [pair, own] });
  expect(backup).toEqual([pair, ...made.rows]);
  // The change may have to be made once more, on what the device has by then.
  expect(putCropRows(made.rows)({ enable: 1, backup }).backup).toEqual(backup);
});

test('a picker offers free sources as large as the other side, and pairs of lost sources are not shown', () => {
  const { device } = startModel();
  const { interfaceList, subcardList } = device(A);
  const inputs = interfaceList.filter(({ interfaceId }) => interfaceId <= 12);
  const draft = pairOf(5, 0);
  const rows = [pairOf(1, 2), draft];
  const list = (mayMixCapacities: boolean) =>
    listSourceChoices({ pair: draft, role: Role.backup, rows, lost: [], inputs, mayMixCapacities }).map(
      ({ key, isTaken, crops }) => [key, isTaken, ...crops.map((one) => one.key)],
    );
  // Camera 1 is in a pair already, but its crop is free.
  expect(list(false)).toEqual([['1', true, '1-1001'], ...['3', '7', '9', '11'].map((key) => [key, false])]);
  expect(list(true).map(([key]) => key)).toEqual(['1', '3', '4', '6', '7', '8', '9', '10', '11', '12']);

  const tree = (cards = subcardList) =>
    toPairTree([pairOf(1, 3), cropRow(1, 1001, 1002), cropRow(1, 1003, 77), pairOf(77, 2)], interfaceList, cards).map(
      ({ pair, crops }) => [pair.id, ...crops.map(({ id }) => id)],
    );
  expect(tree()).toEqual([[1, 1001]]);
  const slotId = interfaceList.find(({ interfaceId }) => interfaceId === 3)?.slotId;
  const pulled = subcardList.map((card) =>
    card.slotId === slotId ? { ...card, online: SubcardOnlineState.pullOut } : card,
  );
  expect(tree(pulled)).toEqual([]);

  // Input 1 has lost its backup and can get another one, in place of the pair that is not shown.
  const [lost, second] = [pairOf(1, 3), pairOf(20, 0)];
  const question = { pair: second, role: Role.main, rows: [lost], inputs, mayMixCapacities: true };
  const isOffered = (hidden: Pair[]) =>
    listSourceChoices({ ...question, lost: hidden }).some(({ key, isTaken }) => key === '1' && !isTaken);
  expect([[], [lost]].map(isOffered)).toEqual([false, true]);
  const added = { ...pairOf(1, 7), id: 20 };
  const setting = { enable: 1 as const, backup: [lost, cropRow(1, 1001, 1002), pairOf(9, 12)] };
  const made = displacePairs([lost], { id: 1, type: input }, addPair(added))(setting);
  expect(made.backup.map(({ id }) => id)).toEqual([9, 20]);
});
