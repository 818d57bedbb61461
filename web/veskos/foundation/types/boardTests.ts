// What a device answers while the factory tests its boards. The `testKey` of the request says which test it is.
import type { MachineTestState } from '../enums/diagnostics';
import type { OnOff } from '../enums/screen';

/** A status of 0 is a sound line. */
export interface LineReading {
  slotId: number;
  status: number;
}

export interface BoardReadings {
  /** On while the device runs the factory's test program. */
  deviceMode: { mode: OnOff };
  modeChange: { state: MachineTestState };
  linkStatus: { interfaces: { interfaceId: number; state: MachineTestState }[] };
  testCommunicationStatus: {
    ddr: LineReading[];
    /** From an input card to the backplane, where the line ends in a slot of its own. */
    lvds: { inputSlotId: number; backSlotId: number; status: number }[];
    sgmii: (LineReading & { isBackplane: OnOff; channel: number })[];
  };
  /** The speed of each fan in each of its gears. */
  fanDetection: { fans: { index: number; stepIndex: number; speed: number; standardSpeed: number }[] };
  emmcLifeTest: { state: MachineTestState; usedPercent: number };
  videoLinkDetection: { links: { slotId: number; state: MachineTestState }[] };
  cxpLinkDetection: { state: MachineTestState };
  boardSelfCheck: { items: { index: number; name: string; state: MachineTestState }[] };
  /** The device ages itself while the tool watches it. */
  aging: { state: MachineTestState };
}

export type BoardTestKey = keyof BoardReadings;
