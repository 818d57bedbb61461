import { mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { renderHook } from '@testing-library/react';
import { expect } from 'vitest';
import { writeConfigFile } from '../../../simulator/model/desk/configFile';
import { createDiskDialog } from '../../../web/veskos/api/stores/diskDialog';
import { companionSwitchAtom } from '../../../web/veskos/desk/companion/companionConsole';
import { putOutKey } from '../../../web/veskos/desk/companion/companionKey';
import { selectHabitConfig } from '../../../web/veskos/desk/configuration/selectedHabit';
import { saveConfig } from '../../../web/veskos/desk/editor/saveConfiguration';
import { pushFullBusinessData } from '../../../web/veskos/desk/feeders/businessFeed';
import {
  applyConfig,
  applyHabit,
  createConfig,
  deleteConfigs,
  renameConfig,
} from '../../../web/veskos/desk/files/configActions';
import { loadConfigList } from '../../../web/veskos/desk/files/configList';
import { sendToConsole } from '../../../web/veskos/desk/files/configTransfer';
import { openConfiguration } from '../../../web/veskos/desk/files/openConfiguration';
import { followBusinessLists } from '../../../web/veskos/desk/habits/followBusinessLists';
import {
  clearObjects,
  emptyAreaBinding,
  freeKey,
  layOnKey,
  layOnKeys,
  layOutAnew,
  toObjectRef,
} from '../../../web/veskos/desk/habits/habitEdits';
import { useMediaList } from '../../../web/veskos/desk/media/mediaLists';
import { chooseSkin, getSkinData, keySkinAtom } from '../../../web/veskos/desk/panel/useKeySkin';
import { useConsoleConfigStore } from '../../../web/veskos/desk/stores/consoleConfigStore';
import { CustomConfigStore } from '../../../web/veskos/desk/stores/customConfigStore';
import {
  keptCameras,
  keptDocuments,
  keptPictures,
  keptRoaming,
  keptSlideshow,
  keptTimecode,
} from '../../../web/veskos/device/reports/serviceData';
import {
  consoleClockAtom,
  readConsoleClock,
  setConsoleClock,
} from '../../../web/veskos/devices/consoleSettings/basicInfo/consoleClock';
import {
  consoleLightsAtom,
  lightSetting,
  readLights,
} from '../../../web/veskos/devices/consoleSettings/light/consoleLights';
import { deleteCamera, saveCamera } from '../../../web/veskos/devices/consoleSettings/ptz/changeCameras';
import { createKvmPresetStore } from '../../../web/veskos/devices/peripherals/kvm/kvmPresetStore';
import { switchRoaming } from '../../../web/veskos/devices/peripherals/kvm/switchRoaming';
import { bindCue, unbindCue } from '../../../web/veskos/devices/peripherals/media/bindCue';
import { addDocument, deleteDocument } from '../../../web/veskos/devices/smartScreen/documents/importDocuments';
import { toggleDocument } from '../../../web/veskos/devices/smartScreen/documents/toggleDocument';
import {
  deletePictures,
  durationSetting,
  movePicture,
  uploadPictures,
} from '../../../web/veskos/devices/smartScreen/pictures/slideshow';
import {
  changeFps,
  changeMemory,
  changePlayState,
  changeRange,
  changeSource,
} from '../../../web/veskos/devices/smartScreen/timecode/timecodeSettings';
import {
  TimecodePlayState,
  TimecodeRate,
  TimecodeSourceKind,
} from '../../../web/veskos/foundation/enums/consoleSettings';
import { AreaCombination, ConsoleDeviceModel, ConsoleType } from '../../../web/veskos/foundation/enums/deskConfig';
import { CommandCategory } from '../../../web/veskos/foundation/enums/keyArea';
import { PtzProtocolType } from '../../../web/veskos/foundation/enums/peripherals';
import type { KeyAreaConfig } from '../../../web/veskos/foundation/types/deskConfig';
import type { KeyButton } from '../../../web/veskos/foundation/types/deskKeys';
import { files, seed } from '../virtual/virtualSeed';
import type { Acts, View } from './loseAnswers';

const DOT = 'iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mNk+M9QDwADhgGAWjR9awAAAABJRU5ErkJggg==';
const pictureFile = () => new File([Buffer.from(DOT, 'base64')], 'dawn.png', { type: 'image/png' });
const lastPicture = () => keptPictures.get().at(-1)?.id ?? 0;
const findCamera = () => keptCameras.get().at(-1);
const CAMERA = {
  name: 'Balcony',
  protocolType: PtzProtocolType.Visca,
  ip: '10.0.0.9',
  port: 52381,
  addrStream: '',
  account: '',
  password: '',
};
const kvm = createKvmPresetStore();
const lastKvm = () => kvm.store.getState().kvmPresetList.at(-1) ?? expect.unreachable();
const lastConfig = () =>
  CustomConfigStore.getState().customConfigList.findLast(({ isDefault }) => !isDefault)?.configID;

/** Joins or parts the keys of an area. */
const swapCombination = (area: KeyAreaConfig = expect.unreachable()): KeyAreaConfig => {
  const { combination, non_combination } = AreaCombination;
  return { ...area, combination: area.combination === combination ? non_combination : combination };
};

/** The keys of presets in the habit that the operator lays out. */
const keyAt = (keyIndex: number) => ({ areaType: CommandCategory.preset, areaFixId: 4, keyIndex }) as KeyButton;
const listItems = () => useConsoleConfigStore.getState().presetListModel;
const firstItem = () => listItems()[0] ?? expect.unreachable();
const getHabit = () => useConsoleConfigStore.getState().selectedHabitConfig;

let areListsFollowed = false;
async function openHabit(): Promise<void> {
  await pushFullBusinessData();
  if (!areListsFollowed) followBusinessLists();
  areListsFollowed = true;
  const { usedConfigList } = useConsoleConfigStore.getState();
  useConsoleConfigStore.setState({ consoleType: ConsoleType.orlan });
  await selectHabitConfig(usedConfigList.at(-1)?.configID ?? expect.unreachable());
}

/** Gives the media servers as the page of their list has them. */
function media() {
  const { result, unmount } = renderHook(useMediaList);
  unmount();
  return result.current;
}

/** Does something with a file on the disk of this computer. */
async function withFile(name: string, bytes: Uint8Array, use: (path: string) => Promise<unknown>): Promise<unknown> {
  const folder = mkdtempSync(join(tmpdir(), 'desk-'));
  writeFileSync(join(folder, name), bytes);
  return use(join(folder, name)).finally(() => rmSync(folder, { recursive: true }));
}

const findProfile = () =>
  seed.desk.configs.find(({ deviceModel }) => deviceModel === ConsoleDeviceModel.orlan) ?? expect.unreachable();

/** What the operator changes on the console itself. */
export const CONSOLE_ACTS = {
  'POST vexhub/video-station/smartscreen/staticpicture': () => uploadPictures([pictureFile()]),
  'PUT vexhub/video-station/smartscreen/staticpicture/order': () => movePicture(lastPicture(), 1),
  'PUT vexhub/video-station/smartscreen/staticpicture': () =>
    durationSetting.set([keptSlideshow.get()], (seconds = 5) => seconds + 1),
  'DELETE vexhub/video-station/smartscreen/staticpicture': () => deletePictures([lastPicture()]),
  'POST vexhub/video-station/file/smart-file-add': () =>
    withFile('Menu.pdf', new Uint8Array(8), (path) => addDocument({ name: 'Menu.pdf', path })),
  'DELETE vexhub/video-station/file/smart-file-del': () =>
    deleteDocument(keptDocuments.get().find(({ name }) => name === 'Menu.pdf')?.id ?? 0),
  'PUT vexhub/video-station/file/smart-file-update': () =>
    toggleDocument(keptDocuments.get()[0] ?? expect.unreachable()),
  'PUT vexhub/video-station/smartscreen/timecode/source': () =>
    changeSource({ selectedSource: TimecodeSourceKind.GEN }),
  'PUT vexhub/video-station/smartscreen/timecode/fps': () => changeFps({ fps: TimecodeRate.fps24 }),
  'PUT vexhub/video-station/smartscreen/timecode/start-endTime': () => changeRange({ endTime: '02:00:00:00' }),
  'PUT vexhub/video-station/smartscreen/timecode/memory': () => changeMemory({ userBit: '00ff00ff' }),
  'PUT vexhub/video-station/smartscreen/timecode/playstate': () => changePlayState({ state: TimecodePlayState.PLAY }),
  'PUT vexhub/video-station/peripheral/light': () =>
    lightSetting.set(consoleLightsAtom.get().slice(0, 1), (light) => ({ ...light, brightness: light.brightness - 5 })),
  'PUT vexhub/video-station/system/key-skin': () => chooseSkin(keySkinAtom.get().current === 2 ? 1 : 2),
  'PUT vexhub/video-station/system/datetime': () => setConsoleClock({ timeZone: 'Asia/Tokyo' }),
  'POST vexhub/ptz/signal-add': () => saveCamera(CAMERA),
  'PUT vexhub/ptz/signal-modify': () => saveCamera({ ...CAMERA, name: 'Gallery' }, findCamera()),
  'DELETE vexhub/ptz/signal-delete': () => deleteCamera(findCamera()?.signalId ?? 0),
  'POST vexhub/media/kvm-preset': kvm.addKvm,
  'PUT vexhub/media/kvm-preset': () => kvm.presetSetting.set([lastKvm()], (now) => ({ ...now, name: `${now.name}+` })),
  'PUT vexhub/media/kvm-preset-active': () => kvm.updatePresetActive(lastKvm().id),
  'DELETE vexhub/media/kvm-preset': () => kvm.deleteKvm([lastKvm().id]),
  'POST vexhub/video-station/key/custom': createConfig,
  'PUT vexhub/video-station/key/custom-config-attr': () => renameConfig(lastConfig() ?? 0, 'Tour'),
  'PUT vexhub/video-station/key/custom': async () => {
    await openConfiguration(lastConfig() ?? 0);
    CustomConfigStore.setState(({ draftConfig: now }) => ({
      draftConfig: now && { ...now, areaList: now.areaList.toSpliced(0, 1, swapCombination(now.areaList[0])) },
    }));
    return saveConfig();
  },
  'PUT vexhub/video-station/key/active-custom-config': async () => {
    await applyConfig(lastConfig() ?? 0);
    // One that is in use cannot be deleted.
    await applyConfig(CustomConfigStore.getState().defaultConfig?.configID ?? 0);
  },
  'PUT vexhub/video-station/habit/active': () => {
    const { usedConfigList, activeHabitConfig } = useConsoleConfigStore.getState();
    return applyHabit(usedConfigList.find(({ configID }) => configID !== activeHabitConfig?.id)?.configID ?? 0);
  },
  'PUT vexhub/media/media-onOff': async () => {
    await keptRoaming.read();
    return switchRoaming();
  },
  'POST vexhub/video-station/key/command': () => {
    companionSwitchAtom.set(true);
    return putOutKey();
  },
  'PUT vexhub/software-log/enable': () => createDiskDialog().close(),
  'PUT vexhub/media/key-bind': () => bindCue(1, { programId: 1, programName: 'Doors' } as never, 2),
  'PUT vexhub/media/key-unbind': () => unbindCue(1, 2),
  'DELETE vexhub/media/media-delete': () => media().deleteMideas(media().mediaList[0]?.serverId ?? 0),
  'POST vexhub/video-station/position/singleBinding': () => layOnKey(firstItem(), keyAt(5), undefined),
  'DELETE vexhub/video-station/position/deleteBinding': async () => {
    await layOnKey(firstItem(), keyAt(5), undefined);
    return freeKey(keyAt(5), undefined);
  },
  'POST vexhub/video-station/position/mulBinding': () =>
    layOnKeys(CommandCategory.preset, '', [{ item: firstItem(), keyPosition: 3 }]),
  'POST vexhub/video-station/position/clearBinding': () =>
    clearObjects(CommandCategory.preset, [toObjectRef(firstItem(), CommandCategory.preset)]),
  'POST vexhub/video-station/position/anewBinding': () => layOutAnew(CommandCategory.preset, listItems()),
  'POST vexhub/video-station/position/emptyBinding': () => emptyAreaBinding(CommandCategory.preset, listItems()),
  'PUT vexhub/video-station/key/custom/import': () =>
    withFile('Gala.Orlan Profile', writeConfigFile(findProfile(), files), (path) => sendToConsole([path])),
  'DELETE vexhub/video-station/key/custom': () => deleteConfigs([lastConfig() ?? 0]),
} satisfies Acts;

export const CONSOLE_VIEWS: readonly View[] = [
  { read: keptPictures.get, load: keptPictures.read },
  { read: keptDocuments.get, load: keptDocuments.read },
  { read: () => ({ ...keptTimecode.get(), time: '' }), load: keptTimecode.read },
  { read: consoleLightsAtom.get, load: readLights },
  { read: keySkinAtom.get, load: getSkinData },
  { read: () => consoleClockAtom.get()?.timeZone, load: readConsoleClock },
  { read: keptCameras.get, load: keptCameras.read },
  { read: () => kvm.store.getState().kvmPresetList, load: kvm.getKvm },
  { read: () => CustomConfigStore.getState().customConfigList, load: loadConfigList },
  { read: () => getHabit()?.keyPositions, load: openHabit },
  { read: () => media().mediaList, load: () => media().getMedia() },
];
