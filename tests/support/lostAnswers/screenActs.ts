import { expect } from 'vitest';
import { deviceManager } from '../../../web/veskos/device/core/DeviceManager';
import { rereadSection } from '../../../web/veskos/device/reread/rereadSection';
import { RegionFlag } from '../../../web/veskos/foundation/enums/deviceData';
import { PresetLoadType } from '../../../web/veskos/foundation/enums/presets';
import { EdgeSide, OnOff } from '../../../web/veskos/foundation/enums/screen';
import { EdidTimingStandard, InterlaceMode, TimingSelect } from '../../../web/veskos/foundation/enums/timing';
import { DeviceStoreKey } from '../../../web/veskos/foundation/stores/deviceStoreKey';
import {
  readDeviceInterfaceList,
  readDeviceSubcardList,
} from '../../../web/veskos/foundation/stores/readDeviceSections';
import { useEditorStore } from '../../../web/veskos/layers/layerEditorStore';
import { deleteScenes, renameScene } from '../../../web/veskos/scenes/list/changePresets';
import { presetsAtom } from '../../../web/veskos/scenes/list/presets';
import { updateSwitchEffect } from '../../../web/veskos/scenes/load/presetEffect';
import { savePreset } from '../../../web/veskos/scenes/save/savePreset';
import { setScreenPreview } from '../../../web/veskos/scenes/switching/screenPreview';
import { listSeamBorders, seamFeatherSection } from '../../../web/veskos/screens/blending/featherSettings';
import { bezelSection, edgeMarkSection } from '../../../web/veskos/screens/blending/overlapSettings';
import { createScreen } from '../../../web/veskos/screens/lifecycle/createScreen';
import { deleteScreens } from '../../../web/veskos/screens/lifecycle/deleteScreens';
import { renameScreen } from '../../../web/veskos/screens/lifecycle/renameScreen';
import { saveScreen } from '../../../web/veskos/screens/lifecycle/saveScreen';
import { chooseScreens } from '../../../web/veskos/screens/model/chooseScreens';
import { listShares } from '../../../web/veskos/screens/model/memberShares';
import { runScreenMosaicTask } from '../../../web/veskos/screens/mosaic/runScreenMosaicTask';
import { setEdgeFusionMode } from '../../../web/veskos/screens/mosaic/setEdgeFusionMode';
import { mvrBackgroundSection } from '../../../web/veskos/screens/multiviewer/mvrBackground';
import { applyMvrCardChoice } from '../../../web/veskos/screens/multiviewer/mvrCardSettings';
import { screenColourSection } from '../../../web/veskos/screens/settings/imageQuality';
import { outputHdcpSection } from '../../../web/veskos/screens/settings/outputHdcp';
import { outputLocationSection } from '../../../web/veskos/screens/settings/outputLocation';
import { physicalSizeSection } from '../../../web/veskos/screens/settings/physicalSize';
import { screenAudioSection } from '../../../web/veskos/screens/settings/screenAudio';
import {
  colorDepthSection,
  colorGamutSection,
  colorSpaceSection,
  dynamicRangeSection,
  hdrSection,
} from '../../../web/veskos/screens/settings/screenColour';
import { screenThreeDSection } from '../../../web/veskos/screens/settings/screenThreeD';
import { readScreen, type ScreenEditInfo, useScreenStore } from '../../../web/veskos/screens/stores/screenStore';
import { testPatternSetting } from '../../../web/veskos/screens/testPattern/createTestPatternForm';
import { applyScreenTiming } from '../../../web/veskos/screens/timing/applyScreenTiming';
import { A, B, MAIN } from '../showBench';
import { type Acts, type Moment, set } from './loseAnswers';
import { WALL_DEVICE } from './wallActs';

const MULTIVIEWER = 'SIM30006A-4';
const RIGHT_WING = 'SIM30006B-2';
const sharesOf = (guid: string) => () => listShares(readScreen(guid) ?? expect.unreachable());
const findShares = sharesOf(MAIN);
const findOutput = () =>
  readDeviceInterfaceList(A)
    .filter(({ interfaceId }) => interfaceId === readScreen(MAIN)?.mosaic.outputs[0]?.interfaceId)
    .map((record) => ({ ...record, sn: A }));

