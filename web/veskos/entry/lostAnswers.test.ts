/*
 * Runs operator actions one after another against a live service that cuts off the answer to the
 * change each of them sends. An action passes if it still counts as done, if its request did reach
 * the service, and if the page's stores then match the devices. The actions share one page and one
 * service, so later entries work on what earlier ones made: a group is saved, renamed and then
 * deleted under its new name. Ids and names are therefore looked up only when an action runs.
 */
import { expect, test } from 'vitest';
import { A, B, select, startLiveLayers } from '../../../tests/support/liveLayers';
import type { ChangeName } from '../api/contract/lostAnswers';
import { deviceManager } from '../device/core/DeviceManager';
import { renameDevice } from '../device/project/deviceActions';
import { createUnsavedCommand, deleteCommands, saveCommand } from '../devices/serialPort/centralCommands';
import { LayerCopyType } from '../foundation/enums/layer';
import { LayerSourceType } from '../foundation/enums/source';
import { DeviceStoreKey as Key } from '../foundation/stores/deviceStoreKey';
import { saveMergedSource } from '../inputs/mergedSources/mergedSourceController';
import { deleteSourceGroup, saveSourceGroup } from '../inputs/sources/changeSourceGroups';
import { createCropSource, deleteCropSource, updateCropSource } from '../inputs/sources/cropSources';
import type { LibrarySource } from '../inputs/sources/librarySource';
import { copyLayers } from '../layers/actions/copyLayers';
import { deleteLayers } from '../layers/actions/deleteLayers';
import { deletePictures } from '../layers/gallery/deletePictures';
import { renameGalleryPicture } from '../layers/gallery/renamePicture';
import { useEditorStore } from '../layers/layerEditorStore';
import {
  createLayerLayout,
  deleteLayerLayout,
  isCustomLayout,
  layoutLibraryAtom,
  loadLayerLayouts,
} from '../layers/layouts/layoutLibrary';
import { createScreen } from '../screens/lifecycle/createScreen';
import { deleteScreens } from '../screens/lifecycle/deleteScreens';
import { saveScreen } from '../screens/lifecycle/saveScreen';
import { type ScreenEditInfo, useScreenStore } from '../screens/stores/screenStore';

type Action = () => Promise<unknown>;

const source = (sourceId: number, sourceType = LayerSourceType.input) =>
  ({ sn: A, sourceId, sourceType }) as LibrarySource;
const SOURCE = { sourceId: 1, sourceType: LayerSourceType.input };
const CROP = { xRatio: 0, yRatio: 0, widthRatio: 500, heightRatio: 500 };
const MERGED = { mosaicId: 3, name: 'Wide' };
/**
 * The two halves lie side by side: `at * 1920` puts connector 1 at x 0 and connector 2 at x 1920.
 */
const halves = [1, 2].map((interfaceId, at) => ({
  ...{ interfaceId, position: { x: at * 1920, y: 0, width: 1920, height: 1080 } },
}));
/** The groups of connectors, which no view reads of a merged source, are not reported. */
const saveMerged = (sources: typeof halves) =>
  saveMergedSource(A, { ...MERGED, sources }).finally(() => deviceManager.reloadSections(A, [Key.interfaceGroupList]));
/**
 * A new group has no id until it is saved, so the store is searched by name at the moment of use.
 * Without a match the id is 0, which is how a page that missed the previous change shows up in the
 * next action.
 */
const findGroup = (name: string) =>
  deviceManager.getDeviceStoreByKey(A, Key.inputSourceGroupList)?.find(({ groupName }) => groupName === name)
    ?.groupId ?? 0;

const COMMAND = { ...createUnsavedCommand(), name: 'Lamps', content: '4F 4E' };
/**
 * Gives the stored command, which the rename passes along as the one to replace; the deletion
 * needs only its id.
 */
const findCommand = (name: string) =>
  deviceManager.getDeviceStoreByKey(A, Key.comCmdData)?.find((command) => command.name === name);

const listLayouts = () => layoutLibraryAtom.get().templates ?? [];
async function copyLayout(): Promise<unknown> {
  await loadLayerLayouts(A);
  // The default is evaluated only if the list is empty, and then fails at once instead of sending
  // a copy of nothing.
  const [draft = expect.unreachable()] = listLayouts();
  return createLayerLayout({ sn: A, draft });
}
/**
 * Has to run before the deletion of layers, which selects nothing itself and takes what the editor
 * store holds by then.
 */
