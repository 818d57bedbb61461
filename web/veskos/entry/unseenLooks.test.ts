import { afterEach, beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { createRandom } from '../../../simulator/createRandom';
import { Seeded } from '../../../tests/support/livePresets';
import { namesOf, OPENING, PREPARED, readLookOnAir } from '../../../tests/support/looks';
import { createLots } from '../../../tests/support/randomShow';
import { A, B, LEFT_WING, MAIN } from '../../../tests/support/showBench';
import { startVirtualPage } from '../../../tests/support/virtual/virtualPage';
import { pass, passUntil, runOut } from '../../../tests/support/virtual/virtualTime';
import { isEqual } from '../../common/isEqual';
import type { Setting } from '../../kit/form/setting';
import type { EndpointName } from '../api/contract/index';
import { serviceConnectionAtom } from '../api/stores/serviceConnection';
import { createKeyLayer } from '../desk/layerKeys/createKeyLayer';
import { deviceManager } from '../device/core/DeviceManager';
import type { LayerWindowEntry as WindowEntry } from '../device/geometry/layerWindow';
import { findDevices } from '../device/project/findDevices';
import { closeProject, openProject } from '../device/project/projectActions';
import { noteMissedReports } from '../device/reread/missedReports';
import { LayerCommandCode } from '../foundation/enums/commands';
import { DeviceBusinessState, DeviceOnlineState } from '../foundation/enums/device';
import { LayerTypeBit, RegionFlag } from '../foundation/enums/deviceData';
import { LayerCopyType, LayerScaleMode, LayerZOrderType } from '../foundation/enums/layer';
import { SwitchEffectType, TakeDirection } from '../foundation/enums/presets';
import { EdgeFusionMode, OnOff, ScreenLoadingType } from '../foundation/enums/screen';
import { LayerSourceType, PictureType } from '../foundation/enums/source';
import { httpTraceLogger } from '../foundation/logging/logger';
import { DeviceStoreKey } from '../foundation/stores/deviceStoreKey';
import { getCurrentProjectId, readDeviceBaseInfo } from '../foundation/stores/readDeviceSections';
import type { LayerRecord, SourceReference } from '../foundation/types/layer';
import type { ScreenTestPattern } from '../foundation/types/screenOutput';
import type { LiveBkgItem } from '../foundation/types/source';
import { activateScreen } from '../layers/actions/activateScreen';
import { copyLayersAcross } from '../layers/actions/copyLayers';
import { createLayers } from '../layers/actions/createLayers';
import { clearRegion, deleteLayers, deleteSelectedLayers } from '../layers/actions/deleteLayers';
import { nameLayer, noteRegion, refTo } from '../layers/actions/layerRefs';
import { commitLayerWindows, sendLayerWindowChange, type WindowChange } from '../layers/actions/layerWindows';
import { orderLayer } from '../layers/actions/orderLayer';
import { replaceLayerSource } from '../layers/actions/replaceLayerSource';
import { selectLayers } from '../layers/actions/selectLayers';
import { cropSetting } from '../layers/attributes/cropSection';
import { opacitySection } from '../layers/attributes/effectSections';
import { previewKeyFrames } from '../layers/attributes/keyFrameSection';
import { endColourPick } from '../layers/attributes/openColourPick';
import { beginColourPick } from '../layers/attributes/pickKeyColour';
import { dropSourceOnScreen } from '../layers/drop/dropSource';
import type { EditorLayer } from '../layers/editorTypes';
import { layerHistoryAtom, undoLayerEdit } from '../layers/history/layerHistory';
import { useEditorStore } from '../layers/layerEditorStore';
import { applyLayerLayoutTemplate } from '../layers/layouts/applyLayerLayoutTemplate';
import { layerLayouts } from '../layers/layouts/layoutLibrary';
import { useLiveBkgEditStore } from '../layers/liveBkg/liveBkgEditStore';
import { saveLiveBKGConfig } from '../layers/liveBkg/saveLiveBkg';
import { findLayerObstacle } from '../layers/lookups/editLock';
import { dropOsd } from '../layers/osd/dropOsd';
import { placementActions } from '../layers/placement/placementActions';
import { toggleLayersLock } from '../layers/placement/toggleLayersLock';
import { findToolObstacles } from '../layers/placement/toolbarState';
import { presetsAtom } from '../scenes/list/presets';
import { loadPresetFromList } from '../scenes/load/loadPresetFromList';
import { presetDialogAtom } from '../scenes/panel/presetDialog';
import { createPresetForm } from '../scenes/save/presetForm';
import { type SaveTarget, savePreset } from '../scenes/save/savePreset';
import { actionNotesAtom } from '../scenes/switching/actionNotes';
import { pressBlack, pressFreeze } from '../scenes/switching/holdScreens';
import { moveTBar } from '../scenes/switching/moveTBar';
import { pressPgmEdit, setScreenPgmEdit } from '../scenes/switching/pgmEdit';
import { isHeldAs } from '../scenes/switching/switchObstacles';
import { cutScreens, matchProgramme, takeAfter } from '../scenes/switching/switchScreens';
import { Turn } from '../scenes/switching/Turn';
import { edgeMarkSection } from '../screens/blending/overlapSettings';
import { changeScreenShares } from '../screens/model/changeScreenShares';
import { chooseScreens } from '../screens/model/chooseScreens';
import { listShares } from '../screens/model/memberShares';
import { readChoice, selectScreensForEdit } from '../screens/model/screenSelection';
import type { ScreenShare } from '../screens/model/screenSetting';
import { screenColourSection } from '../screens/settings/imageQuality';
import { outputLocationSection } from '../screens/settings/outputLocation';
import { readScreen } from '../screens/stores/screenStore';
import { testPatternSetting } from '../screens/testPattern/createTestPatternForm';

vi.mock('../foundation/logging/logger');

const PROGRAMME = { guid: MAIN, sceneType: RegionFlag.PGM } as const;

let page: Awaited<ReturnType<typeof startVirtualPage>>;
beforeAll(async () => (await startVirtualPage()).stop());
beforeEach(async () => {
  page = await startVirtualPage();
});
afterEach(() => page.stop());

const otherCuts = (swapEnable = OnOff.on, seq?: number) =>
  page.other('POST vexhub/screen/cut', {
    seq,
    body: [{ screenGuid: MAIN, direction: TakeDirection.PVW2PGM, swapEnable }],
  });

const findShown = (name: string) =>
  useEditorStore.getState().layerList.find(({ general }) => general.name === name) ?? expect.unreachable();

/** Moves a layer of the preview, and leaves the request on its way. */
async function moveKeynote(): Promise<void> {
  const { sn, layerId, window } = findShown('Keynote');
  sendLayerWindowChange({ phase: 'stop', data: [{ sn, layerId, window: { ...window, x: window.x + 20 } }] });
  await pass(50);
}

/** Moves a layer of the preview. Its device answers after so long, and whatever is pressed next for it waits. */
function moveSlowly(delayMs: number): Promise<void> {
  page.service.faults.add({ kind: 'delay', endpoint: 'PUT layers/window', delayMs, times: 1 });
  return moveKeynote();
}

const editProgramme = (pgmEdit: OnOff) =>
  page.other('POST vexhub/screen/pgm-edit', { body: [{ screenGuid: MAIN, pgmEdit }] });

const OSD = { sn: A, sourceId: 1, name: '', width: 400, height: 200 };
const OSD_PLACE = { ...PROGRAMME, point: { x: 10, y: 10 } };

function dropInput() {
  const source = { sn: A, sourceId: 1, sourceType: LayerSourceType.input, name: '', width: 1920, height: 1080 };
  return dropSourceOnScreen(source, { ...PROGRAMME, point: { x: 10, y: 10 } });
}
const moveSpeaker = () => {
  const { sn, layerId, window } = findShown('Speaker');
  return commitLayerWindows([{ sn, layerId, window: { ...window, x: window.x + 40 } }]);
};
const applyLayout = () => applyLayerLayoutTemplate(layerLayouts.atom.get().templates?.[0] ?? expect.unreachable());
/** Makes a click that a busy page takes up only after this time. */
const clickLate = (press: () => unknown) => () => void setTimeout(takeUpClick, 700, performance.now(), press);

test.each<[string, () => unknown, EndpointName?]>([
  ['CLEAR that waits for an edit', () => clearRegion(PROGRAMME)],
  ['a new layer that waits for an edit', dropInput],
  ['a new layer that is assessed slowly', dropInput, 'PUT system/auxiliary/assess/layers-create'],
  [
    'a copy that is assessed slowly',
    () => copyLayersAcross([findShown('Speaker')], LayerCopyType.normal),
    'PUT system/auxiliary/assess/layers-copy',
  ],
  ['a layout that waits for an edit', applyLayout],
  ['a layout that is looked up slowly', applyLayout, 'GET layers/template'],
  ['a move that waits for an edit', moveSpeaker],
  ['a move that is assessed slowly', moveSpeaker, 'PUT system/auxiliary/assess/layers-window'],
  ['CLEAR that a busy page takes up late', clickLate(() => clearRegion(PROGRAMME))],
  ['a new layer that a busy page takes up late', clickLate(dropInput)],
  ['a layout that a busy page takes up late', clickLate(applyLayout)],
])('%s never reaches the look that another console has put on air since', async (_, press, endpoint) => {
  editProgramme(OnOff.on);
  await Promise.all([layerLayouts.load(A), pass(500)]);
  activateScreen(PROGRAMME);
  if (endpoint) page.service.faults.add({ kind: 'delay', endpoint, delayMs: 1000, times: 1 });
  else await moveSlowly(1000);
  page.toasts.length = 0;
  void press();
  await pass(100);
  otherCuts();
  await pass(300);
  const readOnAir = () => [
    readLookOnAir(page.service),
    page
      .device(A)
      .layerList.filter(({ layerIdObj }) => layerIdObj.sceneType === RegionFlag.PGM)
      .map(({ window }) => window),
  ];
  const onAir = readOnAir();
  await pass(3000);
  expect([readOnAir(), page.toasts.at(-1)]).toEqual([onAir, expect.stringContaining('has just changed')]);
});

const dragWindow = (layer: EditorLayer) => {
  const { sn, layerId, window } = layer;
  const refs = [refTo(layer)];
  return (step: number, phase: WindowChange['phase'] = 'move') =>
    sendLayerWindowChange({ phase, refs, data: [{ sn, layerId, window: { ...window, x: window.x + step } }] });
};

test.each([
  ['while a step is on its way', 'cancel', 1],
  ['while the hand rests', 'cancel', 300],
  ['as the layer is let go', 'stop', 1],
  ['as the drag is undone', 'undo', 1],
] as const)('the operator reads once why a drag ends whose layer another console cuts away %s', async (...row) => {
  const [, phase, delayMs] = row;
  otherCuts();
  await pass(1000);
  const step = dragWindow(findShown('Speaker'));
  step(10, phase === 'undo' ? 'stop' : 'move');
  await pass(300);
  setTimeout(otherCuts, delayMs);
  if (phase === 'undo') void undoLayerEdit();
  else step(20, phase === 'stop' ? phase : 'move');
  await pass(500);
  if (phase === 'cancel') step(0, phase);
  await pass(3000);
  expect(page.toasts).toEqual(['The screen has just changed. Check it and try again.']);
});

test('a drag that the operator ends by an own cut is no news', async () => {
  const step = dragWindow(findShown('Keynote'));
  step(10);
  await pass(300);
  expect(await runOut(cutScreens())).toBe(true);
  step(0, 'cancel');
  await pass(3000);
  expect([readAir(), page.toasts]).toEqual([PREPARED, []]);
});

test('a drop on a layer that another console cuts away before it is done selects no other one', async () => {
  const { sn, layerId: id, window } = findShown('Keynote');
  const point = { x: window.x + 5, y: window.y + 5 };
  const source = { sn: A, sourceId: 2, sourceType: LayerSourceType.input, name: '', width: 1920, height: 1080 };
  page.service.faults.add({ kind: 'delay', endpoint: 'GET layers/list-detail', delayMs: 300 });
  const dropped = dropSourceOnScreen(source, { guid: MAIN, sceneType: RegionFlag.PVW, point, layer: { sn, id } });
  await pass(100);
  otherCuts();
  await pass(3000);
  expect([await dropped, useEditorStore.getState().selectedLayerData]).toEqual([true, []]);
});

test('the second of two quick drops on air counts, however late a busy page takes it up', async () => {
  editProgramme(OnOff.on);
  await pass(500);
  const countOnAir = () =>
    page.device(A).layerList.filter(({ layerIdObj }) => layerIdObj.sceneType === RegionFlag.PGM).length;
  const count = countOnAir();
  void dropInput();
  clickLate(dropInput)();
  await pass(5000);
  expect([countOnAir(), page.toasts]).toEqual([count + 2, []]);
});

const replaceSource = ({ sn, layerId }: EditorLayer) =>
  replaceLayerSource({ sn, id: layerId }, { sourceId: 2, sourceType: LayerSourceType.input });
const replaceSpeaker = () => replaceSource(findShown('Speaker'));

async function drag(entry: WindowEntry): Promise<void> {
  sendLayerWindowChange({ phase: 'move', data: [entry] });
  await pass(100);
  sendLayerWindowChange({ phase: 'stop', data: [entry] });
}

test.each<[string, EndpointName, () => Promise<boolean>, () => unknown]>([
  ['another source', 'PUT layers/source', replaceSpeaker, () => editProgramme(OnOff.off)],
  ['a layout', 'PUT layers/template/select', applyLayout, () => otherCuts()],
])('%s that got no answer is not sent again to a programme that is closed or another one by then', async (...row) => {
  const [, endpoint, press, change] = row;
  editProgramme(OnOff.on);
  await Promise.all([layerLayouts.load(A), pass(500)]);
  activateScreen(PROGRAMME);
  const sent: string[] = [];
  page.onSend((name) => name === endpoint && sent.push(name));
  page.service.faults.add({ kind: 'stall', endpoint, times: 1 });
  const pressed = press();
  await pass(1000);
  change();
  await pass(60_000);
  expect([await pressed, sent]).toEqual([false, [endpoint]]);
});

const blackOnPage = () => void pressBlack();
const blackAtDesk = () => page.desk.press('functions', 'BLACK');

test.each<[string, string, () => void, string?]>([
  ['on the page', 'that', blackOnPage],
  ['at the desk', 'that', blackAtDesk],
  ['on the page', 'its end', blackOnPage, B],
  ['at the desk', 'its end', blackAtDesk, B],
])(
  'BLACK %s never ends what another console has blacked since, though a device has not followed %s',
  async (...row) => {
    const [, , press, lateSn] = row;
    press();
    await pass(3000);
    if (lateSn) page.meetNext('shared', { kind: 'halfDone', sn: lateSn });
    press();
    await pass(3000);
    page.other('POST vexhub/screen/ftb', { body: { ftb: { enable: OnOff.on, time: 0 }, screenGuidList: [MAIN] } });
    await pass(1000);
    changeScreenShares(B, (share) => ({ ...share, ftb: { ...share.ftb, enable: OnOff.off } }));
    await pass(100);
    press();
    await pass(3000);
    expect([A, B].map((sn) => page.device(sn).screenList.find(({ guid }) => guid === MAIN)?.ftb.enable)).toEqual([
      OnOff.on,
      OnOff.on,
    ]);
  },
);

test.each<[string, 'ftb' | 'freeze', () => unknown, boolean?]>([
  ['BLACK', 'ftb', blackOnPage],
  ['BLACK at the desk', 'ftb', blackAtDesk],
  ['BLACK that a busy page takes up late', 'ftb', clickLate(blackOnPage), true],
  ['FREEZE', 'freeze', () => pressFreeze()],
  ['FREEZE at the desk', 'freeze', () => page.desk.press('functions', 'FREEZE')],
  ['FREEZE that a busy page takes up late', 'freeze', clickLate(() => pressFreeze()), true],
])('%s does not end what another console has begun in the same moment, but the next press does', async (...row) => {
  const [, hold, press, isFirst = false] = row;
  const [other, ownPress] = [
    () =>
      hold === 'ftb'
        ? page.other('POST vexhub/screen/ftb', { body: { ftb: { enable: OnOff.on, time: 0 }, screenGuidList: [MAIN] } })
        : page.other('POST vexhub/screen/freeze', { body: { freeze: OnOff.on, screenGuidList: [MAIN] } }),
    () => void press(),
  ];
  const readHolds = () =>
    [A, B].map((sn) => {
      const share = page.device(sn).screenList.find(({ guid }) => guid === MAIN);
      return hold === 'ftb' ? share?.ftb.enable : share?.freeze;
    });
  for (const act of isFirst ? [ownPress, other] : [other, ownPress]) {
    act();
    await pass(150);
  }
  await pass(3000);
  expect(readHolds()).toEqual([OnOff.on, OnOff.on]);
  press();
  await pass(3000);
  expect(readHolds()).toEqual([OnOff.off, OnOff.off]);
});

test('PGM EDIT on the page does not begin again what a small desk has just ended', async () => {
  const readEdit = () => page.device(A).screenList.find(({ guid }) => guid === MAIN)?.pgmEdit;
  void pressPgmEdit(MAIN);
  await pass(3000);
  const before = readEdit();
  page.smallDesk.press('functions', 'PGM EDIT');
  await pass(150);
  void pressPgmEdit(MAIN);
  await pass(3000);
  expect([before, readEdit()]).toEqual([OnOff.on, OnOff.off]);
});

test('a preset that has waited leaves the screens alone that the operator has chosen since', async () => {
  selectScreensForEdit([LEFT_WING]);
  void savePreset({ ...createPresetForm(undefined), name: 'Wing' }, {});
  await pass(2000);
  const serial = presetsAtom.get().find(({ name }) => name === 'Wing')?.serial ?? 0;
  selectScreensForEdit([MAIN]);
  page.service.faults.add({ kind: 'delay', endpoint: 'POST vexhub/preset/apply', delayMs: 2000, times: 1 });
  const first = loadPresetFromList(Seeded.film);
  await pass(500);
  const loads = [first, loadPresetFromList(serial)];
  await pass(500);
  selectScreensForEdit([MAIN, LEFT_WING]);
  await pass(10_000);
  expect([await Promise.all(loads), readChoice()]).toEqual([
    [true, true],
    [MAIN, LEFT_WING],
  ]);
});

test.each<[string, () => Promise<unknown>]>([
  ['loads on air', () => loadPresetFromList(Seeded.film)],
  ['is saved', () => savePreset({ ...createPresetForm(undefined), name: 'Next' }, {})],
])('a preset that %s after a wait has the effect that was set at its press', async (_, press) => {
  const sent: string[] = [];
  page.onSend((name, body) => /preset.(apply|create)$/.test(name) && sent.push(body));
  const type = SwitchEffectType.FADE;
  useEditorStore.setState({ loadToState: RegionFlag.PGM, switchEffect: { type, time: 400 } });
  await moveSlowly(1000);
  const done = press();
  await pass(100);
  useEditorStore.setState({ switchEffect: { type, time: 900 } });
  await runOut(done);
  expect(sent).toEqual([expect.stringContaining('"time":400')]);
});

test('captions that wait are not added to the look that another console has put on air since', async () => {
  useEditorStore.setState({ loadToState: RegionFlag.PGM });
  await moveSlowly(1000);
  const load = loadPresetFromList(Seeded.captions);
  await pass(100);
  otherCuts();
  expect([await runOut(load), readAir(), page.toasts]).toEqual([
    false,
    PREPARED,
    [expect.stringContaining('another console has just switched')],
  ]);
});

test.each<[string, () => Promise<unknown>, unknown]>([
  ['captions for the PVW are loaded', () => loadPresetFromList(Seeded.captions), true],
  ['the PVW is saved', () => savePreset({ ...createPresetForm(undefined), name: 'New' }, {}), undefined],
])('%s after a wait though another console works on the PGM meanwhile', async (_, press, outcome) => {
  editProgramme(OnOff.on);
  await moveSlowly(1000);
  const pressed = press();
  await pass(100);
  page.other('PUT layers/window', moveOf('Speaker'));
  expect([await runOut(pressed), page.toasts]).toEqual([outcome, []]);
});

test('a preset that waits is not dropped for one that leaves out some of its screens', async () => {
  selectScreensForEdit([LEFT_WING]);
  void savePreset({ ...createPresetForm(undefined), name: 'Wing' }, {});
  await pass(2000);
  const serial = presetsAtom.get().find(({ name }) => name === 'Wing')?.serial ?? 0;
  page.service.faults.add({ kind: 'delay', endpoint: 'POST vexhub/preset/apply', delayMs: 2000, times: 1 });
  const loads = [loadPresetFromList(Seeded.keynote)];
  await pass(500);
  loads.push(loadPresetFromList(Seeded.film), loadPresetFromList(serial));
  await pass(10_000);
  const readPreview = (screen: string) =>
    useEditorStore
      .getState()
      .layerList.filter(({ layerIdObj }) => layerIdObj.sceneType === RegionFlag.PVW && layerIdObj.screenGuid === screen)
      .map(({ general }) => general.name);
  expect([await Promise.all(loads), page.toasts]).toEqual([[true, true, true], []]);
  expect([MAIN, LEFT_WING].map(readPreview)).toEqual([['Film', 'BKG', 'Film', 'BKG'], ['BKG']]);
});

/** Another console changes the layers of the first switcher, and no report tells of it. */
function changeUnseen(name: string, body: unknown): void {
  const { ip, port } = page.device(A).baseInfo;
  const headers = { source: 'other', ip, port: String(port) };
  page.service.carryOut({ name, body, query: new URLSearchParams(), headers }, () => true);
}

const readAir = () => readLookOnAir(page.service);

/** Makes the request with which another console moves a layer. */
function moveOf(name: string) {
  const { sn, layerId, window } = findShown(name);
  return { sn, body: [{ layerId, window: { ...window, x: window.x + 40 } }] };
}

/** Lists what leaves from now on for the programme or a preset. */
function noteSentToAir(): string[] {
  const sent: string[] = [];
  page.onSend((name) => /^POST.*(screen.(cut|take|tbar)|preset.(create|apply))$/.test(name) && sent.push(name));
  return sent;
}

test.each<[string, () => unknown]>([
  ['copy', () => copyLayersAcross([findShown('Keynote')], LayerCopyType.normal)],
  ['layout', applyLayout],
])('CUT right after a %s of its own operator brings the new look on air', async (_, edit) => {
  await Promise.all([layerLayouts.load(A), pass(500)]);
  activateScreen({ guid: MAIN, sceneType: RegionFlag.PVW });
  void edit();
  await pass(5);
  expect([await runOut(cutScreens()), page.toasts]).toEqual([true, []]);
});

/** Gives a live background with another input on all its places. */
const withInput = (item: LiveBkgItem): LiveBkgItem => ({
  ...item,
  sourceList: item.sourceList.map((source) => ({
    ...source,
    primary: { sourceId: 6, sourceType: LayerSourceType.input },
  })),
});

/** Another console gives the preview another background. */
async function changeBackground(source: { general: SourceReference }): Promise<void> {
  const isPrepared = ({ layerIdObj: { type, sceneType, screenGuid } }: LayerRecord) =>
    type === LayerTypeBit.bkg && sceneType === RegionFlag.PVW && screenGuid === MAIN;
  const { layerId } = page.device(A).layerList.find(isPrepared) ?? expect.unreachable();
  page.other('PUT layers/source', { sn: A, body: [{ layerId, source }] });
  await pass(1000);
}

test('two quick cuts count though the PVW has another background, and a text lies over the programme', async () => {
  await changeBackground({ general: { sourceId: 0, sourceType: LayerSourceType.solidColorBKG } });
  const cuts = [cutScreens(), cutScreens()];
  await pass(5000);
  expect([await Promise.all(cuts), page.toasts]).toEqual([[true, true], []]);
});

test('quick cuts and matches count on two screens at once', async () => {
  const first = cutScreens();
  selectScreensForEdit([MAIN, LEFT_WING]);
  const others = [cutScreens(), matchProgramme(), cutScreens()];
  await pass(5000);
  expect([await Promise.all([first, ...others]), page.toasts]).toEqual([[true, true, true, true], []]);
});

/** Takes up a click that was made at an earlier moment, as a busy page does. */
function takeUpClick<Result>(clickedAtMs: number, press: () => Result): Result {
  vi.stubGlobal('event', { timeStamp: clickedAtMs, view: null });
  const result = press();
  vi.stubGlobal('event', undefined);
  return result;
}

const _clickScreen = (guid: string) => void takeUpClick(performance.now(), () => chooseScreens([guid]));

test.each<[string, () => unknown, number?]>([
  ['', () => {}],
  [
    ', though all its requests have one number',
    async () => {
      for (const seq of [7, 7]) {
        otherCuts(OnOff.on, seq);
        await pass(4000);
      }
    },
    7,
  ],
])('CUT right after another console has cut does not bring the old look back on air%s', async (_, hinder, seq) => {
  await hinder();
  otherCuts(OnOff.on, seq);
  const isShown = () => isEqual(namesOf(useEditorStore.getState().layerList), PREPARED);
  await passUntil('the page shows it', isShown);
  await pass(350);
  expect([await runOut(cutScreens()), readAir()]).toEqual([false, PREPARED]);
  expect(page.toasts).toEqual([expect.stringContaining('another console has just switched')]);
  await pass(100);
  const quick = [cutScreens(), cutScreens()];
  expect([await runOut(Promise.all(quick)), readAir()]).toEqual([[true, true], PREPARED]);
});

test('a click on SAVE overwrites no preset that a key of the desk has named after it', async () => {
  page.desk.press('functions', 'SAVE');
  await pass(1000);
  const clickedAtMs = performance.now();
  await pass(100);
  page.desk.press('presets', 'Film');
  await pass(1000);
  const target = presetDialogAtom.get() as SaveTarget;
  expect(target).toMatchObject({ kind: 'save', serial: Seeded.film });
  const sent = noteSentToAir();
  const save = (atMs: number) => runOut(takeUpClick(atMs, () => savePreset(createPresetForm(undefined), target)));
  expect([await save(clickedAtMs), sent]).toEqual([expect.stringContaining('Nothing was saved: a key'), []]);
  expect([await save(performance.now()), sent.length]).toEqual([undefined, 1]);
});

test('what waits for a region ends with its project, also where a cut has replaced a look before', async () => {
  expect(await runOut(cutScreens())).toBe(true);
  await pass(1000);
  const findEnd = noteRegion({ sn: A, layerIdObj: { screenGuid: MAIN, sceneType: RegionFlag.PVW } });
  expect(findEnd()).toBeUndefined();
  closeProject();
  expect(findEnd()).toBe('given up');
});

test('LOAD TO PGM at the desk of a busy page does not count in the project that is opened before it is taken up', async () => {
  const projectId = getCurrentProjectId() ?? '';
  page.drawFor(3000);
  page.desk.press('functions', 'LOAD TO PGM');
  await pass(100);
  closeProject();
  openProject(projectId);
  await pass(10_000);
  expect(useEditorStore.getState().loadToState).toBe(RegionFlag.PVW);
});

test.each([
  ['', 0],
  [', also when no report tells of the first', 40],
])('the second of two quick clicks on CUT counts, however late a busy page takes it up%s', async (_, lostCount) => {
  const sent = noteSentToAir();
  page.delayReports(...Array<number[]>(lostCount).fill([]));
  void takeUpClick(performance.now(), () => cutScreens());
  await pass(100);
  const clickedAtMs = performance.now();
  await pass(4000);
  page.clearFaults();
  void takeUpClick(clickedAtMs, () => cutScreens());
  await pass(10_000);
  expect([sent.length, readAir()]).toEqual([2, OPENING]);
});

test.each<[string, () => unknown]>([
  ['at once', () => {}],
  ['before the page hears of the first', () => page.delayReports(...Array<number[]>(40).fill([400]))],
  ['on a busy page', () => page.drawFor(1000)],
])('CUT and MATCH PGM of a small desk both count: %s', async (_, delay) => {
  const sent = noteSentToAir();
  page.smallDesk.press('functions', 'CUT');
  delay();
  await pass(100);
  page.clearFaults();
  page.smallDesk.press('functions', 'MATCH PGM');
  await pass(5000);
  expect([sent, page.toasts, readAir()]).toEqual([['POST vexhub/screen/cut'], [], PREPARED]);
});

/** Lists where the devices have the T-bar, for each screen that has it mid-way. */
const readPlaces = () => [A, B].flatMap((sn) => page.device(sn).screenList.flatMap(({ tbar }) => tbar.percent || []));

test('a hand that moves the T-bar without a rest does not bring back what another console has just cut off the air', async () => {
  for (let to = 2; to <= 100; to += 2) {
    moveTBar({ from: to - 2, to });
    await pass(30);
    if (to === 50) otherCuts();
  }
  await pass(3000);
  expect([readAir(), page.toasts]).toEqual([PREPARED, [expect.stringContaining('has just changed')]]);
  expect(readPlaces()).toEqual([]);
});

const otherFades = (time: number) =>
  page.other('POST vexhub/screen/take', {
    body: [{ screenGuid: MAIN, switchEffect: { type: SwitchEffectType.FADE, time } }],
  });

test('BLACK works while another console fades what the T-bar has mid-way, and the end of that fade needs no step back', async () => {
  moveTBar({ from: 0, to: 50 });
  await pass(1000);
  otherFades(5000);
  await pass(500);
  blackOnPage();
  await pass(1000);
  const blacked = [A, B].map((sn) => page.device(sn).screenList.find(({ guid }) => guid === MAIN)?.ftb.enable);
  expect([blacked, useEditorStore.getState().tbarPercent]).toEqual([[OnOff.on, OnOff.on], 0]);
  await pass(8000);
  expect([readAir(), readPlaces(), page.toasts]).toEqual([PREPARED, [], [expect.stringContaining('has just changed')]]);
});

test('a T-bar move goes on when another console deletes the last layer on air of a device with an empty PVW', async () => {
  const deleteOnB = (region: RegionFlag) => {
    const isMeant = ({ layerIdObj }: LayerRecord) => layerIdObj.screenGuid === MAIN && layerIdObj.sceneType === region;
    const body = page.device(B).layerList.filter(isMeant);
    expect(body).not.toEqual([]);
    page.other('DELETE layers', { sn: B, body: body.map(({ layerId }) => ({ layerId })) });
  };
  deleteOnB(RegionFlag.PVW);
  await pass(1000);
  moveTBar({ from: 0, to: 50 });
  await pass(1000);
  deleteOnB(RegionFlag.PGM);
  await pass(3000);
  expect([readPlaces(), useEditorStore.getState().tbarPercent, page.toasts]).toEqual([[50, 50], 50, []]);
});

test.each<[string, () => unknown]>([
  ['cuts', () => otherCuts()],
  ['fades', () => otherFades(2000)],
])(
  'another console that %s one of two screens in the middle of a T-bar move leaves the other where the hand has it',
  async (_, change) => {
    await runOut(chooseScreens([MAIN, `${A}-2`]));
    moveTBar({ from: 0, to: 60 });
    await pass(100);
    expect(readPlaces()).toEqual([60, 60, 60]);
    change();
    await pass(500);
    expect(useEditorStore.getState().tbarPercent).toBe(60);
    await pass(2500);
    expect(readPlaces()).toEqual([60]);
  },
);

test('a page at rest leaves the trace of requests to the show', async () => {
  const trace = vi.mocked(httpTraceLogger.info).mockClear();
  await pass(60_000);
  expect(trace.mock.calls).toEqual([]);
});

test('a preset that is loaded while reports come in disorder goes on air, as nothing has changed since', async () => {
  const lots = createLots(createRandom(1));
  const drawDelaysMs = () => Array.from({ length: lots.pick([0, 1, 1, 1, 1, 2, 2]) ?? 1 }, () => lots.below(800));
  page.delayReports(...Array.from({ length: 500 }, drawDelaysMs));
  void loadPresetFromList(Seeded.film);
  await pass(2000);
  moveTBar({ from: 0, to: 50 });
  await pass(1000);
  expect([useEditorStore.getState().tbarPercent, page.toasts]).toEqual([50, []]);
});

test('a preset is saved at once, with a serial of its own, while another device is silent about one before', async () => {
  page.service.faults.add({ kind: 'drop', endpoint: 'POST vexhub/preset/create', times: 1 });
  const save = (name: string, guid: string) =>
    savePreset({ ...createPresetForm(undefined), name, screens: [guid] }, {});
  const silent = save('Silent', LEFT_WING);
  await pass(1000);
  const last = presetsAtom.get().at(-1)?.serial ?? 0;
  const quick = save('Quick', `${B}-2`);
  await pass(1000);
  expect(useEditorStore.getState().screenBlockList).toMatchObject([{ guid: LEFT_WING }]);
  expect(page.device(B).presetList.at(-1)).toMatchObject({ name: 'Quick', serial: last + 2 });
  await pass(30_000);
  expect([await quick, await silent]).toEqual([undefined, expect.anything()]);
});

test('a preset is saved as soon as another console has brought its T-bar back', async () => {
  const moveOther = (percent: number) =>
    page.other('POST vexhub/screen/tbar', { body: [{ screenGuid: MAIN, percent }] });
  moveOther(40);
  await pass(2000);
  expect(useEditorStore.getState().tbarPercent).toBe(40);
  moveOther(0);
  const save = savePreset({ ...createPresetForm(undefined), name: 'Whole' }, {});
  await pass(5000);
  expect(await save).toBeUndefined();
});

test('a save that nobody answers lets no cut go, since the look may still be saved', async () => {
  page.meetNext('command', { kind: 'slowCommand', delayMs: 8000 });
  void savePreset({ ...createPresetForm(undefined), name: 'Late' }, {});
  await pass(3000);
  const cut = cutScreens();
  await pass(20_000);
  expect([await cut, readAir()]).toEqual([false, OPENING]);
});

test('a preset says after two seconds for what it waits, until it goes or another one takes its place', async () => {
  const save = new Turn(ScreenLoadingType.save).hold([MAIN]);
  const loads = [loadPresetFromList(Seeded.keynote)];
  await pass(2500);
  const note = { kind: 'waiting', action: 'load', reason: expect.stringContaining('Saving preset') };
  expect(actionNotesAtom.get()).toEqual([{ ...note, object: 'Keynote' }]);
  loads.push(loadPresetFromList(Seeded.film));
  await pass(2500);
  expect(actionNotesAtom.get()).toEqual([{ ...note, object: 'Film' }]);
  save.finish(true);
  await pass(3000);
  expect([await Promise.all(loads), actionNotesAtom.get()]).toEqual([[false, true], []]);
});

test.each<[string, () => void]>([
  ['too long', () => {}],
  ['until the connection is lost', () => page.disconnectAll()],
])('a preset that waits %s does not go on air any more, and the operator hears so', async (_, interrupt) => {
  const save = new Turn(ScreenLoadingType.save).hold([MAIN]);
  useEditorStore.setState({ loadToState: RegionFlag.PGM });
  const load = loadPresetFromList(Seeded.film);
  await pass(500);
  interrupt();
  await pass(6000);
  save.finish(true);
  await pass(3000);
  expect([await load, readAir()]).toEqual([false, OPENING]);
  expect(page.toasts).toContainEqual(expect.stringContaining('Failed to load preset'));
});

test('a turning knob does not go on with another layer after a cut that was given up', async () => {
  page.meetNext('command', { kind: 'slowCommand', delayMs: 20_000 });
  void cutScreens();
  await pass(19_000);
  const name = nameLayer(findShown('Keynote'));
  let hand = opacitySection.setting.begin([findShown('Keynote')]);
  let opacity = 20;
  /** Turns the knob a little. Where its gesture was ended, it begins another one with the layer that has the name. */
  async function turn(): Promise<void> {
    opacity = (opacity + 1) % 100;
    const move = () => hand.move(() => opacity);
    if (!move()) {
      hand = opacitySection.setting.begin(useEditorStore.getState().layerList.filter((one) => nameLayer(one) === name));
      move();
    }
    await pass(20);
  }
  while (isEqual(readAir(), OPENING)) await turn();
  const readOpacities = () => page.device(A).layerList.map((layer) => layer.opacity);
  const before = readOpacities();
  for (let step = 0; step < 100; step++) await turn();
  void hand.end();
  await pass(5000);
  expect(readOpacities()).toEqual(before);
});

test('the late report of a cut that was given up leaves Undo on the other screens of its devices', async () => {
  const countLayers = () => page.device(A).layerList.filter((one) => one.layerIdObj.screenGuid === LEFT_WING).length;
  const count = countLayers();
  selectScreensForEdit([LEFT_WING]);
  const entry = {
    layerIdObj: { type: LayerTypeBit.normal, sceneType: RegionFlag.PVW, attachScreenId: 2 },
    source: { general: { sourceId: 1, sourceType: LayerSourceType.input } },
    window: { x: 0, y: 0, width: 640, height: 360 },
  };
  await runOut(createLayers(A, [entry]));
  expect(countLayers()).toBe(count + 1);
  selectScreensForEdit([MAIN]);
  page.meetNext('command', { kind: 'slowCommand', delayMs: 20_000 });
  expect([await runOut(cutScreens()), readAir()]).toEqual([false, OPENING]);
  await pass(20_000);
  expect(readAir()).toEqual(PREPARED);
  selectScreensForEdit([LEFT_WING]);
  page.toasts.length = 0;
  expect([await runOut(undoLayerEdit()), countLayers(), page.toasts]).toEqual([true, count, []]);
});

test('the late reports of a cut bring no old look back, and stop no later cut', async () => {
  const { faults } = page.service;
  const { takeReportDelaysMs } = faults;
  faults.takeReportDelaysMs = () => [4000];
  const cuts = [cutScreens()];
  await pass(100);
  faults.takeReportDelaysMs = takeReportDelaysMs;
  await pass(2900);
  cuts.push(cutScreens());
  await pass(1100);
  page.toasts.length = 0;
  cuts.push(cutScreens());
  await pass(3000);
  expect([await Promise.all(cuts), readAir(), page.toasts]).toEqual([[false, true, true], PREPARED, []]);
});

test('a long take that had to wait is followed to its end', async () => {
  useEditorStore.setState({ switchEffect: { type: SwitchEffectType.FADE, time: 10_000 } });
  page.service.faults.add({ kind: 'delay', endpoint: 'POST vexhub/screen/take', delayMs: 500 });
  const take = takeAfter(async () => {
    await new Promise((resolve) => setTimeout(resolve, 4800));
    return true;
  });
  await pass(20_000);
  expect([await take, readAir(), page.toasts]).toEqual([true, PREPARED, []]);
});

test('what was selected before a lost connection stays selected only if it is the same layer', async () => {
  const layers = ['Keynote', 'Presenter'].map(findShown);
  useEditorStore.getState().setSelectedLayerIdData(layers.map(({ sn, layerId }) => ({ sn, id: layerId })));
  page.disconnectAll();
  const body = [
    { layerId: layers[0]?.layerId ?? 0, source: { general: { sourceId: 2, sourceType: LayerSourceType.input } } },
  ];
  page.other('PUT layers/source', { sn: A, body });
  await pass(10_000);
  expect(useEditorStore.getState().selectedLayerIdData).toEqual([{ sn: A, id: layers[1]?.layerId }]);
});

test.each<[string, (layer: EditorLayer) => unknown]>([
  ['a deletion', ({ sn, layerId }) => deleteLayers([{ sn, id: layerId }])],
  ['another source', replaceSource],
  ['a move', ({ sn, layerId, window }) => commitLayerWindows([{ sn, layerId, window: { ...window, x: 40 } }])],
  ['a drag', ({ sn, layerId, window }) => drag({ sn, layerId, window: { ...window, x: 40 } })],
  ['a knob', (layer) => opacitySection.setting.set([layer], () => 40)],
])('%s after a lost connection reaches no layer that has got the id of the meant one meanwhile', async (_, press) => {
  page.disconnectAll();
  otherCuts();
  page.service.faults.add({ kind: 'delay', endpoint: 'GET layers/list-detail', delayMs: 500 });
  await passUntil('the connection is back', () => serviceConnectionAtom.get().state === 'connected');
  const readLayers = () => page.device(A).layerList;
  const before = readLayers();
  void press(findShown('Keynote'));
  await pass(5000);
  expect(readLayers()).toEqual(before);
});

test.each([
  ['swapped', OnOff.on],
  ['copied', OnOff.off],
])('the end of a colour pick finds the cursor where another console has %s its layer', async (_, swapEnable) => {
  beginColourPick(findShown('Keynote'), () => {});
  await pass(500);
  otherCuts(swapEnable);
  await pass(1000);
  const readCutouts = () =>
    page.device(A).layerList.map(({ cutout }) => cutout.cursor.enable || cutout.intelligence.enable);
  expect(readCutouts()).toContain(OnOff.on);
  endColourPick();
  await pass(1000);
  expect(readCutouts()).not.toContain(OnOff.on);
});

test('a cursor that another console has just cut to air goes as soon as a reading shows where it is', async () => {
  page.service.faults.add({ kind: 'delay', delayMs: 150 });
  beginColourPick(findShown('Keynote'), () => {});
  await pass(1000);
  otherCuts();
  endColourPick();
  await pass(600);
  expect(page.device(A).layerList.filter(({ cutout }) => cutout.cursor.enable || cutout.intelligence.enable)).toEqual(
    [],
  );
});

const readOsd = () => page.device(A).layerList.find(({ layerIdObj }) => layerIdObj.type === LayerTypeBit.osd);

/** Loses the connection. The first reading after it fails. */
function loseConnection(): void {
  page.service.faults.add({ kind: 'refusal', code: 77, endpoint: 'GET layers/list-detail', times: 2 });
  page.disconnectAll();
}

/** Begins to replace a picture over the programme, which is hidden meanwhile. Gives the one that was on air. */
async function replacePicture(): Promise<LayerRecord> {
  void setScreenPgmEdit(MAIN, true);
  await pass(500);
  const picture = page.device(A).pictureList.find(({ pictureObj }) => pictureObj.type === PictureType.OSD);
  const source = {
    sn: A,
    sourceId: picture?.pictureId ?? expect.unreachable(),
    sourceType: LayerSourceType.pictureOSD,
    name: '',
    width: 400,
    height: 200,
  };
  const drop = (x: number) => dropOsd(source, { ...PROGRAMME, point: { x, y: 5 } });
  void drop(5);
  await pass(1500);
  const before = readOsd() ?? expect.unreachable();
  page.meetNext('command', { kind: 'slowAnswer', delayMs: 500 });
  // No report tells that it is hidden.
  page.delayReports([], []);
  void drop(90);
  await pass(100);
  expect([before.enable, readOsd()?.enable]).toEqual([OnOff.on, OnOff.off]);
  return before;
}

test.each<[string, () => unknown]>([
  ['the project is closed', () => closeProject()],
  [
    'PGM Edit is off',
    () => page.other('POST vexhub/screen/pgm-edit', { body: [{ screenGuid: MAIN, pgmEdit: OnOff.off }] }),
  ],
  ['the connection was lost', loseConnection],
])('a picture over the programme that is being replaced is on air again when %s by then', async (_, end) => {
  const before = await replacePicture();
  end();
  await pass(5000);
  expect(readOsd()).toEqual(before);
});

test.each<[string, (picture: LayerRecord) => unknown, OnOff]>([
  ['is on air again when its device is back', () => {}, OnOff.on],
  ['stays off air when the project is closed before its device is back', () => closeProject(), OnOff.off],
  [
    'stays off air when another console has changed it as soon as its device was back',
    ({ layerId, window }) =>
      page.service.happen(({ getDevice }) => {
        const hidden = getDevice(A).layerList.find((layer) => layer.layerId === layerId);
        if (hidden) hidden.window = { ...window, x: 700 };
      }),
    OnOff.off,
  ],
])('a picture over the programme that is being replaced %s', async (_, change, enable) => {
  const before = await replacePicture();
  page.service.cause(A, 'condition', { online: DeviceOnlineState.offline });
  await pass(20_000);
  change(before);
  page.service.cause(A, 'condition', { online: DeviceOnlineState.online });
  await pass(20_000);
  expect(readOsd()).toMatchObject({ enable, source: before.source });
});

test('a picture that another console puts in the place of the one being replaced stays where it is', async () => {
  const { layerId, layerIdObj, source, window } = await replacePicture();
  page.other('DELETE layers', { sn: A, body: [{ layerId }] });
  page.other('PUT layers/create', { sn: A, body: [{ layerIdObj, source, window: { ...window, x: 700 } }] });
  const theirs = readOsd();
  expect(theirs).toMatchObject({ layerId, enable: OnOff.on });
  await pass(5000);
  expect(readOsd()).toEqual(theirs);
});

test('an undo takes no layer away that another console has made while the answer was lost', async () => {
  const layerIdObj = { type: LayerTypeBit.normal, sceneType: RegionFlag.PVW, attachScreenId: 1 };
  const toEntry = (sourceId: number) => ({
    layerIdObj,
    source: { general: { sourceId, sourceType: LayerSourceType.input } },
    window: { x: 0, y: 0, width: 640, height: 360 },
  });
  const readSources = () =>
    page
      .device(A)
      .layerList.filter(({ layerIdObj }) => layerIdObj.screenGuid === MAIN && layerIdObj.sceneType === RegionFlag.PVW)
      .map(({ source }) => source.general.sourceId);
  const before = readSources();
  page.meetNext('command', { kind: 'lostAnswer' });
  const made = createLayers(A, [toEntry(1)]);
  changeUnseen('PUT layers/create', [toEntry(2)]);
  await pass(5000);
  expect([(await made).length, readSources()]).toEqual([1, [...before, 2, 1]]);
  void undoLayerEdit();
  await pass(3000);
  expect(readSources()).toEqual([...before, 2]);
});

test('a deletion whose answer and reports are lost can be undone, and so can the edits before it', async () => {
  const readNames = () =>
    page
      .device(A)
      .layerList.filter(({ layerIdObj }) => layerIdObj.screenGuid === MAIN && layerIdObj.sceneType === RegionFlag.PVW)
      .map(({ general, window }) => [general.name, window.x]);
  const before = readNames();
  await moveSlowly(0);
  const { sn, layerId } = findShown('Presenter');
  page.meetNext('command', { kind: 'lostAnswer' });
  page.delayReports(...Array<number[]>(3).fill([]));
  const deleted = deleteLayers([{ sn, id: layerId }]);
  await pass(3000);
  page.clearFaults();
  for (let count = 0; count < 2; count++) {
    void undoLayerEdit();
    await pass(5000);
  }
  expect([await deleted, readNames().toSorted(), page.toasts]).toEqual([true, before.toSorted(), []]);
});

test('an undo that brings a layer back changes none of another look that comes before the answer', async () => {
  const { sn, layerId } = findShown('Keynote');
  void deleteLayers([{ sn, id: layerId }]);
  await pass(1000);
  page.meetNext('command', { kind: 'slowAnswer', delayMs: 1000 });
  void undoLayerEdit();
  await pass(500);
  otherCuts();
  const sent: string[] = [];
  page.onSend((name) => name.startsWith('PUT layers/') && sent.push(name));
  await pass(5000);
  expect(sent).toEqual([]);
});

test('key frames are played after the last edit, and hold their screen though the answer gets lost', async () => {
  const played: string[] = [];
  page.onSend((name) => name === 'PUT layers/key-frame/play' && played.push(name));
  await moveSlowly(1000);
  void previewKeyFrames([findShown('Keynote')]);
  await pass(500);
  expect(played).toEqual([]);
  page.meetNext('command', { kind: 'lostAnswer' });
  await pass(700);
  expect([played.length, findLayerObstacle(findShown('Keynote'))]).toEqual([1, 'keyFrame-previewing']);
  const { sn } = findShown('Keynote');
  void findDevices();
  await pass(200);
  // Else a mask would cover the editor.
  expect([page.service.state.devices[sn]?.baseInfo.status, readDeviceBaseInfo(sn)?.status]).toEqual([
    DeviceBusinessState.isBusy,
    DeviceBusinessState.businessFree,
  ]);
  await pass(10_000);
  expect(findLayerObstacle(findShown('Keynote'))).toBeUndefined();
});

const isMidWay = (guid: string) => isHeldAs([guid], ScreenLoadingType.tbar);

test('the T-bar of another console holds its own screen only', async () => {
  page.other('POST vexhub/screen/tbar', { body: [{ screenGuid: LEFT_WING, percent: 40 }] });
  await pass(70_000);
  expect([MAIN, LEFT_WING].map(isMidWay)).toEqual([false, true]);
  await moveSlowly(0);
  const undone = undoLayerEdit();
  await pass(1000);
  expect([await undone, page.toasts]).toEqual([true, []]);
});

test('the hand at this T-bar leaves the screen alone that another console has mid-way, until that is selected', async () => {
  const readWing = () => page.device(A).screenList.find(({ guid }) => guid === LEFT_WING)?.tbar.percent;
  page.other('POST vexhub/screen/tbar', { body: [{ screenGuid: LEFT_WING, percent: 40 }] });
  await pass(70_000);
  expect(moveTBar({ from: 30, to: 50 })).toBe('apart');
  expect(moveTBar({ from: 0, to: 100 })).toBe('moved');
  await pass(5000);
  expect([readAir(), readWing()]).toEqual([PREPARED, 40]);
  const cut = cutScreens();
  await pass(5000);
  expect(await cut).toBe(true);
  selectScreensForEdit([LEFT_WING]);
  expect([await runOut(cutScreens()), moveTBar({ from: 40, to: 0 })]).toEqual([false, 'moved']);
  await pass(5000);
  expect(readWing()).toBe(0);
});

test('a hand at this T-bar does not bring back what another one has moved', async () => {
  page.other('POST vexhub/screen/tbar', { body: [{ screenGuid: MAIN, percent: 60 }] });
  await pass(2000);
  expect(isMidWay(MAIN)).toBe(true);
  const percents = new Set<number | undefined>();
  page.onChange(({ after }) => {
    percents.add(after.devices[A]?.screenList.find(({ guid }) => guid === MAIN)?.tbar.percent);
  });
  moveTBar({ from: 0, to: 5 });
  await pass(1000);
  expect([[...percents], useEditorStore.getState().tbarPercent]).toEqual([[], 60]);
});

test('a hand whose first step with the move of another console is refused by the device has taken nothing over', async () => {
  const moveOther = (percent: number) =>
    page.other('POST vexhub/screen/tbar', { body: [{ screenGuid: MAIN, percent, swapEnable: OnOff.on }] });
  moveOther(40);
  await pass(3000);
  page.service.faults.add({ kind: 'refusal', code: 77, endpoint: 'POST vexhub/screen/tbar', times: 1 });
  moveTBar({ from: 40, to: 60 });
  await pass(1000);
  expect(page.toasts.splice(0)).toHaveLength(1);
  selectScreensForEdit([LEFT_WING]);
  await pass(1000);
  expect(moveTBar({ from: 0, to: 10 })).toBe('moved');
  moveOther(100);
  await pass(3000);
  expect(page.toasts).toEqual([]);
});

test('a T-bar that rests mid-way keeps its screen when a question about it gets no answer', async () => {
  moveTBar({ from: 0, to: 50 });
  await pass(1000);
  const percents = new Set<number>();
  const stop = useEditorStore.subscribe(({ tbarPercent }) => percents.add(tbarPercent));
  page.service.faults.add({ kind: 'refusal', code: 77, endpoint: 'GET vexhub/screen/tbar', times: 1 });
  await pass(4000);
  stop();
  expect([[...percents], isMidWay(MAIN)]).toEqual([[50], true]);
});

test('the operator hears that screens may be half on air when the service goes away during a move of the T-bar', async () => {
  moveTBar({ from: 0, to: 40 });
  await pass(1000);
  page.restart(10_000);
  await pass(3000);
  expect(page.toasts).toContainEqual(expect.stringMatching(/Stage left, Stage right.*on air/));
  await pass(20_000);
  expect([useEditorStore.getState().tbarPercent, isMidWay(MAIN)]).toEqual([40, true]);
});

test('a hand that goes on with a move that another console has just brought to its end brings nothing on air', async () => {
  moveTBar({ from: 0, to: 50 });
  await pass(2000);
  page.other('POST vexhub/screen/tbar', { body: [{ screenGuid: MAIN, percent: 100, swapEnable: OnOff.on }] });
  await pass(200);
  moveTBar({ from: 50, to: 60 });
  await pass(2000);
  const tbar = page.device(A).screenList.find(({ guid }) => guid === MAIN)?.tbar.percent;
  expect([readAir(), tbar, useEditorStore.getState().tbarPercent]).toEqual([PREPARED, 0, 0]);
});

test('a hand at the T-bar that has to wait is not stopped by what another console does on a screen of its own', async () => {
  const moveWing = (percent: number) =>
    page.other('POST vexhub/screen/tbar', { body: [{ screenGuid: LEFT_WING, percent, swapEnable: OnOff.on }] });
  moveWing(40);
  await pass(70_000);
  await moveSlowly(1000);
  moveTBar({ from: 0, to: 50 });
  await pass(100);
  moveWing(100);
  await pass(4000);
  expect([useEditorStore.getState().tbarPercent, page.toasts]).toEqual([50, []]);
});

test('while this T-bar rests mid-way, a screen of another console is held just as long as that has it mid-way', async () => {
  moveTBar({ from: 0, to: 50 });
  await pass(1000);
  const holds: unknown[] = [];
  for (const percent of [40, 0]) {
    page.other('POST vexhub/screen/tbar', { body: [{ screenGuid: LEFT_WING, percent }] });
    await pass(70_000);
    holds.push([MAIN, LEFT_WING].map(isMidWay));
  }
  expect(holds).toEqual([
    [true, true],
    [true, false],
  ]);
});

test('what waits for a silent device is dropped without a word of another look', async () => {
  for (let count = 0; count < 2; count++) page.meetNext('command', { kind: 'silence' });
  await moveSlowly(0);
  const cleared = clearRegion({ guid: MAIN, sceneType: RegionFlag.PVW });
  await pass(60_000);
  expect(await cleared).toBe(false);
  expect(page.toasts).not.toContainEqual(expect.stringContaining('has just changed'));
  expect(page.toasts).not.toEqual([]);
});

test.each<[string, () => unknown]>([
  ['a text', () => dropOsd({ ...OSD, sourceType: LayerSourceType.textOSD }, OSD_PLACE)],
  ['a picture', () => dropOsd({ ...OSD, sourceType: LayerSourceType.pictureOSD }, OSD_PLACE)],
  ['a layer', dropInput],
])('%s that is dropped on the programme behind a device which answers late is refused in words', async (_, drop) => {
  editProgramme(OnOff.on);
  await pass(1000);
  const readProgramme = () =>
    page.device(A).layerList.filter(({ layerIdObj }) => layerIdObj.sceneType === RegionFlag.PGM);
  const before = readProgramme();
  await moveSlowly(12_000);
  void drop();
  await pass(30_000);
  expect([readProgramme(), page.toasts]).toEqual([before, [expect.stringContaining('answered late')]]);
  void drop();
  await pass(3000);
  expect(readProgramme()).not.toEqual(before);
});

test('what is pressed right after a layout is meant for the look that this makes, though no way leads back', async () => {
  await Promise.all([layerLayouts.load(A), pass(500)]);
  activateScreen({ guid: MAIN, sceneType: RegionFlag.PVW });
  page.toasts.length = 0;
  const layout = applyLayerLayoutTemplate(layerLayouts.atom.get().templates?.[0] ?? expect.unreachable());
  page.service.faults.add({ kind: 'refusal', code: 77, endpoint: 'GET layers/list-detail', times: 1 });
  const cleared = clearRegion({ guid: MAIN, sceneType: RegionFlag.PVW });
  await pass(5000);
  expect([await layout, await cleared, page.toasts]).toEqual([true, true, []]);
});

test('a cut of another console on one screen leaves alone what waits for another screen', async () => {
  await moveSlowly(1000);
  const cleared = clearRegion({ guid: MAIN, sceneType: RegionFlag.PVW });
  await pass(100);
  page.other('POST vexhub/screen/cut', {
    body: [{ screenGuid: LEFT_WING, direction: TakeDirection.PVW2PGM, swapEnable: OnOff.on }],
  });
  await pass(4000);
  expect([await cleared, page.toasts]).toEqual([true, []]);
});

test('a cut that had not left when the connection was lost is not told as one that may be on air', async () => {
  await moveSlowly(1500);
  const cut = cutScreens();
  await pass(100);
  page.disconnectAll();
  await pass(5000);
  expect([await cut, readAir()]).toEqual([false, OPENING]);
  expect(page.toasts).not.toContainEqual(expect.stringContaining('during the switch'));
  expect(page.toasts).toContainEqual(expect.stringContaining('connection'));
});

test.each([0, 500])(
  'a cut brings the live background on air that the operator has saved before, in %i ms',
  async (delayMs) => {
    const [item = expect.unreachable()] = page.device(A).liveBkgSourceList;
    await changeBackground({ general: { sourceId: item.id, sourceType: LayerSourceType.liveBKG } });
    const arrived: string[] = [];
    page.onArrival((name) => void arrived.push(name));
    await moveSlowly(200);
    useLiveBkgEditStore.setState({ currentEditItem: { ...withInput(item), sn: A } });
    page.service.faults.add({ kind: 'delay', endpoint: 'POST interface/live-bkg/update', delayMs, times: 1 });
    const saved = saveLiveBKGConfig();
    expect([await runOut(Promise.all([cutScreens(), saved])), readAir()]).toEqual([[true, true], PREPARED]);
    const [save, cut] = ['POST interface/live-bkg/update', 'POST vexhub/screen/cut'].map((name) =>
      arrived.indexOf(name),
    );
    expect(save).toBeLessThan(cut ?? 0);
  },
);

test('an undo that has waited leaves the screen activated that the operator has turned to since', async () => {
  await moveSlowly(1000);
  const undone = undoLayerEdit();
  await pass(100);
  activateScreen({ guid: LEFT_WING, sceneType: RegionFlag.PVW });
  await pass(3000);
  expect([await undone, useEditorStore.getState().activatedScreen]).toMatchObject([true, { guid: LEFT_WING }]);
});

test.each<[string, () => unknown]>([
  ['cuts', () => otherCuts()],
  [
    'moves its layer',
    () => {
      const { sn, layerId, window } = findShown('Keynote');
      page.other('PUT layers/window', { sn, body: [{ layerId, window: { ...window, x: window.x + 40 } }] });
    },
  ],
])('the operator hears that an undo which has waited does nothing, since another console %s', async (_, change) => {
  await moveSlowly(1000);
  const undone = undoLayerEdit();
  await pass(100);
  change();
  await pass(3000);
  expect([await undone, page.toasts]).toEqual([false, [expect.stringContaining('Nothing was undone')]]);
});

test('after a drag that the cut of another console has ended, Undo says so once, and takes back the next edit', async () => {
  const step = dragWindow(findShown('Keynote'));
  step(10);
  await pass(300);
  otherCuts();
  await pass(2000);
  step(20, 'stop');
  await pass(2000);
  page.toasts.length = 0;
  expect([await runOut(undoLayerEdit()), layerHistoryAtom.get().canUndo]).toEqual([false, false]);
  expect(page.toasts).toEqual([expect.stringContaining('Nothing was undone')]);
  const { x } = findShown('Speaker').window;
  dragWindow(findShown('Speaker'))(10, 'stop');
  await pass(1000);
  expect([await runOut(undoLayerEdit()), findShown('Speaker').window.x]).toEqual([true, x]);
});

test('an undo behind an edit that is refused leaves the edit before it', async () => {
  await moveSlowly(0);
  const { window } = findShown('Keynote');
  page.service.faults.add({ kind: 'refusal', code: 77, endpoint: 'PUT layers/window', times: 1 });
  const { sn, layerId } = findShown('Presenter');
  const moved = commitLayerWindows([{ sn, layerId, window: { x: 0, y: 0, width: 400, height: 300 } }]);
  const undone = undoLayerEdit();
  await pass(3000);
  expect([await moved, await undone, findShown('Keynote').window]).toEqual([false, false, window]);
  const again = undoLayerEdit();
  await pass(3000);
  expect([await again, findShown('Keynote').window.x]).toEqual([true, window.x - 20]);
});

test('the second of two quick presses of LOCK unlocks', async () => {
  const { sn, layerId } = findShown('Keynote');
  useEditorStore.getState().setSelectedLayerIdData([{ sn, id: layerId }]);
  await moveSlowly(500);
  const locks = [toggleLayersLock(), toggleLayersLock()];
  await pass(3000);
  expect([await Promise.all(locks), findShown('Keynote').isLock]).toEqual([[true, true], OnOff.off]);
});

const switchKeynote = () => {
  const { sn: deviceSN, layerId: id } = findShown('Keynote');
  page.service.cause(A, 'deskCommand', { command: LayerCommandCode.layerEnable, index: 1, payload: { id, deviceSN } });
};

test.each<[string, (layerId: number) => unknown, () => unknown, (layer: EditorLayer) => unknown]>([
  [
    'the key that switches a layer off',
    (layerId) => page.send(A, 'PUT layers/switch', [{ layerId, enable: OnOff.off }]),
    switchKeynote,
    ({ enable }) => enable,
  ],
  [
    'LOCK',
    (layerId) => page.send(A, 'PUT layers/lock', [{ layerId, isLock: OnOff.on }]),
    toggleLayersLock,
    ({ isLock }) => isLock,
  ],
  [
    'the tool that has a layer follow its canvas',
    (layerId) => page.send(A, 'PUT layers/scale-mode', [{ layerId, mode: LayerScaleMode.followCanvas }]),
    placementActions.layerFollowCanvas,
    ({ scale }) => scale.mode,
  ],
])('two press %s at once, and the later press does not take the other back', async (_, otherPresses, press, read) => {
  const { sn, layerId } = findShown('Keynote');
  useEditorStore.getState().setSelectedLayerIdData([{ sn, id: layerId }]);
  const before = read(findShown('Keynote'));
  otherPresses(layerId);
  await passUntil('the page shows it', () => read(findShown('Keynote')) !== before);
  const after = read(findShown('Keynote'));
  await pass(300);
  press();
  await pass(1000);
  expect(read(findShown('Keynote'))).toBe(after);
  press();
  press();
  press();
  await pass(2000);
  expect([read(findShown('Keynote')), page.toasts]).toEqual([before, []]);
});

test('the operator hears that a layer was not deleted which the cut of another console has just put on air', async () => {
  otherCuts();
  await pass(2000);
  // The programme has fewer layers, so nothing in the preview has this id after the next cut.
  const { sn, layerId } = findShown('Speaker');
  const deleted = deleteLayers([{ sn, id: layerId }]);
  otherCuts();
  expect([await runOut(deleted), page.toasts]).toEqual([false, [expect.stringMatching(/has just changed/)]]);
});

test('the operator hears of a crop that a cut has overtaken, also on a layer whose deletion was refused before', async () => {
  const layer = findShown('Keynote');
  page.service.faults.add({ kind: 'refusal', code: 77, endpoint: 'DELETE layers', times: 1 });
  expect(await runOut(deleteLayers([{ sn: A, id: layer.layerId }]))).toBe(false);
  page.toasts.length = 0;
  page.meetNext('assessment', { kind: 'slowAnswer', delayMs: 300 });
  const cropped = cropSetting.set([layer], (crop) => ({ ...crop, enable: OnOff.on, left: 10 }));
  await pass(50);
  otherCuts();
  await pass(3000);
  expect([await cropped, page.toasts]).toEqual([false, [expect.stringMatching(/has just changed/)]]);
});

test('a layer comes to the front though the answer is lost, and the device has numbered its layers anew after a deletion', async () => {
  otherCuts();
  await pass(2000);
  const [back, middle] = useEditorStore
    .getState()
    .layerList.filter((layer) => layer.sn === A && layer.layerIdObj.type === LayerTypeBit.normal)
    .filter(({ layerIdObj }) => layerIdObj.screenGuid === MAIN && layerIdObj.sceneType === RegionFlag.PVW)
    .toSorted((one, other) => one.zorder - other.zorder);
  if (!back || !middle) expect.unreachable();
  expect(await runOut(deleteLayers([{ sn: A, id: middle.layerId }]))).toBe(true);
  page.meetNext('command', { kind: 'lostAnswer' });
  expect([await runOut(orderLayer(LayerZOrderType.Top, [back])), page.toasts]).toEqual([true, []]);
});

test('a layer is deleted without a word of its crop, which the device still judges', async () => {
  const { sn, layerId } = findShown('Keynote');
  page.meetNext('assessment', { kind: 'slowAnswer', delayMs: 300 });
  const cropped = cropSetting.set([findShown('Keynote')], (crop) => ({ ...crop, enable: OnOff.on, left: 10 }));
  await pass(50);
  expect(await runOut(deleteLayers([{ sn, id: layerId }]))).toBe(true);
  await pass(3000);
  expect([await cropped, page.toasts]).toEqual([false, []]);
});

test('a layer that a key has made just before the cut of another console is not told as missing', async () => {
  page.service.faults.add({ kind: 'delay', endpoint: 'GET layers/list-detail', delayMs: 1000 });
  page.meetNext('command', { kind: 'slowAnswer', delayMs: 1000 });
  const made = createKeyLayer({ guid: MAIN, sceneType: RegionFlag.PVW }, A, null);
  await pass(500);
  otherCuts();
  await pass(5000);
  expect([await made, page.toasts]).toEqual([undefined, []]);
  expect(page.device(A).layerList.filter(({ general }) => general.name.startsWith('Layer'))).toHaveLength(1);
});

/** Makes the request for a layer with this source and place. */
function layerAs({ layerIdObj, source, window }: EditorLayer, sceneType: RegionFlag, name: string) {
  const { type, attachScreenId, attachScreenType } = layerIdObj;
  const { sourceId, sourceType } = source.general;
  const place = { type, sceneType, attachScreenId, attachScreenType };
  return { layerIdObj: place, general: { name }, source: { general: { sourceId, sourceType } }, window };
}

/** Another console prepares so many layers with one source and place that its cut gives the ids on air to such. */
async function prepareTwins(layer: EditorLayer): Promise<void> {
  editProgramme(OnOff.on);
  for (let count = 0; count < 4; count++)
    page.other('PUT layers/create', { sn: A, body: [layerAs(layer, RegionFlag.PVW, 'Host')] });
  await pass(1000);
}

test.each<[string, Parameters<typeof page.meetNext>[1], () => void]>([
  ['late', { kind: 'slowAnswer', delayMs: 1500 }, () => {}],
  ['late, after a lost connection', { kind: 'slowAnswer', delayMs: 1500 }, () => page.disconnectAll()],
  ['lost with the connection', { kind: 'silence' }, () => page.disconnectAll()],
])(
  'a new layer whose answer is %s is not taken back from the look that another console has put on air since',
  async (_, fault, lose) => {
    const replaces = findShown('Speaker');
    const wanted = { ...replaces, source: findShown('Audience').source };
    await prepareTwins(wanted);
    page.meetNext('command', fault);
    const made = createLayers(A, [layerAs(wanted, RegionFlag.PGM, 'Layer')], { replaces });
    await pass(50);
    lose();
    otherCuts();
    const listNames = () => page.device(A).layerList.map(({ layerId, general }) => [layerId, general.name]);
    const before = listNames();
    await runOut(made);
    await pass(5000);
    expect(listNames()).toEqual(before);
  },
);

test.each<[string, (layerId: number) => void]>([
  ['opacity', (layerId) => page.other('PUT layers/opacity', { sn: A, body: [{ layerId, opacity: 50 }] })],
  ['name', (layerId) => page.other('PUT layers/general', { sn: A, body: [{ layerId, general: { name: 'Host' } }] })],
  [
    'place in the stack',
    () => {
      const { layerId } = findShown('Presenter');
      page.other('PUT layers/zorder', { sn: A, body: [{ layerId, zorder: { type: 1, para: 1 } }] });
    },
  ],
])(
  'a new layer replaces the old one after a lost connection though another console has changed its %s',
  async (_, change) => {
    const replaces = findShown('Keynote');
    const listIds = () => page.device(A).layerList.map(({ layerId }) => layerId);
    const before = listIds();
    page.meetNext('command', { kind: 'slowAnswer', delayMs: 1500 });
    const made = createLayers(A, [layerAs(replaces, RegionFlag.PVW, 'Layer')], { replaces });
    await pass(300);
    page.disconnectAll();
    const id = listIds().find((layerId) => !before.includes(layerId)) ?? expect.unreachable();
    change(id);
    const others = before.filter((layerId) => layerId !== replaces.layerId);
    expect([await runOut(made), listIds()]).toEqual([[{ sn: A, id }], [...others, id]]);
  },
);

test('the operator hears of a new layer that stays beside the old one after a long loss of the connection', async () => {
  const replaces = findShown('Keynote');
  const count = page.device(A).layerList.length;
  page.meetNext('command', { kind: 'slowAnswer', delayMs: 1500 });
  page.delayReports([]);
  const made = createLayers(A, [layerAs(replaces, RegionFlag.PVW, 'Layer')], { replaces });
  await pass(50);
  page.service.happen(({ state }) => void Object.assign(state.consoleSystem, { awayUntilMs: Date.now() + 12_000 }));
  page.disconnectAll();
  expect([await runOut(made), page.device(A).layerList.length]).toEqual([[], count + 1]);
  // Neither the old layer nor the new one could be deleted.
  expect(page.toasts).toEqual(Array(2).fill(expect.stringContaining('No connection')));
});

test.each([false, true])(
  'a turning knob leaves a layer with the same source and place alone that another console has put on air unseen, with reports missed: %s',
  async (areMissed) => {
    const speaker = findShown('Speaker');
    await prepareTwins(speaker);
    const { move } = opacitySection.setting.begin([speaker]);
    move(() => 90);
    await pass(500);
    changeUnseen('POST vexhub/screen/cut', [
      { screenGuid: MAIN, direction: TakeDirection.PVW2PGM, swapEnable: OnOff.on },
    ]);
    if (areMissed) noteMissedReports(A, [DeviceStoreKey.layerList]);
    await runOut(deviceManager.reloadSections(A, [DeviceStoreKey.layerList]));
    const findOnAir = () => page.device(A).layerList.find(({ layerId }) => layerId === speaker.layerId);
    const onAir = findOnAir();
    expect(onAir?.general.name).toBe('Host');
    move(() => 30);
    await pass(1000);
    expect(findOnAir()).toEqual(onAir);
  },
);

test('the end of a colour pick leaves the cursor of the next one, which begins at once on the same layer', async () => {
  const { layerId } = findShown('Keynote');
  beginColourPick(findShown('Keynote'), () => {});
  await pass(500);
  endColourPick();
  beginColourPick(findShown('Keynote'), () => {});
  await pass(1000);
  expect(page.device(A).layerList.find((layer) => layer.layerId === layerId)?.cutout.cursor.enable).toBe(OnOff.on);
});

test('the end of a colour pick leaves the cursor of another console at a layer with the same source', async () => {
  const { sn, layerId, cutout } = findShown('Keynote');
  const other = findShown('Slides left');
  const body = { layerId: other.layerId, cursor: { pos: { x: 9, y: 9 }, enable: OnOff.on }, type: cutout.type };
  page.other('PUT layers/cutout/color', { sn, body });
  beginColourPick(findShown('Keynote'), () => {});
  await pass(70_000);
  endColourPick();
  await pass(1000);
  const readCursor = (id: number) =>
    page.device(A).layerList.find((layer) => layer.layerId === id)?.cutout.cursor.enable;
  expect([layerId, other.layerId].map(readCursor)).toEqual([OnOff.off, OnOff.on]);
});

test('an undo is not lost to something else that fails on the same device', async () => {
  await moveSlowly(0);
  const { window } = findShown('Keynote');
  const undone = undoLayerEdit();
  page.service.faults.add({ kind: 'refusal', code: 77, endpoint: 'PUT layers/opacity', times: 1 });
  void opacitySection.setting.set([findShown('Speaker')], () => 40);
  await pass(3000);
  expect([await undone, findShown('Keynote').window.x]).toEqual([true, window.x - 20]);
});

test('two quick undos activate each the screen of their own step', async () => {
  selectScreensForEdit([MAIN, LEFT_WING]);
  const entry = {
    layerIdObj: { type: LayerTypeBit.normal, sceneType: RegionFlag.PVW, attachScreenId: 2 },
    source: { general: { sourceId: 1, sourceType: LayerSourceType.input } },
    window: { x: 0, y: 0, width: 640, height: 360 },
  };
  await Promise.all([createLayers(A, [entry]), pass(2000)]);
  await moveSlowly(0);
  const undone = [undoLayerEdit(), undoLayerEdit()];
  await pass(3000);
  expect([await Promise.all(undone), useEditorStore.getState().activatedScreen]).toMatchObject([
    [true, true],
    { guid: LEFT_WING },
  ]);
});

test('PGM EDIT at the desk closes the programme also where one of two devices has not followed the last press', async () => {
  async function press() {
    page.desk.press('functions', 'PGM EDIT');
    await pass(3000);
    return [A, B].map((sn) => page.device(sn).screenList.find(({ guid }) => guid === MAIN)?.pgmEdit);
  }
  await press();
  page.meetNext('shared', { kind: 'halfDone', sn: B });
  expect([await press(), await press()]).toEqual([
    [OnOff.off, OnOff.on],
    [OnOff.off, OnOff.off],
  ]);
});

test('CLEAR that waits never reaches a look of another console that only a reading tells of, whatever its layers are called', async () => {
  page.other('POST vexhub/screen/pgm-edit', { body: [{ screenGuid: MAIN, pgmEdit: OnOff.on }] });
  const general = { name: 'Layer' };
  const layers = page.device(A).layerList.filter(({ layerIdObj }) => layerIdObj.screenGuid === MAIN);
  page.other('PUT layers/general', { sn: A, body: layers.map(({ layerId }) => ({ layerId, general })) });
  await pass(1000);
  page.service.faults.add({ kind: 'delay', endpoint: 'PUT layers/source', delayMs: 1000, times: 1 });
  const prepared = layers.find(
    ({ layerIdObj: { type, sceneType } }) => type === LayerTypeBit.normal && sceneType === RegionFlag.PVW,
  );
  const source = { sourceId: 1, sourceType: LayerSourceType.input };
  void replaceLayerSource({ sn: A, id: prepared?.layerId ?? 0 }, source);
  const cleared = clearRegion(PROGRAMME);
  await pass(100);
  const cut = { screenGuid: MAIN, direction: TakeDirection.PVW2PGM, swapEnable: OnOff.on };
  changeUnseen('POST vexhub/screen/cut', [cut]);
  const onAir = readAir();
  await pass(5000);
  expect([await cleared, readAir()]).toEqual([false, onAir]);
  expect(page.toasts).toContainEqual(expect.stringContaining('has just changed'));
});

test.each([
  ['elsewhere', 'another place', 2],
  ['elsewhere', 'the same place', 2],
  ['on its screen', 'another place', 1],
])(
  'nothing held goes on with the layer of another look that only a reading brings during an edit %s, in %s',
  async (...row) => {
    const [, place, attachScreenId] = row;
    const added = { type: LayerTypeBit.normal, sceneType: RegionFlag.PVW, attachScreenId };
    const source = { general: { sourceId: 1, sourceType: LayerSourceType.input } };
    const window = { x: 0, y: 0, width: 640, height: 360 };
    const [edited = expect.unreachable()] = await runOut(createLayers(A, [{ layerIdObj: added, source, window }]));
    const layers = page.device(A).layerList;
    const general = { name: 'Layer' };
    page.other('PUT layers/general', { sn: A, body: layers.map(({ layerId }) => ({ layerId, general })) });
    if (place === 'the same place') {
      const movable = layers.filter(({ layerIdObj: { type } }) => type === LayerTypeBit.normal);
      page.other('PUT layers/window', { sn: A, body: movable.map(({ layerId }) => ({ layerId, window })) });
    }
    await pass(1000);
    const findOnAir = () =>
      useEditorStore
        .getState()
        .layerList.find(({ sn, layerIdObj: { screenGuid, sceneType, type } }) =>
          isEqual([sn, screenGuid, sceneType, type], [A, MAIN, RegionFlag.PGM, LayerTypeBit.normal]),
        ) ?? expect.unreachable();
    const { layerId } = findOnAir();
    const held = nameLayer(findOnAir());
    page.service.faults.add({ kind: 'delay', endpoint: 'PUT layers/window', delayMs: 1000, times: 1 });
    void commitLayerWindows([{ sn: A, layerId: edited.id, window: { ...window, x: 40 } }]);
    changeUnseen('POST vexhub/screen/cut', [
      { screenGuid: MAIN, direction: TakeDirection.PVW2PGM, swapEnable: OnOff.on },
    ]);
    await runOut(deviceManager.reloadSections(A, [DeviceStoreKey.layerList]));
    expect(findOnAir().layerId).toBe(layerId);
    expect(nameLayer(findOnAir())).not.toBe(held);
  },
);

test('a cut that waits goes though another console gives its inputs other names', async () => {
  await moveSlowly(1000);
  const cut = cutScreens();
  await pass(100);
  const body = page.device(A).interfaceList.map(({ interfaceId }) => ({
    interfaceId,
    general: { name: `Input ${interfaceId}` },
  }));
  page.other('PUT interface/general', { sn: A, body });
  await pass(4000);
  expect([await cut, readAir()]).toEqual([true, PREPARED]);
});

test.each([
  ['the mark of an overlap', 'edgeFusionFlag', edgeMarkSection.setting, OnOff.on],
  ['the names of the outputs', 'interfaceLocation', outputLocationSection.setting, OnOff.on],
  ['a test pattern', 'testPattern', testPatternSetting, OnOff.on],
  ['a test pattern that the other has not', 'testPattern', testPatternSetting, OnOff.off],
] as const)('%s can be taken off one device of a screen while the other is away', async (...row) => {
  const [, field, setting, heldByOther] = row;
  const readShares = () => listShares(readScreen(MAIN) ?? expect.unreachable());
  const findShare = (sn: string) => page.device(sn).screenList.find(({ guid }) => guid === MAIN);
  const readHeld = (sn: string) => findShare(sn)?.[field].enable;
  const set = (enable: OnOff) => setting.set(readShares(), (old: object) => ({ ...old, enable }) as never);
  const blending = { guid: MAIN, enable: OnOff.on, mode: EdgeFusionMode.advanced };
  page.other('POST vexhub/screen/edge-fusion-mode', { body: [blending] });
  await pass(1000);
  void set(OnOff.on);
  await pass(1000);
  expect([A, B].map(readHeld)).toEqual([OnOff.on, OnOff.on]);
  const { screenId = 0 } = findShare(B) ?? {};
  const testPattern = { ...findShare(B)?.testPattern, enable: heldByOther } as ScreenTestPattern;
  if (!heldByOther) page.other('PUT screen/test-pattern', { sn: B, body: [{ screenId, testPattern }] });
  await pass(1000);
  page.service.cause(B, 'condition', { online: 0 });
  await pass(1000);
  const { listMeant, findObstacle } = setting as unknown as Setting<ScreenShare, unknown>;
  expect(listMeant?.(readShares()).map(findObstacle)).toEqual([undefined]);
  void set(OnOff.off);
  await pass(3000);
  expect([A, B].map(readHeld)).toEqual([OnOff.off, heldByOther]);
});

const readMainShares = () => listShares(readScreen(MAIN) ?? expect.unreachable());
const readHeldPicture = (sn: string) => page.device(sn).screenList.find(({ guid }) => guid === MAIN)?.imageQuality;

test.each([0, 3000])(
  'a hand keeps the rest of a picture that a preset brings, though told of it after %i ms',
  async (delayMs) => {
    const { setting } = screenColourSection;
    const { move, end } = setting.begin(readMainShares());
    move((old) => ({ ...old, hue: 1 }));
    await pass(200);
    if (delayMs > 0) page.delayReports(...Array<number[]>(30).fill([delayMs]));
    void loadPresetFromList(Seeded.film);
    for (let hue = 2; hue <= 50; hue++) {
      move((old) => ({ ...old, hue }));
      await pass(50);
    }
    void end();
    await pass(8000);
    // This is the saturation that the preset holds.
    const wanted = { hue: 50, saturation: 40 + Seeded.film };
    expect([A, B].map(readHeldPicture)).toMatchObject([wanted, wanted]);
    expect(readMainShares().map(setting.read)).toMatchObject([wanted, wanted]);
  },
);

test.each([
  ['is over', 9000, { hue: 90 }],
  ['has begun', 3000, {}],
])('the wall follows a hand on its picture until a long fade %s, and the page the wall', async (_, heldMs, last) => {
  useEditorStore.setState({ loadToState: RegionFlag.PGM, switchEffect: { type: SwitchEffectType.FADE, time: 6000 } });
  const { setting } = screenColourSection;
  const { move, end } = setting.begin(readMainShares());
  void loadPresetFromList(Seeded.film);
  for (let hue = 1; hue <= heldMs / 100; hue++) {
    move((old) => ({ ...old, hue }));
    await pass(100);
    if (hue === 25) expect([A, B].map((sn) => (readHeldPicture(sn)?.hue ?? 0) > 20)).toEqual([true, true]);
  }
  expect(await runOut(end())).toBe(true);
  await pass(9000);
  const held = [A, B].map(readHeldPicture);
  const wanted = { saturation: 40 + Seeded.film, ...last };
  expect([held, readMainShares().map(setting.read), page.toasts]).toMatchObject([[wanted, wanted], held, []]);
});

test('nobody is told of a change whose project is closed before the device has been read for it', async () => {
  noteMissedReports(A, [DeviceStoreKey.layerList]);
  page.service.faults.add({ kind: 'delay', endpoint: 'GET layers/list-detail', delayMs: 1000 });
  void opacitySection.setting.set([findShown('Keynote')], () => 40);
  await pass(100);
  closeProject();
  await pass(5000);
  expect(page.toasts).toEqual([]);
});

function deleteWholeLook(sceneType: RegionFlag): Promise<boolean> {
  const look = useEditorStore
    .getState()
    .layerList.filter(({ layerIdObj }) => isEqual([layerIdObj.screenGuid, layerIdObj.sceneType], [MAIN, sceneType]));
  selectLayers(look.map(({ sn, layerId }) => ({ sn, id: layerId })));
  const { remove } = findToolObstacles();
  return remove ? Promise.reject(new Error(remove)) : deleteSelectedLayers();
}

test.each<[string, (sceneType: RegionFlag) => Promise<boolean>]>([
  ['CLEAR', (sceneType) => clearRegion({ guid: MAIN, sceneType })],
  ['the deletion of a selection', deleteWholeLook],
])(
  '%s takes the layers off the device that is there while the other one is away, and an undo brings them back',
  async (...row) => {
    const [, press] = row;
    const readLook = (region: RegionFlag) => [A, B].map((sn) => namesOf(page.device(sn).layerList, region));
    editProgramme(OnOff.on);
    await pass(500);
    const [[, onAir], prepared] = [readLook(RegionFlag.PGM), readLook(RegionFlag.PVW)];
    page.service.cause(B, 'condition', { online: 0 });
    await pass(1000);
    expect([await runOut(press(RegionFlag.PGM)), readLook(RegionFlag.PGM)]).toEqual([true, [[], onAir]]);
    expect([await runOut(press(RegionFlag.PVW)), readLook(RegionFlag.PVW)]).toEqual([true, [[], prepared[1]]]);
    const again = clearRegion({ guid: MAIN, sceneType: RegionFlag.PVW });
    expect([await runOut(again), page.toasts]).toEqual([false, ['The device is offline.']]);
    expect([await runOut(undoLayerEdit()), readLook(RegionFlag.PVW)]).toEqual([true, prepared]);
  },
);
