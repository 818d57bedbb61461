import { expect, test, vi } from 'vitest';
import { readShown, startLiveSwitching, untilAtRest } from '../../../../tests/support/liveSwitching';
import { namesOf, OPENING, PREPARED } from '../../../../tests/support/looks';
import { A, B, LEFT_WING, MAIN } from '../../../../tests/support/showBench';
import { pause } from '../../../common/pause';
import { LeverDirection } from '../../foundation/enums/deskConfig';
import { DeviceOnlineState } from '../../foundation/enums/device';
import { TakeDirection } from '../../foundation/enums/presets';
import { ReplyCode } from '../../foundation/enums/replyCodes';
import { DeviceReportTag } from '../../foundation/enums/reportTags';
import { OnOff } from '../../foundation/enums/screen';
import { readDeviceBaseInfo } from '../../foundation/stores/readDeviceSections';
import { enqueueLayerEdit } from '../../layers/actions/editsUnderWay';
import { useEditorStore } from '../../layers/layerEditorStore';
import { chooseScreens } from '../../screens/model/chooseScreens';
import { selectScreensForEdit } from '../../screens/model/screenSelection';
import { moveTBar } from './moveTBar';
import { cutScreens } from './switchScreens';
import { getTravel, tbarDirectionAtom } from './tbarTravel';
import { transitionsAtom } from './transitions';

const TBAR = 'POST vexhub/screen/tbar';
const readPercent = () => useEditorStore.getState().tbarPercent;

async function startMidWay(percent: number) {
  const live = await startLiveSwitching();
  moveTBar({ from: 0, to: percent });
  await expect.poll(() => live.readTbar()).toBe(percent);
  return live;
}

test('a move keeps its screens, sends only the newest place, and is a take at the far end', async () => {
  const { readOnAir, readSent, readTbar, toasts } = await startMidWay(10);
  expect(await cutScreens()).toBe(false);
  // Another screen can be cut meanwhile.
  selectScreensForEdit([LEFT_WING]);
  expect(await cutScreens()).toBe(true);
  for (let to = 11; to <= 60; to++) moveTBar({ from: to - 1, to });
  expect(transitionsAtom.get()[MAIN]?.timing).toEqual({ kind: 'manual', progress: 0.6 });
  expect(namesOf(transitionsAtom.get()[MAIN]?.incoming)).toEqual(PREPARED);
  await expect.poll(() => readTbar()).toBe(60);
  expect([readOnAir(), readTbar(LEFT_WING)]).toEqual([OPENING, 0]);

  moveTBar({ from: 60, to: 100 });
  await untilAtRest();
  expect([readOnAir(), readShown(), tbarDirectionAtom.get()]).toEqual([PREPARED, PREPARED, LeverDirection.down]);
  expect(readSent(TBAR).length).toBeLessThanOrEqual(4);
  expect(toasts).toEqual(['T-Bar in progress…']);
});

test('a swap that a key sets during a move counts for the next take', async () => {
  const { readSent } = await startMidWay(40);
  const { enableSwap } = useEditorStore.getState();
  useEditorStore.setState({ enableSwap: enableSwap === OnOff.on ? OnOff.off : OnOff.on });
  moveTBar({ from: 40, to: 100 });
  await untilAtRest();
  expect(readSent(TBAR).at(-1)).toMatchObject([{ percent: 100, swapEnable: enableSwap }]);
});

test('a hand that is elsewhere moves nothing, and the way back gives the take up', async () => {
  const { readOnAir, readTbar } = await startMidWay(40);
  expect([moveTBar({ from: 0, to: 20 }), moveTBar({ from: 90, to: 100 })]).toEqual(['apart', 'apart']);
  expect(moveTBar({ from: 50, to: 0 })).toBe('moved');
  await untilAtRest();
  expect([readOnAir(), readTbar(), tbarDirectionAtom.get()]).toEqual([OPENING, 0, LeverDirection.up]);
});

test.for([70, 100])('a refused move to %i goes back to where the devices are', async (to) => {
  const { service, readOnAir, toasts } = await startMidWay(40);
  service.faults.add({ kind: 'refusal', code: 77, endpoint: TBAR, times: 1 });
  moveTBar({ from: 40, to });
  await expect.poll(() => [readPercent(), tbarDirectionAtom.get()]).toEqual([40, LeverDirection.up]);
  expect([readOnAir(), toasts]).toEqual([OPENING, [expect.any(String)]]);
  moveTBar({ from: 40, to: 100 });
  await expect.poll(readShown).toEqual(PREPARED);
});

test('a device that is busy for a moment ends no move, and the programme follows the hand as soon as it can', async () => {
  const { service, readOnAir, toasts } = await startMidWay(40);
  service.faults.add({ kind: 'refusal', code: ReplyCode.busy, endpoint: TBAR, times: 12 });
  for (const [from, to] of [
    [40, 50],
    [50, 70],
    [70, 100],
  ] as const) {
    moveTBar({ from, to });
    await pause(100);
  }
  await expect.poll(readOnAir).toEqual(PREPARED);
  expect(toasts).toEqual([]);
});

