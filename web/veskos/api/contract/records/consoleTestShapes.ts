import { isRecord } from '../../../../common/isRecord';
import { ProductionTestItem as Item } from '../../../foundation/enums/productionTests';
import type {
  CableReading,
  ConsoleReading,
  DriveReading,
  FanReading,
  MvrSource,
  ReportedTest,
} from '../../../foundation/types/consoleTests';
import { choiceOf, ID, type Shape, shapeOf } from './shape';

const CABLE = shapeOf<CableReading>({ name: '', linkState: 0 });
const DRIVE = shapeOf<DriveReading>({ name: '', linkState: 0, position: 0 });
const FAN = shapeOf<FanReading>({ kind: 0, index: 0, speed: 0, standardSpeed: 0, temperature: 0 });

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

const OTHER_READING = shapeOf<{ operationType: number }>({ operationType: 0 });

/** What the console reports of a test. Which fields it has depends on the number of the test, and that may be 0. */
export const CONSOLE_READING = choiceOf<object>((reading) => {
  const test = isRecord(reading) ? Number(reading.operationType ?? Item.startConsole) : undefined;
  return (SHAPES[test as ReportedTest] ?? OTHER_READING) as Shape<object>;
});

export const MVR_SOURCE = shapeOf<MvrSource>({ index: 0, name: '', timing: '', isShown: 0 });
