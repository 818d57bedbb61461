import * as v from 'valibot';
import { id } from '../../../web/veskos/api/contract/fields';
import { ConsoleFan } from '../../../web/veskos/foundation/enums/consoleTests';
import { incident } from '../incident';
import { refuse } from '../Refusal';
import { BOARD_PARTS, nameBoardPart } from './boardTests';
import { CONSOLE_KEYS, CONSOLE_PARTS, DRIVE_PORTS, nameFan, SQUARE_PORTS, TIMECODE_OUTPUTS } from './consoleReadings';
import { reportConsoleTests } from './runConsoleTests';
import { type ConsoleBench, DEVICE_CABLES } from './sections';

const drivePort = v.picklist(DRIVE_PORTS.map(([name]) => name));
const speed = v.pipe(v.number(), v.minValue(0));

const withOrWithout = <Entry>(list: readonly Entry[], entry: Entry, isIn: boolean): Entry[] => [
  ...list.filter((other) => other !== entry),
  ...(isIn ? [entry] : []),
];

/** Makes an incident of the console, whatever device is named. The tests that run tell of it at once. */
const onBench = <Schema extends v.GenericSchema>(
  schema: Schema,
  change: (bench: ConsoleBench, details: v.InferOutput<Schema>, nowMs: number) => void,
) =>
  incident(schema, (step, _device, details) => {
    change(step.state.consoleBench, details, step.machine.now());
    reportConsoleTests(step);
  });

export const BENCH_INCIDENTS = {
  /** A USB drive is plugged into a flat port of the console, with its speeds in megabytes a second, or pulled out. */
  usbDrive: onBench(
    v.object({
      port: drivePort,
      isIn: v.boolean(),
      uploadSpeed: v.optional(speed, 90),
      downloadSpeed: v.optional(speed, 110),
    }),
    ({ drives }, { port, isIn, ...speeds }, sinceMs) => {
      if (isIn) drives[port] = { sinceMs, ...speeds };
      else delete drives[port];
    },
  ),

  /** A cable leads a square USB port or an output for timecode back into the console, or is pulled out. */
  benchCable: onBench(
    v.object({ port: v.picklist([...SQUARE_PORTS, ...TIMECODE_OUTPUTS]), isIn: v.boolean() }),
    (bench, { port, isIn }) => {
      bench.cabled = withOrWithout(bench.cabled, port, isIn);
    },
  ),

  /** A cable joins the two Ethernet ports of the console, or is pulled out. */
  lanLoop: onBench(v.object({ isIn: v.boolean() }), (bench, { isIn }) => {
    bench.isLanLooped = isIn;
  }),

  /** Somebody presses these keys of the console, or all that it has. */
  benchKeys: onBench(v.object({ keys: v.optional(v.array(id)) }), (bench, { keys = CONSOLE_KEYS }) => {
    bench.keys = [...new Set([...bench.keys, ...keys])];
  }),

  smartScreenSwipe: onBench(v.object({}), (bench) => {
    bench.swipeCount++;
  }),

  /** The folding screen of the console is closed or opened. */
  hinge: onBench(v.object({ isClosed: v.boolean() }), (bench, { isClosed }) => {
    bench.isClosed = isClosed;
  }),

  /** A fan of the console turns this much faster than it should, or more slowly. */
  fanError: onBench(
    v.object({ kind: v.enum(ConsoleFan), index: id, perCent: v.number() }),
    (bench, { kind, index, perCent }) => {
      bench.fanErrors[nameFan(kind, index)] = perCent;
    },
  ),

  /** A part of the console fails its self check, or is repaired. */
  consolePart: onBench(
    v.object({ part: v.picklist(CONSOLE_PARTS), isBroken: v.boolean() }),
    (bench, { part, isBroken }) => {
      bench.brokenParts = withOrWithout(bench.brokenParts, part, isBroken);
    },
  ),

  /** A picture of the multiviewer gets a signal or loses it. */
  mvrSignal: onBench(v.object({ index: id, isThere: v.boolean() }), (bench, { index, isThere }) => {
    bench.darkSources = withOrWithout(bench.darkSources, index, !isThere);
  }),

  /** Somebody takes a step of the test at the front LCD of the device. */
  lcdStep: incident(v.object({ step: id, isGood: v.boolean() }), (_step, { bench }, { step, isGood }) => {
    bench.lcdSteps[step - 1] ?? refuse('the LCD shows no such step');
    bench.lcdSteps[step - 1] = { isGood };
  }),

  /**
   * A part of the boards fails with this status, or is repaired with 0. Its place is a slot, an interface or a number.
   */
  boardPart: incident(
    v.object({ part: v.picklist(BOARD_PARTS), place: v.optional(id, 0), status: id }),
    (_step, { bench }, { part, place, status }) => {
      bench.boardFaults[nameBoardPart(part, place)] = status;
    },
  ),

  /** A cable of the test bench leads from the device and back into it, or is pulled out. */
  deviceCable: incident(
    v.object({ cable: v.picklist(DEVICE_CABLES), isIn: v.boolean() }),
    (_step, { bench }, { cable, isIn }) => {
      bench.cables = withOrWithout(bench.cables, cable, isIn);
    },
  ),

  /** The device gets the factory's test program or its own. */
  testProgram: incident(v.object({ isOn: v.boolean() }), (_step, { bench }, { isOn }) => {
    bench.isTestProgram = isOn;
  }),
};
