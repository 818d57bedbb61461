/*
 * Turns the state of the console's bench into the reading that a running test reports. Nothing
 * here keeps a timer: readers compare the clock with the moment a test began or a drive went in,
 * so the same bench reads differently later on. The lists of ports, parts and keys also define
 * what the incidents accept, and both sides must use the same names.
 */
import { ConsoleFan } from '../../../web/veskos/foundation/enums/consoleTests';
import { ConsoleDeviceModel } from '../../../web/veskos/foundation/enums/deskConfig';
import { MachineTestState, UsbLinkState, UsbPosition } from '../../../web/veskos/foundation/enums/diagnostics';
import { ProductionTestItem as Item } from '../../../web/veskos/foundation/enums/productionTests';
import { OnOff } from '../../../web/veskos/foundation/enums/screen';
import type { ConsoleReading, FanReading, ReportedTest } from '../../../web/veskos/foundation/types/consoleTests';
import { createDefaultLayout, listKeyNumbers } from '../desk/defaultLayouts';
import type { Step } from '../transact';
import type { ConsoleBench, RunningTest } from './sections';

/** The flat USB ports, which take drives. */
export const DRIVE_PORTS: readonly (readonly [name: string, position: UsbPosition])[] = [
  ['USB-1', UsbPosition.front],
  ['USB-2', UsbPosition.front],
  ['USB 1', UsbPosition.back],
  ['USB 2', UsbPosition.back],
  ['USB 3', UsbPosition.back],
  ['USB 4', UsbPosition.back],
];
export const SQUARE_PORTS = ['MIDI DEVICE', 'USB 5'] as const;
/**
 * Cables in these outputs and in the square USB ports are kept in one list, so no name may occur
 * in both.
 */
export const TIMECODE_OUTPUTS = ['LTC-OUT 1', 'LTC-OUT 2', 'MTC-OUT'] as const;
export const CONSOLE_PARTS = ['FPGA', 'MCU', 'DDR', 'EMMC', 'MIDI'] as const;

/** The speed of each fan for each step of the gear, in turns a minute. */
const SPEED_PER_GEAR: Record<ConsoleFan, number> = { [ConsoleFan.fpga]: 1100, [ConsoleFan.mcu]: 900 };
/**
 * Readings list the fans in this order. The index counts within a kind, from 1.
 */
const FANS: readonly (readonly [kind: ConsoleFan, index: number])[] = [
  [ConsoleFan.fpga, 1],
  [ConsoleFan.mcu, 1],
  [ConsoleFan.mcu, 2],
];

/** How long it takes to read and write a drive, and to send data through the loop of the two Ethernet ports. */
const SPEED_TEST_MS = 3000;
const LAN_TEST_MS = 2000;

/** How long the display of each key is lit in its test, one after another. */
const KEY_MS = 100;

/** The keys that a console can light. Their numbers differ by model, so this console has those of every model. */
export const CONSOLE_KEYS: readonly number[] = [
  ...new Set([ConsoleDeviceModel.orlan, ConsoleDeviceModel.orlanpro].flatMap(listKeys)),
].toSorted((a, b) => a - b);

/**
 * This must stay a function declaration: CONSOLE_KEYS above calls it while the module loads, when
 * a const down here would not be set yet.
 */
function listKeys(model: ConsoleDeviceModel): number[] {
  return createDefaultLayout(model).areaList.flatMap((area) => listKeyNumbers(model, area));
}

/**
 * The key under which an incident stores the error of a fan and its reader finds it, such as
 * "mcu2".
 */
export const nameFan = (kind: ConsoleFan, index: number) => `${ConsoleFan[kind]}${index}`;

const toLink = (isLinked: boolean) => (isLinked ? UsbLinkState.link : UsbLinkState.noLink);
const toVerdict = (isGood: boolean) => (isGood ? MachineTestState.pass : MachineTestState.fail);

/**
 * Readers leave out operationType, which readConsoleTest adds for all of them.
 */
type Read<Test extends ReportedTest> = (
  bench: ConsoleBench,
  running: RunningTest,
  nowMs: number,
) => Omit<ConsoleReading<Test>, 'operationType'>;

