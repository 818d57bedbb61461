import type { LightRecord } from '../../../web/veskos/foundation/types/consoleSettings';
import type { ReportedTest } from '../../../web/veskos/foundation/types/consoleTests';

export interface RunningTest {
  sinceMs: number;
  /** The number of the latest start. By it the reports of an earlier one know that they are over. */
  run: number;
  /** How fast the fans are to turn. */
  gear?: number;
}

export interface Drive {
  sinceMs: number;
  uploadSpeed: number;
  downloadSpeed: number;
}

/** What is plugged into a hardware console while the factory tests it, and what is wrong with it. */
export interface ConsoleBench {
  tests: Partial<Record<ReportedTest, RunningTest>>;
  runCount: number;
  /** The USB drives, by the names of their ports. */
  drives: Record<string, Drive>;
  /** The names of the connectors from which a cable leads back into the console. */
  cabled: string[];
  /** Whether a cable joins the two Ethernet ports. */
  isLanLooped: boolean;
  isClosed: boolean;
  /** The keys that were pressed, and how often the smart screen was swiped, since their tests began. */
  keys: number[];
  swipeCount: number;
  /** What fills the console's screens while somebody looks for dead pixels. */
  screenColour?: LightRecord['color'];
  /** By how many per cent a fan turns too fast or too slowly, by its kind and number. */
  fanErrors: Record<string, number>;
  /** The parts that fail the self check. */
  brokenParts: string[];
  /** The number of the multiviewer's picture that is shown. */
  shownSource: number;
  /** The numbers of the multiviewer's pictures that have no signal. */
  darkSources: number[];
}

export interface BenchServiceSections {
  consoleBench: ConsoleBench;
}

/**
 * What can be plugged in: a cable from the genlock output of a device to its genlock input, one between its USB ports,
 * or the source of a timecode.
 */
export const DEVICE_CABLES = ['genlock', 'usb', 'timecode'] as const;
export type DeviceCable = (typeof DEVICE_CABLES)[number];

/** How a step of the test at the front LCD of a device went. It is missing until somebody has taken it. */
export type LcdStep = { isGood?: boolean };

/** A device on the factory's bench. */
export interface BenchSections {
  bench: {
    /** Whether the device runs the factory's test program instead of its own. */
    isTestProgram: boolean;
    /** The status of each part that is not sound, by `nameBoardPart`. */
    boardFaults: Record<string, number>;
    /** The steps of the latest round at the front LCD. */
    lcdSteps: LcdStep[];
    /** What is plugged into connectors that carry no picture. */
    cables: DeviceCable[];
  };
}
