// The answers of a device while the factory tests its boards. The `testKey` of the request names the test.
import type { MachineTestState } from '../enums/diagnostics';
import type { OnOff } from '../enums/screen';

/** The state of a line between two cards. A status of 0 means that it works. */
export interface LineReading {
  slotId: number;
  status: number;
}

export interface BoardReadings {
  /** Whether the device runs the factory's test program. */
  deviceMode: { mode: OnOff };
  modeChange: { state: MachineTestState };
  linkStatus: { interfaces: { interfaceId: number; state: MachineTestState }[] };
  testCommunicationStatus: {
    ddr: LineReading[];
    /** The lines from an input card to the backplane, where each ends in a slot of its own. */
    lvds: { inputSlotId: number; backSlotId: number; status: number }[];
    sgmii: (LineReading & { isBackplane: OnOff; channel: number })[];
  };
  /** The speed of each fan at each of its levels. */
  fanDetection: { fans: { index: number; stepIndex: number; speed: number; standardSpeed: number }[] };
  emmcLifeTest: { state: MachineTestState; usedPercent: number };
  videoLinkDetection: { links: { slotId: number; state: MachineTestState }[] };
  cxpLinkDetection: { state: MachineTestState };
  boardSelfCheck: { items: { index: number; name: string; state: MachineTestState }[] };
  /** The state of the ageing test, which the device runs by itself. */
  aging: { state: MachineTestState };
}

export type BoardTestKey = keyof BoardReadings;