async function copySelected(): Promise<boolean> {
  select('Presenter');
  return copyLayers(LayerCopyType.normal);
}

/** The screen that the actions make. */
const findScreen = () => useScreenStore.getState().allScreen.find(({ name }) => ['Foyer', 'Lobby'].includes(name));
const saveScreenName = (screenName: string) => {
  // The rename is the difference between the two records: `initial` says Foyer, the saved one
  // Lobby. The cast hides that only these three fields are filled in.
  const initial = { id: findScreen()?.guid, screenName: 'Foyer', selectedInfo: [A, B] } as unknown as ScreenEditInfo;
  return saveScreen('screen', { ...initial, screenName }, initial);
};

/** What the operator does to send each change, in an order in which each finds what it needs. */
const ACTIONS: readonly [ChangeName, Action][] = [
  ['POST interface/crop-source', () => createCropSource(source(2), 'Corner', CROP)],
  ['PUT interface/crop-source', () => updateCropSource(source(1003, LayerSourceType.crop), 'Rim')],
  ['DELETE interface/crop-source', () => deleteCropSource(source(1003, LayerSourceType.crop))],
  ['POST interface/group', () => saveSourceGroup(A, { groupName: 'Stage', sourceList: [SOURCE] })],
  [
    'PUT interface/group',
    () => saveSourceGroup(A, { groupId: findGroup('Stage'), groupName: 'Hall', sourceList: [SOURCE] }),
  ],
  ['DELETE interface/group', () => deleteSourceGroup(A, findGroup('Hall'))],
  ['PUT interface/mosaic-source', () => saveMerged(halves)],
  ['PUT interface/mosaic-source', () => saveMerged([])],
  ['PUT picture/general', () => renameGalleryPicture(A, 3, 'Poster')],
  ['DELETE picture', () => deletePictures(A, [3], { text: '', saysUse: true })],
  ['POST device/central-cmd', () => saveCommand(A, COMMAND)],
  ['PUT device/central-cmd', () => saveCommand(A, { ...COMMAND, name: 'Hall' }, findCommand('Lamps'))],
  ['DELETE device/central-cmd', () => deleteCommands(A, [findCommand('Hall')?.id ?? 0])],
  ['PUT layers/template/create', copyLayout],
  [
    'DELETE layers/template',
    () => deleteLayerLayout({ sn: A, templateId: listLayouts().findLast(isCustomLayout)?.templateId ?? 0 }),
  ],
  [
    'POST vexhub/screen/normal-create',
    () => createScreen({ kind: 'screen', name: 'Foyer', members: [A, B] }).then(({ failure }) => failure),
  ],
  ['POST vexhub/screen/normal-update-name', () => saveScreenName('Lobby')],
  ['POST vexhub/screen/normal-delete', () => deleteScreens([findScreen()?.guid ?? ''])],
  ['PUT node/general', () => renameDevice(A, 'Stage left')],
  ['PUT layers/copy', copySelected],
  ['DELETE layers', () => deleteLayers(useEditorStore.getState().selectedLayerIdData)],
];

/** The devices do not report which resources a new screen has, so the page is compared when it is gone again. */
const UNREPORTED: readonly string[] = ['POST vexhub/screen/normal-create', 'POST vexhub/screen/normal-update-name'];

test('an action whose answer is lost has worked, and the page shows what the devices have', async () => {
  const { service, answer, expectTrueStores } = await startLiveLayers();
  for (const [name, act] of ACTIONS) {
    // The fault is armed for one request to this endpoint, and cleared below so that an unused one
    // can't hit a later action.
    service.faults.add({ kind: 'cutOff', endpoint: name, times: 1 });
    // Earlier calls must not count, since the merged source sends the same change twice in a row.
    answer.mockClear();
    // Actions report success either as true or as no failure at all. Soft checks let the loop go
    // on to the next change, but an action that throws still ends the test.
    expect.soft(await act(), name).toBeOneOf([undefined, true]);
    const wasSent = answer.mock.calls.some(([one]) => one.name === name);
    // Without this, an action that returned early and sent nothing would pass as well.
    expect.soft(wasSent, name).toBe(true);
    service.faults.clear();
    // Both devices are compared, though most actions change only A.
    if (!UNREPORTED.includes(name)) for (const sn of [A, B]) await expectTrueStores(sn, name);
  }
}, 120_000);
