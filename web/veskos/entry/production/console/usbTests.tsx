/*
 * Runs three tests of USB ports, which all start on the console and follow its readings through
 * `followPorts`. They differ in what ends them: two finish once `areAllLinked` accepts the ports,
 * while the read and write test goes on measuring and leaves the verdict to the operator. Each
 * reading goes to `run.show` first, and the views draw the port lists from it.
 */
import { UsbPosition } from '../../../foundation/enums/diagnostics';
import { ProductionTestItem as Item } from '../../../foundation/enums/productionTests';
import type { MessageId } from '../../../foundation/messages/lookup';
import type {
  CableReading,
  ConsoleReading,
  DriveReading,
  DriveSpeedReading,
  ReportedTest,
} from '../../../foundation/types/consoleTests';
import { productionTest, type TestRun } from '../runner/productionTest';
import { useProductionText } from '../runner/productionText';
import { openConsoleTest } from './openConsoleTest';
import { areAllLinked, PortList } from './PortList';

type UsbTest = Item.usb_plug | Item.usb_read_write | Item.usb_test;

/** Shows the ports until `isEnough`. A console that says nothing of them has an error of its own. */
async function followPorts<Test extends UsbTest & ReportedTest>(
  run: TestRun<ConsoleReading<Test>>,
  test: Test,
  isEnough: (ports: readonly CableReading[]) => boolean,
): Promise<void> {
  // Covers the start and the wait for the first reading, but not failures that come later while
  // following. The error is thrown on, so the log entry does not keep the test from failing.
  const follow = await openConsoleTest(run, test).catch((error: unknown) => {
    run.log('production-usb-protocol-exception');
    throw error;
  });
  // No limit is given here, as the operator needs time to plug things in.
  await run.until(follow, (reading) => {
    run.show(reading);
    return isEnough(reading.ports);
  });
}

/**
 * Compares with `undefined` so that a speed of 0 still counts as measured. One speed alone is not
 * enough.
 */
const isMeasured = ({ uploadSpeed, downloadSpeed }: Partial<DriveSpeedReading>) =>
  uploadSpeed !== undefined && downloadSpeed !== undefined;

/**
 * Sets the order of the lists. A port whose position is not named here would not be drawn by
 * `DrivePorts`.
 */
const PANELS: readonly (readonly [position: UsbPosition, titleId: MessageId])[] = [
  [UsbPosition.front, 'production-usb-front-panel'],
  [UsbPosition.back, 'production-usb-rear-panel'],
];

function DrivePorts({ state }: { state: { ports: readonly (DriveReading & DriveSpeedReading)[] } | undefined }) {
  const format = useProductionText();
  const renderSpeeds = ({ uploadSpeed, downloadSpeed }: DriveSpeedReading) =>
    uploadSpeed !== undefined &&
    downloadSpeed !== undefined && (
      <span className="speeds">
        {format({ id: 'production-usb-upload' })} {uploadSpeed} MB/s · {format({ id: 'production-usb-download' })}{' '}
        {downloadSpeed} MB/s
      </span>
    );
  return PANELS.map(([position, titleId]) => {
    // Before the first reading there is no state, which gives an empty list for both panels.
    const ports = state?.ports.filter((port) => port.position === position) ?? [];
    // A panel without ports yields `false`, which React does not draw, so no title stands over an
    // empty list.
    return ports.length > 0 && <PortList key={position} titleId={titleId} ports={ports} renderMore={renderSpeeds} />;
  });
}

export const usbPlugTest = productionTest<ConsoleReading<Item.usb_plug>>({
  key: 'usb_plug',
  titleId: 'production-test-usb-type-a-plug',
  stepIds: ['production-usb-plug-desc-step1', 'production-usb-plug-desc-step2', 'production-usb-plug-desc-step3'],
  startId: 'production-usb-plug-test-start',
  passId: 'production-usb-plug-test-pass',
  failId: 'production-usb-plug-test-fail',
  judge: 'test',
  waitsForOperator: true,
  run: (run) => followPorts(run, Item.usb_plug, areAllLinked),
  Live: DrivePorts,
});

export const usbReadWriteTest = productionTest<ConsoleReading<Item.usb_read_write>>({
  key: 'usb_read_write',
  titleId: 'production-test-usb-type-a-read-write',
  stepIds: ['production-usb-read-write-step1', 'production-usb-read-write-step2', 'production-usb-read-write-step3'],
  startId: 'production-usb-read-write-test-start',
  passId: 'production-usb-read-write-test-pass',
  failId: 'production-usb-read-write-test-fail',
  judge: 'operator',
  waitsForOperator: true,
  // The check runs for every reading, so `askForVerdict` is called again with each one that holds
  // a measured drive, not just with the first.
  run: (run) =>
    followPorts(run, Item.usb_read_write, (ports) => {
      // There is nothing to compare before a drive has been measured. The next ones are measured while the operator
      // judges.
      if (ports.some(isMeasured)) run.askForVerdict();
      // Never enough, so the ports are followed and shown until the run is ended from outside this
      // check.
      return false;
    }),
  Live: DrivePorts,
});

/** The test of the square USB ports, which lead back into flat ones. */
export const usbSquareTest = productionTest<ConsoleReading<Item.usb_test>>({
  key: 'usb_test',
  titleId: 'production-test-usb-type-b',
  stepIds: ['production-usb-desc-step1', 'production-usb-desc-step2', 'production-usb-desc-step3'],
  startId: 'production-usb-test-start',
  passId: 'production-usb-test-pass',
  failId: 'production-usb-test-fail',
  judge: 'test',
  waitsForOperator: true,
  cables: 2,
  run: (run) => followPorts(run, Item.usb_test, areAllLinked),
  // These ports are drawn as one list, without panels or speeds.
  Live: ({ state }) => state && <PortList ports={state.ports} />,
});
