// What a hardware console reports of itself while the factory tests it. The number of a test says which reading it is.
import type { ConsoleFan } from '../enums/consoleTests';
import type { MachineTestState, UsbLinkState, UsbPosition } from '../enums/diagnostics';
import type { ProductionTestItem as Item } from '../enums/productionTests';
import type { OnOff } from '../enums/screen';

/** A connector, with what was found at its other end. */
export interface CableReading {
  name: string;
  linkState: UsbLinkState;
}

export interface DriveReading extends CableReading {
  position: UsbPosition;
}

export interface DriveSpeedReading extends DriveReading {
  /** In megabytes a second. Both are missing until they have been measured. */
  uploadSpeed?: number;
  downloadSpeed?: number;
}

export interface FanReading {
  kind: ConsoleFan;
  /** Its number among the fans of its kind, from 1. */
  index: number;
  /** In turns a minute, as all speeds of fans. */
  speed: number;
  /** How fast it turns in this gear when it is sound. */
  standardSpeed: number;
  /** In degrees Celsius. */
  temperature: number;
}

interface Readings {
  /** The console itself, which has no number of its own for its hinge. */
  [Item.startConsole]: { isClosed: OnOff };
  [Item.usb_plug]: { ports: DriveReading[] };
  [Item.usb_read_write]: { ports: DriveSpeedReading[] };
  [Item.usb_test]: { ports: CableReading[] };
  [Item.newwork_link]: { state: MachineTestState };
  /** The numbers of all keys that were pressed since the test began. */
  [Item.keyboard]: { keys: number[] };
  [Item.ltc_mtc]: { ports: CableReading[] };
  /** The numbers of the keys whose displays are lit. A round is over when the last one is. */
  [Item.physical_key]: { keys: number[]; isRoundOver: OnOff };
  /** How often the smart screen was swiped since the test began. */
  [Item.interface_test]: { swipeCount: number };
  [Item.fans_test]: { gear: number; fans: FanReading[] };
  [Item.device_self_check]: { items: { name: string; state: MachineTestState }[] };
}

/** The tests of which the console reports something. */
export type ReportedTest = keyof Readings;

export type ConsoleReading<Test extends ReportedTest = ReportedTest> = { operationType: Test } & Readings[Test];

/** A picture that the multiviewer of the console can show. */
export interface MvrSource {
  index: number;
  name: string;
  /** Empty without a signal. */
  timing: string;
  isShown: OnOff;
}
