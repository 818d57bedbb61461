/*
 * Makes the LED state that a device starts with. The serial number decides which: a device without
 * a first id gets empty lists, a workshop box gets cabinets that are connected but not placed, and
 * a box with an LED screen gets a finished wall with a schedule. Each variant is spread over the
 * empty lists, so a section that it does not mention is still there. For the wall,
 * `settleTopology` then works out the values that depend on the canvases.
 */
import { CabinetLibraryKind } from '../../../web/veskos/foundation/enums/device';
import {
  BrightnessAdjustMode,
  PlanChartStyle,
  PlanStrategyKind,
  RelayMode,
} from '../../../web/veskos/foundation/enums/schedule';
import { OnOff, ScreenType } from '../../../web/veskos/foundation/enums/screen';
import type { CabinetLibraryEntry } from '../../../web/veskos/foundation/types/cabinet';
import type { NodeSections } from '../nodes/sections';
import { isLedWorkshop, LED_PARTNER_SN, LED_WORKSHOP_SN } from '../nodes/seed';
import type { ScreenSections } from '../screens/sections';
import type { LedSections, LedServiceSections } from './sections';
import { CABINET_MODEL, seedWall } from './seedWall';
import { seedWorkshop } from './seedWorkshop';
import { settleTopology } from './settleTopology';

/** The first ids on each box. The console looks cabinets up across devices, so each has another thousand. */
const FIRST_IDS: Record<string, number> = {
  SIM25116A: 1001,
  SIM25116B: 2001,
  [LED_WORKSHOP_SN]: 10_001,
  [LED_PARTNER_SN]: 20_001,
};
/**
 * New records are numbered from here on. The library entries and plans of the first two boxes end
 * at 2003, so those do not collide with them.
 */
const LAST_SEEDED_ID = 3000;
const RELAY_CHANNEL_COUNT = 8;

/** Makes the LED sections of a device, and gives the record of its LED screen the canvases. */
export function seedLed({ baseInfo: { sn }, screenList }: NodeSections & ScreenSections): LedSections {
  const screen = screenList.find(({ type }) => type === ScreenType.LED);
  const firstId = FIRST_IDS[sn];
  if (firstId === undefined) return withoutCabinets();
  if (isLedWorkshop(sn)) {
    return { ...withoutCabinets(), ...seedWorkshop(firstId), cabinetLibraryList: seedLibrary(firstId) };
  }
  // This check comes after the workshop, which is seeded without a screen.
  if (!screen) return withoutCabinets();

  const sections = {
    ...withoutCabinets(),
    ...seedWall(screen, firstId),
    ...seedSchedule(sn, screen.screenId, firstId),
    cabinetLibraryList: seedLibrary(firstId),
  };
  // The argument is a new object, but its lists hold the same canvases, ports and screens. The
  // results are written into those, so they show in `sections` too. A list that was replaced
  // instead of changed would be lost here.
  settleTopology({ ...sections, screenList });
  return sections;
}

export const seedLedService = (): LedServiceSections => ({ lastLedRecordId: LAST_SEEDED_ID });

/**
 * This is a function so that each device gets lists of its own. With one shared object, a plan
 * added to one device would appear on the others.
 */
const withoutCabinets = (): LedSections => ({
  canvasList: [],
  netPortList: [],
  netportBackupPairs: [],
  cabinetList: [],
  cabinetGroups: [],
  subScreenList: [],
  cabinetLibraryList: [],
  deviceMapping: { canvasIDs: [], netportIDs: [], locatedPortIDs: [] },
  deviceMonitorConfig: { isErrorBitOn: true, isFanOn: true },
  monitorAlarmInfo: { records: [], cabinetStates: [] },
  failingUpdateIds: [],
  isNeedClearGray: false,
  correction: {},
  coefficients: {},
  planList: [],
  planHistory: [],
  planRuns: {},
  commonPlanAttr: {},
  lightSensorList: [],
  multiCardList: [],
  relaysBeforeStop: {},
});

/**
 * The ids run from the first id of the box, as in 1001, 1002 and 1003. Cabinets use the same
 * numbers, but are kept in another list.
 */
const seedLibrary = (firstId: number): CabinetLibraryEntry[] => [
  { id: firstId, type: CabinetLibraryKind.BCP, name: CABINET_MODEL, version: 'V1.3.0', size: 2_400_000 },
  { id: firstId + 1, type: CabinetLibraryKind.RCFGX, name: 'Floor 3.9', version: 'V1.0.0', size: 48_000 },
  {
    id: firstId + 2,
    type: CabinetLibraryKind.VIRTUAL,
    name: 'Half tile',
    version: '',
    size: 0,
    width: 96,
    height: 180,
  },
];

/**
 * One id serves the plan, the card and the sensor, as they are in separate lists. The sensor names
 * its card by it, so these two have to agree. The channels are numbered by their place, because
 * the relay handler takes the index of a request as a place in this list.
 */
const seedSchedule = (sn: string, screenId: number, id: number): Partial<LedSections> => ({
  planList: [
    {
      id,
      sn,
      screenId,
      type: PlanStrategyKind.brightness,
      brightnessStrategy: {
        adjustMode: BrightnessAdjustMode.specifiedLight,
        startTime: '01:00:00',
        endTime: '06:00:00',
        // This is how bright the wall is anyway, so that a test finds the same wall at night and in the afternoon.
        brightness: 80,
      },
      startDate: '2024-01-01',
      repeat: { everyDays: 1 },
    },
  ],
  commonPlanAttr: { [screenId]: { relay: { adjustMode: RelayMode.planned, startDelay: 0 } } },
  multiCardList: [
    {
      multiCardId: id,
      screenId,
      channels: Array.from({ length: RELAY_CHANNEL_COUNT }, (_, index) => ({ index, state: OnOff.on })),
      humidity: 45,
    },
  ],
  lightSensorList: [
    {
      id,
      multiCardId: id,
      channel: 0,
      lux: 350,
      table: {
        adjustMode: PlanChartStyle.line,
        rows: [
          { lux: 20, brightness: 10 },
          { lux: 12_000, brightness: 100 },
        ],
        failedBrightnessInfo: { enable: OnOff.on, brightness: 50 },
      },
    },
  ],
});
