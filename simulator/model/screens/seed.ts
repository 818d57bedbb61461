import { SwitchEffectType } from '../../../web/veskos/foundation/enums/presets';
import { OnOff, ScreenType } from '../../../web/veskos/foundation/enums/screen';
import type { InterfaceRecord } from '../../../web/veskos/foundation/types/interface';
import type { DeviceScreenInfo } from '../../../web/veskos/foundation/types/screen';
import type { InterfaceSections } from '../interfaces/sections';
import type { NodeSections } from '../nodes/sections';
import { isExtraDevice } from '../nodes/seed';
import { blankScreen } from './blankScreen';
import { boundingWindow } from './mosaicGeometry';
import type { ScreenSections, ScreenServiceSections } from './sections';

interface SeededScreen {
  name: string;
  type: ScreenType;
  /** An LED screen has cabinets in its place. */
  outputId?: number;
  x?: number;
  snList?: string[];
}

const FULL_HD = { x: 0, y: 0, width: 1920, height: 1080 };
const FIRST_CREATE_TIME = 1_700_000_000_000;
const MAIN: SeededScreen = { name: 'Main', type: ScreenType.normal, outputId: 101, snList: ['SIM30006A', 'SIM30006B'] };

/** A screen's id is its place in the list, from 1. */
const SCREENS: Record<string, SeededScreen[]> = {
  SIM30006A: [
    MAIN,
    { name: 'Left wing', type: ScreenType.normal, outputId: 102 },
    { name: 'Confidence', type: ScreenType.AUX, outputId: 211 },
    { name: 'Multiviewer', type: ScreenType.MVR, outputId: 201 },
  ],
  SIM30006B: [
    { ...MAIN, x: FULL_HD.width },
    { name: 'Right wing', type: ScreenType.normal, outputId: 102 },
  ],
  SIM25116A: [{ name: 'Side LED', type: ScreenType.LED }],
  SIM25116B: [{ name: 'Foyer LED', type: ScreenType.LED }],
};

const listOwnScreens = (deviceName: string): SeededScreen[] => [
  { name: `${deviceName} main`, type: ScreenType.normal, outputId: 101 },
  { name: `${deviceName} wing`, type: ScreenType.normal, outputId: 102 },
];

/** It also writes the names of the screens into the outputs that they use. */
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
  const { name, type, outputId, x = 0, snList = [sn] } = seeded;
  const guid = `${snList[0]}-${screenId}`;
  const screen = blankScreen({ screenId, guid, name, type, snList, createTime: FIRST_CREATE_TIME + screenId });
  screen.select = seeded.snList ? OnOff.on : OnOff.off;
  screen.mosaic.window = { ...FULL_HD };
  if (outputId === undefined) return screen;

  const output = interfaces.find(({ interfaceId }) => interfaceId === outputId);
  if (output) output.auxiliaryInfo.screenInfo = { name };
  screen.mosaic.interfaceId = outputId;
  screen.mosaic.outputs.push({
    interfaceId: outputId,
    interfaceOnline: OnOff.on,
    name: output?.general.name ?? '',
    pos: { ...FULL_HD, x },
    crop: { ...FULL_HD },
    feather: [],
    rotate: { enable: OnOff.off, angle: 0 },
    area: [],
  });
  screen.mosaic.window = boundingWindow(screen.mosaic.outputs);
  return screen;
}
