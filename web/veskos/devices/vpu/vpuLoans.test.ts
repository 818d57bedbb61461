import { expect, test } from 'vitest';
import { startLiveConsole } from '../../../../tests/support/liveConsole';
import { screenUsesBorrowedVpu } from '../../device/cards/borrowedVpu';
import { followVpuLoans } from '../../device/reports/followVpuLoans';
import { SubcardOnlineState } from '../../foundation/enums/cards';
import { ReplyCode } from '../../foundation/enums/replyCodes';
import { useAlertStore } from '../../foundation/stores/alerts';
import { readDeviceVpu } from '../../foundation/stores/readDeviceSections';
import { useScreenStore } from '../../screens/stores/screenStore';
import { changeLoans, getMotherCardScreens, toBorrowPairs, toRelations } from './vpuLoans';

const A = 'SIM30006A';
const [FIRST, LENDER, BORROWER] = [6, 8, 6];

test('one loan that both slots tell of is one pair', () => {
  const relations = [
    { slotId: 3, mode: 1, relatedSlotId: 5 },
    { slotId: 5, mode: 2, relatedSlotId: 3, valid: 0 },
    { slotId: 7, mode: 9, relatedSlotId: 8 },
  ];
  expect(toBorrowPairs(relations)).toEqual([{ borrowInSlotId: 3, borrowOutSlotId: 5, isValid: false }]);
});

test('a loan is told from both sides, warns while a card is gone, and a refused change leaves it', async () => {
  const { service, readSent } = await startLiveConsole();
  const stop = followVpuLoans();
  const pair = { borrowInSlotId: BORROWER, borrowOutSlotId: LENDER };
  const shown = () => toBorrowPairs(readDeviceVpu(A)?.relations);
  const alerts = () =>
    useAlertStore
      .getState()
      .alertList.map(({ data }) => data.message)
      .filter((message) => String(message).includes('VPU'));
  const mainScreen = () =>
    useScreenStore.getState().allScreen.find(({ name }) => name === 'Main') ?? expect.unreachable();

  expect(getMotherCardScreens(A, FIRST).map(({ name }) => name)).toEqual(expect.arrayContaining(['Main', 'Left wing']));
  expect(getMotherCardScreens(A, LENDER)).toEqual([]);

  expect(await changeLoans(A, (all) => [...all, pair])).toBeUndefined();
  expect(readSent('POST node/vpu/resource')).toEqual([
    {
      relations: [
        { slotId: BORROWER, mode: 1, relatedSlotId: LENDER },
        { slotId: LENDER, mode: 2, relatedSlotId: BORROWER },
      ],
    },
  ]);
  await expect.poll(shown).toEqual([{ ...pair, isValid: true }]);
  expect(screenUsesBorrowedVpu(mainScreen())).toBe(true);

  service.cause(A, 'card', { slotId: LENDER, online: SubcardOnlineState.pullOut });
  await expect.poll(alerts).toEqual([expect.stringMatching('^OUT 3 is offline')]);
  expect(shown()).toEqual([{ ...pair, isValid: false }]);
  service.cause(A, 'card', { slotId: LENDER, online: SubcardOnlineState.online });
  await expect.poll(alerts).toEqual([]);

  service.faults.add({ kind: 'refusal', endpoint: 'POST node/vpu/resource', code: ReplyCode.badParameter, times: 1 });
  expect(await changeLoans(A, () => [])).toMatchObject({ code: ReplyCode.badParameter });
  expect(shown()).toHaveLength(1);

  // The warning about a loan must go when the loan has ended.
  service.cause(A, 'card', { slotId: LENDER, online: SubcardOnlineState.pullOut });
  await expect.poll(alerts).toEqual([expect.stringMatching('^OUT 3 is offline')]);
  expect(await changeLoans(A, () => [])).toBeUndefined();
  await expect.poll(alerts).toEqual([]);
  stop();
});

test('a loan that is made before the answer to another one leaves that in place', async () => {
  const { readSent } = await startLiveConsole();
  const [first, second] = [
    { borrowInSlotId: 6, borrowOutSlotId: 8 },
    { borrowInSlotId: 7, borrowOutSlotId: 9 },
  ];
  await Promise.all([first, second].map((pair) => changeLoans(A, (all) => [...all, pair])));
  expect(readSent('POST node/vpu/resource').at(-1)).toMatchObject({ relations: { length: 4 } });
  expect(toBorrowPairs(readDeviceVpu(A)?.relations)).toMatchObject([first, second]);
});

test('a loan leaves that of another console, of which no report has come', async () => {
  const { other, service } = await startLiveConsole();
  const [theirs, own] = [
    { borrowInSlotId: 6, borrowOutSlotId: 8 },
    { borrowInSlotId: 7, borrowOutSlotId: 9 },
  ];
  service.faults.takeReportDelaysMs = () => [];
  other('POST node/vpu/resource', { sn: A, body: { relations: toRelations([theirs]) } });
  service.faults.takeReportDelaysMs = () => [0];
  expect(await changeLoans(A, (all) => [...all, own])).toBeUndefined();
  expect(toBorrowPairs(readDeviceVpu(A)?.relations)).toMatchObject([theirs, own]);
});

test('a loan that is sent again leaves that which another console has made since', async () => {
  const { device, other, loseAnswer } = await startLiveConsole();
  const [theirs, own] = [
    { borrowInSlotId: 6, borrowOutSlotId: 8 },
    { borrowInSlotId: 7, borrowOutSlotId: 9 },
  ];
  const endpoint = 'POST node/vpu/resource';
  loseAnswer(endpoint, () => other(endpoint, { sn: A, body: { relations: toRelations([own, theirs]) } }));
  expect(await changeLoans(A, (all) => [...all.filter((one) => one.borrowInSlotId !== 7), own])).toBeUndefined();
  expect(toBorrowPairs(device(A).vpu.relations)).toMatchObject([theirs, own]);
});

test('a loan that was never sent is not said to be in doubt, though the device did not answer', async () => {
  const { readSent, service } = await startLiveConsole();
  service.faults.add({ kind: 'cutOff', endpoint: 'GET node/vpu/resource', times: 2 });
  const failure = await changeLoans(A, () => [{ borrowInSlotId: BORROWER, borrowOutSlotId: LENDER }]);
  expect(readSent('POST node/vpu/resource')).toEqual([]);
  expect([failure?.isUnanswered, failure?.isInDoubt]).toEqual([true, undefined]);
});