/** The screen, or the group, that the actions make. */
const findMade = (...names: string[]) =>
  useScreenStore.getState().allScreen.find(({ name }) => names.includes(name))?.guid ?? '';
const saveName = (kind: 'screen' | 'superScreen', name: string, screenName: string, selectedInfo: string[]) => {
  const initial = { id: findMade(name, screenName), screenName: name, selectedInfo } as unknown as ScreenEditInfo;
  return saveScreen(kind, { ...initial, screenName }, initial);
};
const saveMembers = (kind: 'screen' | 'superScreen', name: string, before: string[], selectedInfo: string[]) => {
  const initial = { id: findMade(name), screenName: name, selectedInfo: before } as unknown as ScreenEditInfo;
  return saveScreen(kind, { ...initial, selectedInfo } as ScreenEditInfo, initial);
};
const make = async (kind: 'screen' | 'superScreen', name: string, members: string[]) =>
  (await createScreen({ kind, name, members })).failure;

/** The card that draws the multiviewer. */
const MVR_CARD = { sn: A, slotId: 10, modelId: 31559 };
const changeMvrCard = (change: 'mode' | 'layerAction') => () => {
  const mode = readDeviceSubcardList(A).find(({ slotId }) => slotId === MVR_CARD.slotId)?.mode ?? 0;
  const before = { resolution: '', rate: '', mode, layerAction: 0 };
  const timing = findShares()[0]?.timing ?? expect.unreachable();
  return applyMvrCardChoice({ ...MVR_CARD, entries: [], timing }, before, { ...before, [change]: 1 - before[change] });
};

/** Gives a screen that has the other one of two frame rates. */
const changeRate = (select: TimingSelect) => () => {
  const screen = readScreen(RIGHT_WING) ?? expect.unreachable();
  const [{ thumbTiming: now, timing } = expect.unreachable()] = listShares(screen);
  const frame = now.frame === 50 ? 60 : 50;
  const scan = { interlaced: InterlaceMode.LineByLine, standardType: EdidTimingStandard.CEA };
  const thumbTiming = { width: now.width, height: now.height, frame, ...scan };
  return applyScreenTiming(screen, { select, resolution: '', thumbTiming, timing: { ...timing, refresh: frame } });
};

const findPreset = (name: string) => presetsAtom.get().find((preset) => preset.name === name) ?? expect.unreachable();
const PRESET = {
  name: 'Encore',
  screens: [MAIN],
  sourceRegion: RegionFlag.PVW as const,
  loadType: PresetLoadType.absolute,
  omittedLayers: [],
  effectValue: [],
  omittedParams: [],
};

const changeEffect = () => {
  const time = deviceManager.getDeviceStoreByKey(WALL_DEVICE, DeviceStoreKey.sceneEffectInfo)?.time ?? 0;
  return updateSwitchEffect([WALL_DEVICE], { time: time + 100 });
};

export const SCREEN_VIEWS = [
  {
    read: () => deviceManager.getDeviceStoreByKey(WALL_DEVICE, DeviceStoreKey.sceneEffectInfo),
    load: () => rereadSection(WALL_DEVICE, DeviceStoreKey.sceneEffectInfo),
  },
];

