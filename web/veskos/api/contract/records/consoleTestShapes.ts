import { isRecord } from '../../../../common/isRecord';
import type { ConsoleFan } from '../../../foundation/enums/consoleTests';
import type { UsbLinkState, UsbPosition } from '../../../foundation/enums/diagnostics';
import { ProductionTestItem as Item } from '../../../foundation/enums/productionTests';
import type { OnOff } from '../../../foundation/enums/screen';
import type { ConsoleReading, ReportedTest } from '../../../foundation/types/consoleTests';
import { choiceOf, ID, type Shape, shapeOf } from './shape';

/** A connector, with the device that was found at its other end. */
export const CABLE = shapeOf({ name: '', linkState: 0 as UsbLinkState });
export const DRIVE = shapeOf({ name: '', linkState: 0 as UsbLinkState, position: 0 as UsbPosition });
export const FAN = shapeOf({
  kind: 0 as ConsoleFan,
  /** The fan's number among those of its kind, from 1. */
  index: 0,
  /** The speed in revolutions a minute, like all speeds of fans. */
  speed: 0,
  /** The speed of a working fan at this level. */
  standardSpeed: 0,
  /** The temperature in degrees Celsius. */
  temperature: 0,
});

const SHAPES: { readonly [Test in ReportedTest]: Shape<ConsoleReading<Test>> } = {
  [Item.startConsole]: shapeOf({ operationType: Item.startConsole, isClosed: 0 }),
  [Item.usb_plug]: shapeOf({ operationType: Item.usb_plug, ports: [DRIVE] }),
  [Item.usb_read_write]: shapeOf({ operationType: Item.usb_read_write, ports: [DRIVE] }),
  [Item.usb_test]: shapeOf({ operationType: Item.usb_test, ports: [CABLE] }),
  [Item.newwork_link]: shapeOf({ operationType: Item.newwork_link, state: 0 }),
  [Item.keyboard]: shapeOf({ operationType: Item.keyboard, keys: [ID] }),
  [Item.ltc_mtc]: shapeOf({ operationType: Item.ltc_mtc, ports: [CABLE] }),
  [Item.physical_key]: shapeOf({ operationType: Item.physical_key, keys: [ID], isRoundOver: 0 }),
  [Item.interface_test]: shapeOf({ operationType: Item.interface_test, swipeCount: 0 }),
  [Item.fans_test]: shapeOf({ operationType: Item.fans_test, gear: 0, fans: [FAN] }),
  [Item.device_self_check]: shapeOf({ operationType: Item.device_self_check, items: [{ name: '', state: 0 }] }),
};

const OTHER_READING: Shape<{ operationType: number }> = shapeOf({ operationType: 0 });

/** What the console reports of a test. Which fields it has depends on the number of the test, and that may be 0. */
export const CONSOLE_READING = choiceOf<object>((reading) => {
  const test = isRecord(reading) ? Number(reading.operationType ?? Item.startConsole) : undefined;
  return (SHAPES[test as ReportedTest] ?? OTHER_READING) as Shape<object>;
});

/** A picture that the multiviewer of the console can show. */
export const MVR_SOURCE = shapeOf({
  index: 0,
  name: '',
  /** The timing of the picture. It is empty without a signal. */
  timing: '',
  isShown: 0 as OnOff,
});
