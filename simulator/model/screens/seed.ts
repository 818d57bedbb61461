import { SwitchEffectType } from '../../../web/veskos/foundation/enums/presets';
import { EdgeFusionMode, OnOff, ScreenType } from '../../../web/veskos/foundation/enums/screen';
import type { InterfaceRecord } from '../../../web/veskos/foundation/types/interface';
import type { DeviceScreenInfo } from '../../../web/veskos/foundation/types/screen';
import type { InterfaceSections } from '../interfaces/sections';
import type { NodeSections } from '../nodes/sections';
import { isExtraDevice, MACHINE_ROOM_SN, PROJECTION_ROOM_SN } from '../nodes/seed';
import { blankScreen } from './blankScreen';
import { boundingWindow, isRegularGrid } from './mosaicGeometry';
import type { ScreenSections, ScreenServiceSections } from './sections';

interface SeededScreen {
  name: string;
  type: ScreenType;
  /** The outputs of the screen. An LED screen has cabinets instead. */
  outputIds?: number[];
  /** How many outputs stand in a row. */
  columns?: number;
  x?: number;
  snList?: string[];
  select?: OnOff;
  /** The guid of a screen that does not have the same id on all its devices. */
  guid?: string;
}

const FULL_HD = { x: 0, y: 0, width: 1920, height: 1080 };
const FIRST_CREATE_TIME = 1_700_000_000_000;
const MAIN: SeededScreen = {
  name: 'Main',
  type: ScreenType.normal,
  outputIds: [101],
  snList: ['SIM30006A', 'SIM30006B'],
  select: OnOff.on,
};

/** A screen of two by two outputs. Each column is on another device, under the same interface ids. */
const PROJECTION: SeededScreen = {
  name: 'Projection',
  type: ScreenType.normal,
  outputIds: [105, 106],
  columns: 1,
  snList: [MACHINE_ROOM_SN, PROJECTION_ROOM_SN],
  guid: `${MACHINE_ROOM_SN}-5`,
};

/** The screens of each device. The id of a screen is its place in the list, from 1. */
const SCREENS: Record<string, SeededScreen[]> = {
  SIM30006A: [
    MAIN,
    { name: 'Left wing', type: ScreenType.normal, outputIds: [102] },
    { name: 'Confidence', type: ScreenType.AUX, outputIds: [211] },
    { name: 'Multiviewer', type: ScreenType.MVR, outputIds: [201] },
  ],
  SIM30006B: [
    { ...MAIN, x: FULL_HD.width },
    { name: 'Right wing', type: ScreenType.normal, outputIds: [102] },
  ],
  [MACHINE_ROOM_SN]: [
    { name: 'Control wall', type: ScreenType.normal, outputIds: [101, 102, 103, 104] },
    { name: 'Narrow links', type: ScreenType.normal, outputIds: [109, 110] },
    { name: 'Single colours', type: ScreenType.normal, outputIds: [117, 118] },
    { name: 'Stream', type: ScreenType.normal, outputIds: [161] },
    PROJECTION,
    { name: 'Room monitor', type: ScreenType.MVR, outputIds: [201] },
  ],
  [PROJECTION_ROOM_SN]: [
    // This screen has the shape of an L.
    { name: 'Corner', type: ScreenType.normal, outputIds: [101, 102, 103] },
    { ...PROJECTION, x: FULL_HD.width },
  ],
  SIM28942M: [
    { name: 'Rehearsal', type: ScreenType.normal, outputIds: [101] },
    { name: 'Music stand', type: ScreenType.AUX, outputIds: [211] },
  ],
  SIM29974M: [
    { name: 'Control desk', type: ScreenType.normal, outputIds: [101] },
    { name: 'Control multiviewer', type: ScreenType.MVR, outputIds: [201] },
  ],
  SIM25116A: [{ name: 'Side LED', type: ScreenType.LED }],
  SIM25116B: [{ name: 'Foyer LED', type: ScreenType.LED }],
};

const listOwnScreens = (deviceName: string): SeededScreen[] => [
  { name: `${deviceName} main`, type: ScreenType.normal, outputIds: [101] },
  { name: `${deviceName} wing`, type: ScreenType.normal, outputIds: [102] },
];

/** Makes the screens, and writes their names into the outputs that they use. */
export function seedScreens({ baseInfo, interfaceList }: NodeSections & InterfaceSections): ScreenSections {
  const { sn, deviceName } = baseInfo;
  const screens = isExtraDevice(sn) ? listOwnScreens(deviceName) : (SCREENS[sn] ?? []);
  const screenList = screens.map((seeded, index) => seedScreen(sn, index + 1, seeded, interfaceList));
  return {
    screenList,
    lastScreenId: screenList.length,
    swapData: { enable: OnOff.on },
    switchEffectInfo: { type: SwitchEffectType.FADE, time: 500 },
  };
}

export const seedScreenService = (): ScreenServiceSections => ({ superScreens: [], lastSuperScreenId: 0 });

function seedScreen(
  sn: string,
  screenId: number,
  seeded: SeededScreen,
  interfaces: InterfaceRecord[],
): DeviceScreenInfo {
  const { name, type, outputIds = [], columns = 2, x = 0, snList = [sn] } = seeded;
  const { guid = `${snList[0]}-${screenId}` } = seeded;
  const screen = blankScreen({ screenId, guid, name, type, snList, createTime: FIRST_CREATE_TIME + screenId });
  screen.select = seeded.select ?? OnOff.off;
  screen.mosaic.window = { ...FULL_HD };
  if (outputIds.length === 0) return screen;

  screen.mosaic.outputs = outputIds.map((interfaceId, index) => {
    const output = interfaces.find((record) => record.interfaceId === interfaceId);
    if (output) output.auxiliaryInfo.screenInfo = { name };
    const column = index % columns;
    return {
      interfaceId,
      interfaceOnline: OnOff.on,
      name: output?.general.name ?? '',
      pos: { ...FULL_HD, x: x + column * FULL_HD.width, y: ((index - column) / columns) * FULL_HD.height },
      crop: { ...FULL_HD },
      feather: [],
      rotate: { enable: OnOff.off, angle: 0 },
      area: [],
    };
  });
  screen.mosaic.interfaceId = outputIds[0] ?? 0;
  screen.mosaic.window = boundingWindow(screen.mosaic.outputs);
  if (!isRegularGrid(screen.mosaic.outputs)) screen.edgeFusion.mode = EdgeFusionMode.advanced;
  return screen;
}
