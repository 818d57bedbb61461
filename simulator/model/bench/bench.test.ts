/*
 * Plays the tests of the console and of the front LCD against the model's own clock. A test is
 * started by a request, time is moved on by hand, and the last report within that time is what
 * gets checked. Incidents change the bench in between, and the times add up from one reading to
 * the next.
 */
import { expect, test } from 'vitest';
import { startModel } from '../../../tests/support/modelBench';
import { ProductionTestCommand } from '../../../web/veskos/foundation/enums/consoleSettings';
import { ConsoleFan } from '../../../web/veskos/foundation/enums/consoleTests';
import { MachineTestState } from '../../../web/veskos/foundation/enums/diagnostics';
import { ProductionTestItem as Item } from '../../../web/veskos/foundation/enums/productionTests';
import { DeviceReportTag } from '../../../web/veskos/foundation/enums/reportTags';
import type { ConsoleReading, ReportedTest } from '../../../web/veskos/foundation/types/consoleTests';
import type { IncidentDetails, IncidentName } from '../incidents';

const SN = 'SIM30006A';
const { start, stop } = ProductionTestCommand;

/** The console with one of its tests running. */
function startTest<Test extends ReportedTest>(operationType: Test, notice = {}) {
  const model = startModel();
  const notify = (action: ProductionTestCommand) =>
    model.send('PUT vexhub/video-station/agingtest/notify', { body: { action, operationType, ...notice } });
  // The test starts before the helper returns, so the times in a test count from here.
  notify(start);
  // Moves the clock on by this much, not to this moment. It gives undefined if no report of a
  // console test came in that time.
  function readAfter(ms: number): ConsoleReading<Test> | undefined {
    const reports = model.advance(ms).filter(({ tag }) => tag === DeviceReportTag.productionProtocolTag);
    return reports.at(-1)?.body as ConsoleReading<Test> | undefined;
  }
  return { ...model, notify, readAfter };
}

/**
 * Causes the incidents in order and returns the reports of the last one.
 */
const causeAll = <Name extends IncidentName>(
  { cause }: ReturnType<typeof startModel>,
  name: Name,
  list: readonly IncidentDetails<Name>[],
) => list.map((details) => cause(SN, name, details)).at(-1);

test('a drive is told at once, and its speeds once they are measured; a test that has ended tells nothing', () => {
  const bench = startTest(Item.usb_read_write);
  expect(bench.readAfter(1000)?.ports[0]).toEqual({ name: 'USB-1', position: 0, linkState: 0 });
  // The drive goes in at 1000 ms and takes 3000 ms to measure, so its speeds are due at 4000 ms.
  // The readings below end at 3000 ms and at 4500 ms.
  const [report] = bench.cause(SN, 'usbDrive', { port: 'USB-1', isIn: true, uploadSpeed: 12 });
  // The empty objects fix the number of ports at six without checking the rest.
  expect(report?.body).toMatchObject({ ports: [{ linkState: 1 }, { linkState: 0 }, {}, {}, {}, {}] });
  expect(bench.readAfter(2000)?.ports[0]).not.toHaveProperty('uploadSpeed');
  // The download speed was not given above, so it is the incident's default of 110.
  expect(bench.readAfter(1500)?.ports[0]).toMatchObject({ uploadSpeed: 12, downloadSpeed: 110 });

  bench.notify(stop);
  expect(bench.readAfter(5000)).toBeUndefined();
});

test.for([
  [true, MachineTestState.pass],
  [false, MachineTestState.fail],
] as const)('with the Ethernet loop in: %s, the ports are judged after a while', ([isIn, state]) => {
  const bench = startTest(Item.newwork_link);
  bench.cause(SN, 'lanLoop', { isIn });
  // The loop is judged 2000 ms after the start. This reading ends at 1000 ms and the next at 2500
  // ms.
  expect(bench.readAfter(1000)).toMatchObject({ state: MachineTestState.testing });
  expect(bench.readAfter(1500)).toMatchObject({ state });
});

test('the displays of the keys light up one by one, until the round is over', () => {
  const { readAfter, notify } = startTest(Item.physical_key);
  const [first, second] = [readAfter(1000), readAfter(1000)];
  // One more display lights up every 100 ms, which makes ten more in a second.
  expect([second?.keys.length, second?.isRoundOver]).toEqual([(first?.keys.length ?? 0) + 10, 0]);
  expect(readAfter(30_000)?.isRoundOver).toBe(1);
  // Starting again begins a new round, so the keys count from the first once more.
  notify(start);
  expect(readAfter(500)?.isRoundOver).toBe(0);
});

test('fans turn as their gear says, unless one is broken, and keys count from the start of their test', () => {
  const fans = startTest(Item.fans_test, { gear: 3 });
  fans.cause(SN, 'fanError', { kind: ConsoleFan.mcu, index: 2, perCent: -20 });
  // At gear 3 the first fan should turn at 3 × 1100 and the others at 3 × 900. Twenty per cent
  // less than 2700 is 2160.
  expect(fans.readAfter(500)).toMatchObject({
    gear: 3,
    fans: [{ speed: 3300, standardSpeed: 3300 }, { speed: 2700 }, { speed: 2160, standardSpeed: 2700 }],
  });

  const keys = startTest(Item.keyboard);
  // Key 3 is pressed twice but is listed once.
  causeAll(keys, 'benchKeys', [{ keys: [3] }, { keys: [3, 7] }]);
  expect(keys.readAfter(500)).toMatchObject({ keys: [3, 7] });
  keys.notify(start);
  expect(keys.readAfter(500)).toMatchObject({ keys: [] });
});

test('a round at the front LCD goes on as its steps are taken', () => {
  const { send, cause } = startModel();
  const ask = (action?: ProductionTestCommand) => send('POST node/lcd-test', { sn: SN, body: { action } }).data;
  // Before a round starts there is no step to take, so the incident is refused.
  expect(() => cause(SN, 'lcdStep', { step: 1, isGood: true })).toThrow();
  const { testing, pass, fail } = MachineTestState;
  expect(ask(start)).toEqual({ steps: [testing, testing, testing, testing] });
  cause(SN, 'lcdStep', { step: 1, isGood: true });
  cause(SN, 'lcdStep', { step: 3, isGood: false });
  // Asking without an action leaves the round as it is. Steps count from 1, so steps 1 and 3 are
  // the first and third entries.
  expect(ask()).toEqual({ steps: [pass, testing, fail, testing] });
});