/**
 * The type demands a reader for each reported test, and isReportedTest takes the keys of this
 * table as the list of such tests.
 */
const READERS: { [Test in ReportedTest]: Read<Test> } = {
  [Item.startConsole]: ({ isClosed }) => ({ isClosed: isClosed ? OnOff.on : OnOff.off }),

  [Item.usb_plug]: ({ drives }) => ({
    ports: DRIVE_PORTS.map(([name, position]) => ({ name, position, linkState: toLink(name in drives) })),
  }),

  [Item.usb_read_write]: ({ drives }, { sinceMs }, nowMs) => ({
    ports: DRIVE_PORTS.map(([name, position]) => {
      const drive = drives[name];
      // The time runs from the later of two moments. With a test begun at 0 and a drive put in at
      // 1000, speeds appear at 4000; a drive that was in before counts from the start of the test.
      const isMeasured = drive && nowMs >= Math.max(sinceMs, drive.sinceMs) + SPEED_TEST_MS;
      // When there is nothing measured this is false or undefined, and spreading it below adds no
      // fields.
      const speeds = isMeasured && { uploadSpeed: drive.uploadSpeed, downloadSpeed: drive.downloadSpeed };
      return { name, position, linkState: toLink(drive !== undefined), ...speeds };
    }),
  }),

  [Item.usb_test]: ({ cabled }) => ({ ports: readCables(SQUARE_PORTS, cabled) }),
  [Item.ltc_mtc]: ({ cabled }) => ({ ports: readCables(TIMECODE_OUTPUTS, cabled) }),

  [Item.newwork_link]: ({ isLanLooped }, { sinceMs }, nowMs) => ({
    state: nowMs < sinceMs + LAN_TEST_MS ? MachineTestState.testing : toVerdict(isLanLooped),
  }),

  [Item.keyboard]: ({ keys }) => ({ keys }),

  [Item.physical_key](_bench, { sinceMs }, nowMs) {
    // The first key is lit at once: after 0 ms there is one, after 250 ms there are three. The
    // slice stops at the last key, so the round stays over however late it is read.
    const keys = CONSOLE_KEYS.slice(0, Math.floor((nowMs - sinceMs) / KEY_MS) + 1);
    return { keys, isRoundOver: keys.length === CONSOLE_KEYS.length ? OnOff.on : OnOff.off };
  },

  [Item.interface_test]: ({ swipeCount }) => ({ swipeCount }),

  // The gear is 1 unless the running test names another.
  [Item.fans_test]: ({ fanErrors }, { gear = 1 }) => ({
    gear,
    fans: FANS.map(([kind, index]): FanReading => {
      const standardSpeed = SPEED_PER_GEAR[kind] * gear;
      // The error is in per cent, and a fan without an entry turns as it should. At -20, a
      // standard speed of 2700 gives 2160.
      const error = fanErrors[nameFan(kind, index)] ?? 0;
      return {
        kind,
        index,
        standardSpeed,
        temperature: 45 - gear,
        speed: Math.round(standardSpeed * (1 + error / 100)),
      };
    }),
  }),

  [Item.device_self_check]: ({ brokenParts }) => ({
    items: CONSOLE_PARTS.map((name) => ({ name, state: toVerdict(!brokenParts.includes(name)) })),
  }),
};

/**
 * Being a const below READERS is fine, because readers run only after the module has loaded.
 */
const readCables = (names: readonly string[], cabled: readonly string[]) =>
  names.map((name) => ({ name, linkState: toLink(cabled.includes(name)) }));

/**
 * Takes any value, since the test comes from outside. Object.hasOwn keeps inherited names such as
 * "toString" from passing as a test.
 */
export const isReportedTest = (test: unknown): test is ReportedTest => Object.hasOwn(READERS, String(test));

/** What the console says of a test that runs. */
export function readConsoleTest({ state: { consoleBench }, machine }: Step, test: ReportedTest) {
  // Without an entry the test is not running, and the result is undefined instead of a reading.
  const running = consoleBench.tests[test];
  return running && { operationType: test, ...READERS[test](consoleBench, running, machine.now()) };
}
