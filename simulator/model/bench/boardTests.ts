/*
 * Works out what a device answers to each of the factory's board tests. Faults are kept in the
 * bench of the device as a status under the name of a part and its place, and a missing entry
 * means that the part works. The incident that breaks a part writes under the same name that the
 * tests read, and runFactoryTest picks the test by its key.
 */
import { ProductionTestCommand } from '../../../web/veskos/foundation/enums/consoleSettings';
import { MachineTestState } from '../../../web/veskos/foundation/enums/diagnostics';
import { OnOff } from '../../../web/veskos/foundation/enums/screen';
import type { BoardReadings, BoardTestKey } from '../../../web/veskos/foundation/types/boardTests';
import { isInput } from '../interfaces/lookups';
import { isPresent } from '../nodes/lookups';
import type { DeviceState } from '../state';

/** The parts of a device's boards that can fail. Each has a place: a slot, an interface or a number. */
export const BOARD_PARTS = [
  'ddr',
  'lvds',
  'sgmii',
  'emmc',
  'fan',
  'videoLink',
  'cxpLink',
  'chip',
  'connector',
] as const;

export type BoardPart = (typeof BOARD_PARTS)[number];

/**
 * Reader and writer of boardFaults must both build the key here. DDR in slot 3 becomes "ddr 3".
 */
export const nameBoardPart = (part: BoardPart, place: number) => `${part} ${place}`;

/**
 * The place of a chip is its position counted from 1, so a fault of the MCU is "chip 2".
 */
const CHIPS = ['FPGA', 'MCU', 'Flash', 'RTC'];
const FAN_COUNT = 4;
/** The standard speed of a fan in each gear. */
const FAN_SPEEDS = [1500, 3000, 4500];
/** At which share of its speed a broken fan turns. */
const BROKEN_FAN = 0.5;
const SGMII_CHANNELS = 2;
const [NEW_EMMC_PERCENT, WORN_EMMC_PERCENT] = [10, 95];

const { pass, fail } = MachineTestState;

/**
 * The mapped type demands a function for each key, with the readings that belong to it.
 */
type BoardTests = { [Key in BoardTestKey]: (device: DeviceState, action: unknown) => BoardReadings[Key] };

const statusOf = ({ bench }: DeviceState, part: BoardPart, place: number) =>
  bench.boardFaults[nameBoardPart(part, place)] ?? 0;

/**
 * Parts without a place of their own use 0, which is also the default of the incident.
 */
const judge = (device: DeviceState, part: BoardPart, place = 0) => (statusOf(device, part, place) === 0 ? pass : fail);

const listSlots = ({ subcardList }: DeviceState) => subcardList.filter(isPresent).map(({ slotId }) => slotId);

/**
 * Keeps the order of the cards and drops those without any input.
 */
const listInputSlots = (device: DeviceState) =>
  listSlots(device).filter((slotId) => device.interfaceList.some((one) => one.slotId === slotId && isInput(one)));

export const BOARD_TESTS: BoardTests = {
  deviceMode: ({ bench }) => ({ mode: bench.isTestProgram ? OnOff.on : OnOff.off }),
  // Unlike the other tests, this one writes to the device. Any action but start ends the test
  // program.
  modeChange({ bench }, action) {
    bench.isTestProgram = action === ProductionTestCommand.start;
    return { state: pass };
  },
  linkStatus: (device) => ({
    interfaces: device.interfaceList.map(({ interfaceId }) => ({
      interfaceId,
      state: judge(device, 'connector', interfaceId),
    })),
  }),
  // Here backSlotId is the position among the input slots: inputs in slots 2 and 5 get 0 and 1.
  // Both SGMII channels of a slot share one fault, so they fail together.
  testCommunicationStatus: (device) => ({
    ddr: listSlots(device).map((slotId) => ({ slotId, status: statusOf(device, 'ddr', slotId) })),
    lvds: listInputSlots(device).map((slotId, at) => ({
      inputSlotId: slotId,
      backSlotId: at,
      status: statusOf(device, 'lvds', slotId),
    })),
    sgmii: listSlots(device).flatMap((slotId) =>
      Array.from({ length: SGMII_CHANNELS }, (_, channel) => ({
        isBackplane: channel ? OnOff.on : OnOff.off,
        slotId,
        channel,
        status: statusOf(device, 'sgmii', slotId),
      })),
    ),
  }),
  // Four fans in three gears give twelve entries. A broken fan is slow in each of them: 750, 1500
  // and 2250.
  fanDetection: (device) => ({
    fans: Array.from({ length: FAN_COUNT }, (_, at) => at + 1).flatMap((index) =>
      FAN_SPEEDS.map((standardSpeed, step) => ({
        index,
        stepIndex: step + 1,
        speed: standardSpeed * (judge(device, 'fan', index) === pass ? 1 : BROKEN_FAN),
        standardSpeed,
      })),
    ),
  }),
  emmcLifeTest(device) {
    const state = judge(device, 'emmc');
    return { state, usedPercent: state === pass ? NEW_EMMC_PERCENT : WORN_EMMC_PERCENT };
  },
  videoLinkDetection: (device) => ({
    links: listInputSlots(device).map((slotId) => ({ slotId, state: judge(device, 'videoLink', slotId) })),
  }),
  cxpLinkDetection: (device) => ({ state: judge(device, 'cxpLink') }),
  boardSelfCheck: (device) => ({
    items: CHIPS.map((name, at) => ({ index: at + 1, name, state: judge(device, 'chip', at + 1) })),
  }),
  aging: () => ({ state: pass }),
};