test('a programme that has lost the hand does not jump to meet it', async () => {
  const { service, readOnAir, readSent } = await startLiveSwitching();
  const readSteps = () => readSent(TBAR).map((body) => (body as { percent: number }[])[0]?.percent);
  const edit = enqueueLayerEdit(() => new Promise((resolve) => setTimeout(resolve, 1200, true)), [A]);
  moveTBar({ from: 0, to: 35 });
  await edit;
  await expect.poll(readSteps).toEqual([10, 20, 30, 35]);
  await expect.poll(() => getTravel()?.isWaiting).toBe(false);

  service.faults.add({ kind: 'delay', endpoint: TBAR, delayMs: 1200, times: 1 });
  moveTBar({ from: 35, to: 40 });
  moveTBar({ from: 40, to: 62 });
  await expect.poll(() => readSteps().slice(4)).toEqual([40, 50, 60, 62]);
  expect(readOnAir()).toEqual(OPENING);
});

test('a move that another console ends releases the page', async () => {
  const { other } = await startMidWay(40);
  other('POST vexhub/screen/cut', { body: [{ screenGuid: MAIN, direction: TakeDirection.PVW2PGM }] });
  // Its devices tell of the cut one after the other.
  await expect.poll(readShown).toEqual(PREPARED);
  await untilAtRest();
});

test('the report of an older cut by another console, heard again, does not end a move', async () => {
  const { simulator, other, readTbar, toasts } = await startLiveSwitching();
  const broadcast = vi.spyOn(simulator.sockets, 'broadcast');
  other('POST vexhub/screen/cut', { body: [{ screenGuid: MAIN, direction: TakeDirection.PVW2PGM }], seq: 7 });
  await expect.poll(readShown).toEqual(PREPARED);
  await untilAtRest();
  const listCuts = () =>
    broadcast.mock.calls.flatMap(([report]) => (report.tag === DeviceReportTag.vexhubLayerCutTag ? report : []));
  // The page may have read the new look before the reports go out.
  await expect.poll(listCuts).not.toEqual([]);
  const cuts = listCuts();

  // As long as the layers of that cut still come in, a move is refused.
  const moveMidWay = () => {
    moveTBar({ from: 0, to: 50 });
    return readTbar();
  };
  await expect.poll(moveMidWay).toBe(50);
  toasts.splice(0);
  for (const report of cuts) simulator.sockets.broadcast(report);
  moveTBar({ from: 50, to: 60 });
  await expect.poll(() => readTbar()).toBe(60);
  expect(toasts).toEqual([]);
});

test('a page that opens on a screen mid-way shows it so', async () => {
  await startLiveSwitching({
    prepare({ service }) {
      service.carryOut({
        name: TBAR,
        body: [{ screenGuid: MAIN, percent: 30 }],
        query: new URLSearchParams(),
        headers: {},
      });
    },
  });
  await expect.poll(readPercent).toBe(30);
  expect(useEditorStore.getState()).toMatchObject({ isTBarStart: true, screenBlockList: [{ guid: MAIN }] });
});

test('two screens that rest at different places are moved one after the other, and neither jumps', async () => {
  const { service, readOnAir, readTbar } = await startLiveSwitching({
    prepare({ service }) {
      for (const [screenGuid, percent] of Object.entries({ [MAIN]: 30, [LEFT_WING]: 60 })) {
        service.carryOut({ name: TBAR, body: [{ screenGuid, percent }], query: new URLSearchParams(), headers: {} });
      }
    },
  });
  selectScreensForEdit([MAIN, LEFT_WING]);
  await expect.poll(readPercent).toBe(30);
  moveTBar({ from: 30, to: 40 });
  await expect.poll(() => readTbar()).toBe(40);
  expect(readTbar(LEFT_WING)).toBe(60);
  const held = useEditorStore.getState().screenBlockList.map(({ guid }) => guid);
  expect(held.sort()).toEqual([MAIN, LEFT_WING].sort());
  // The first take is still being confirmed when the other screen has its turn. The handle stays where the hand is.
  service.faults.add({ kind: 'dropReports', endpoint: TBAR, times: 1 });
  moveTBar({ from: 40, to: 100 });
  await expect.poll(readPercent).toBe(60);
  expect(tbarDirectionAtom.get()).toBe(LeverDirection.down);
  moveTBar({ from: 60, to: 0 });
  await untilAtRest();
  expect([readOnAir(), readTbar(), readTbar(LEFT_WING)]).toEqual([PREPARED, 0, 0]);
});

test('a device that goes away in mid-move holds up no other screen, and the move goes on once it is back', async () => {
  const { service, readTbar, toasts } = await startMidWay(40);
  const setOnline = async (online: DeviceOnlineState) => {
    service.cause(B, 'condition', { online });
    await expect.poll(() => readDeviceBaseInfo(B)?.online).toBe(online);
  };
  await setOnline(DeviceOnlineState.offline);
  await chooseScreens([LEFT_WING]);
  expect([await cutScreens(), toasts]).toEqual([true, []]);

  await setOnline(DeviceOnlineState.online);
  expect([moveTBar({ from: 40, to: 50 }), readPercent()]).toEqual(['apart', 0]);
  await chooseScreens([MAIN]);
  expect([readPercent(), moveTBar({ from: 40, to: 0 })]).toEqual([40, 'moved']);
  await expect.poll(readTbar).toBe(0);
});