/** What the operator changes on screens and presets. */
export const SCREEN_ACTS = {
  'PUT screen/image-quality': set(screenColourSection, findShares),
  'PUT screen/hdr': set(hdrSection, findShares),
  'PUT screen/color-space': set(colorSpaceSection, findShares),
  'PUT screen/color-depth': set(colorDepthSection, findShares),
  'PUT screen/color-gamut': set(colorGamutSection, findShares),
  'PUT screen/color-dynamic-range': set(dynamicRangeSection, findShares),
  'PUT screen/three-d': set(screenThreeDSection, findShares),
  'PUT screen/hdcp': set(outputHdcpSection, findOutput),
  'PUT screen/interface-location': set(outputLocationSection, findShares),
  'PUT screen/background-color': set(mvrBackgroundSection, sharesOf(MULTIVIEWER)),
  'PUT screen/test-pattern': () =>
    testPatternSetting.set(findShares(), (now) => ({ ...now, enable: now.enable ? OnOff.off : OnOff.on })),
  'POST vexhub/screen/audio': set(screenAudioSection, findShares),
  'POST vexhub/screen/physical-size': set(physicalSizeSection, findShares),
  'POST vexhub/screen/edge': set(bezelSection, findShares),
  'POST vexhub/screen/edge-fusion-mode': () => setEdgeFusionMode([{ guid: MAIN, enable: 1, mode: 0 }]),
  'PUT vexhub/screen/mosaic/feather': set(seamFeatherSection, () =>
    listSeamBorders(readScreen(MAIN) ?? expect.unreachable(), EdgeSide.right),
  ),
  'POST node/mvr/mode': changeMvrCard('mode'),
  'PUT node/mvr/card': changeMvrCard('layerAction'),
  'PUT screen/thumb-timing': changeRate(TimingSelect.presetThumbTiming),
  'PUT interface/preset-timing': changeRate(TimingSelect.presetTiming),
  'POST vexhub/screen/edge-fusion-flag': set(edgeMarkSection, findShares),
  'PUT vexhub/screen/mosaic': () => {
    const outputs = readScreen(RIGHT_WING)?.mosaic.outputs ?? [];
    const outputList = outputs.map((output) => ({ ...output, pos: { ...output.pos, x: output.pos.x + 8 } }));
    return runScreenMosaicTask({ guid: RIGHT_WING, outputList });
  },
  'PUT screen/select': () => {
    const { selectScreenslist } = useEditorStore.getState().screenEditSelectEdit;
    return chooseScreens([selectScreenslist.includes(RIGHT_WING) ? MAIN : RIGHT_WING]);
  },
  'PUT screen/selected/preview': () => setScreenPreview(OnOff.off),
  'PUT system/ctrl/preset-switch-effect': changeEffect,
  'POST vexhub/screen/normal-create': () => make('screen', 'Foyer', [A, B]),
  'POST vexhub/screen/normal-update-name': () =>
    findMade('Lobby') ? saveName('screen', 'Lobby', 'Foyer', [A, B]) : saveName('screen', 'Foyer', 'Lobby', [A, B]),
  'POST vexhub/screen/normal-update': () => saveMembers('screen', 'Foyer', [A, B], [A]),
  'POST vexhub/screen/normal-delete': () => deleteScreens([findMade('Foyer')]),
  'POST vexhub/screen/super-create': () => make('superScreen', 'Both', [MAIN, RIGHT_WING]),
  'POST vexhub/screen/super-update-name': () =>
    renameScreen(findMade('Both', 'Pair'), findMade('Pair') ? 'Both' : 'Pair'),
  'POST vexhub/screen/super-update': () => saveMembers('superScreen', 'Both', [MAIN, RIGHT_WING], [MAIN]),
  'POST vexhub/screen/super-delete': () => deleteScreens([findMade('Pair', 'Both')]),
  'POST vexhub/preset/create': () => savePreset(PRESET, {}),
  'POST vexhub/preset/update-name': () => renameScene(findPreset('Encore'), 'Finale'),
  'POST vexhub/preset/delete': () => deleteScenes([findPreset('Finale')]),
} satisfies Acts;

const showPattern = (enable: OnOff) => () => testPatternSetting.set(findShares(), (now) => ({ ...now, enable }));

export const SCREEN_MOMENTS = {
  'a test pattern': {
    endpoint: 'PUT screen/test-pattern',
    put: showPattern(OnOff.on),
    takeOff: showPattern(OnOff.off),
    off: /"enable":0/,
  },
} satisfies Readonly<Record<string, Moment>>;
