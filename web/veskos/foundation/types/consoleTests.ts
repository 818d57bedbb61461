// The values that a hardware console reports while the factory tests it, by the number of the test.
import type { ConsoleFan } from '../enums/consoleTests';
import type { MachineTestState, UsbLinkState, UsbPosition } from '../enums/diagnostics';
import type { ProductionTestItem as Item } from '../enums/productionTests';
import type { OnOff } from '../enums/screen';

/** A connector, with the device that was found at its other end. */
export interface CableReading {
  name: string;
  linkState: UsbLinkState;
}

export interface DriveReading extends CableReading {
  position: UsbPosition;
}

export interface DriveSpeedReading extends DriveReading {
  /** The upload speed in megabytes a second. It and the download speed are missing until they have been measured. */
  uploadSpeed?: number;
  downloadSpeed?: number;
}

export interface FanReading {
  kind: ConsoleFan;
  /** The fan's number among those of its kind, from 1. */
  index: number;
  /** The speed in revolutions a minute, like all speeds of fans. */
  speed: number;
  /** The speed of a working fan at this level. */
  standardSpeed: number;
  /** The temperature in degrees Celsius. */
  temperature: number;
}

interface Readings {
  /** The state of the console's hinge, which is reported under the number of the start. */
  [Item.startConsole]: { isClosed: OnOff };
  [Item.usb_plug]: { ports: DriveReading[] };
  [Item.usb_read_write]: { ports: DriveSpeedReading[] };
  [Item.usb_test]: { ports: CableReading[] };
  [Item.newwork_link]: { state: MachineTestState };
  /** The numbers of all keys that were pressed since the test began. */
  [Item.keyboard]: { keys: number[] };
  [Item.ltc_mtc]: { ports: CableReading[] };
  /** The numbers of the keys whose displays are lit. A round is over when the last key is lit. */
  [Item.physical_key]: { keys: number[]; isRoundOver: OnOff };
  /** How often the smart screen was swiped since the test began. */
  [Item.interface_test]: { swipeCount: number };
  [Item.fans_test]: { gear: number; fans: FanReading[] };
  [Item.device_self_check]: { items: { name: string; state: MachineTestState }[] };
}

/** The tests for which the console reports values. */
export type ReportedTest = keyof Readings;

export type ConsoleReading<Test extends ReportedTest = ReportedTest> = { operationType: Test } & Readings[Test];

/** A picture that the multiviewer of the console can show. */
export interface MvrSource {
  index: number;
  name: string;
  /** The timing of the picture. It is empty without a signal. */
  timing: string;
  isShown: OnOff;
}
