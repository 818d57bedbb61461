import { cleanup, fireEvent, render } from '@testing-library/react';
import type { ReactElement } from 'react';
import { MemoryRouter } from 'react-router';
import { expect, onTestFinished, test, vi } from 'vitest';
import { A, B, MAIN } from '../../../tests/support/showBench';
import { startVirtualPage } from '../../../tests/support/virtual/virtualPage';
import { pass, passUntil, runOut } from '../../../tests/support/virtual/virtualTime';
import { toast } from '../../kit/toast/toast';
import { askOperator } from '../api/changes/askOperator';
import { useLedScreenStore } from '../api/stores/ledScreenStore';
import { useProjectDeviceStore } from '../api/stores/projectDevices';
import { endTerm } from '../api/stores/terms';
import { forgetDeviceToken } from '../device/core/accessToken';
import { closeProject, openProject } from '../device/project/projectActions';
import { keptSlideshow } from '../device/reports/serviceData';
import { applyConnectorChoice } from '../devices/connectorChoice/cardCommands';
import type { InterfaceSelectorItem } from '../devices/connectorChoice/connectorGroups';
import { type DanteSettings, writeDante } from '../devices/dante/danteNetwork';
import { addReport, closeReport, updateCabinets, useBoxMaintain } from '../devices/maintain/boxMaintainPresenter';
import { restartDevices, upgradeDevices } from '../devices/maintain/equipment/deviceTasks';
import { buildMaintainRow } from '../devices/maintain/equipment/maintainRows';
import { BcpLibraryMain } from '../devices/maintain/library/BcpLibraryMain';
import { uploadToLibrary } from '../devices/maintain/library/uploadToLibrary';
import { MonitorPage } from '../devices/monitor/MonitorPage';
import { switchRoaming } from '../devices/peripherals/kvm/switchRoaming';
import { durationSetting } from '../devices/smartScreen/pictures/slideshow';
import { UniformControlPage } from '../devices/uniformControl/UniformControlPage';
import { DanteMode } from '../foundation/enums/audio';
import { CorrectionCoefficientType } from '../foundation/enums/cabinets';
import { CabinetLibraryKind, DeviceBusinessState } from '../foundation/enums/device';
import { ConnectorBackupRole } from '../foundation/enums/deviceData';
import { DhcpMode, PortRole } from '../foundation/enums/ports';
import { EdgeFusionMode } from '../foundation/enums/screen';
import { LayerSourceType } from '../foundation/enums/source';
import { bottomInterfaceKey } from '../foundation/ids/interfaceKey';
import {
  readDeviceBaseInfo,
  readDeviceInterfaceList,
  readDeviceLiveBkgSourceList,
  readDevicePictureList,
  readDeviceSubcardList,
} from '../foundation/stores/readDeviceSections';
import { PageLanguageProvider } from '../foundation/ui/PageLanguage';
import { importEdidFromFiles } from '../inputs/attributes/edidFiles';
import { renameInput } from '../inputs/attributes/renameInput';
import { saveSourceGroup } from '../inputs/sources/changeSourceGroups';
import { createCropSource, updateCropSource } from '../inputs/sources/cropSources';
import type { LibrarySource } from '../inputs/sources/librarySource';
import { uploadSdpFile } from '../inputs/streams/sdpFiles';
import { selectLayers } from '../layers/actions/selectLayers';
import { cropGalleryPicture } from '../layers/gallery/chooseImport';
import { deletePictures } from '../layers/gallery/deletePictures';
import { renameGalleryPicture } from '../layers/gallery/renamePicture';
import { useEditorStore } from '../layers/layerEditorStore';
import { type KeptLiveBkg, useLiveBkgEditStore } from '../layers/liveBkg/liveBkgEditStore';
import { saveLiveBKGConfig } from '../layers/liveBkg/saveLiveBkg';
import { addFonts } from '../layers/osd/osdFonts';
import { pressFreeze } from '../scenes/switching/holdScreens';
import { dropConnector } from '../screens/allocation/dropConnector';
import { listCanvases, matchCanvasToCabinets } from '../screens/led/canvasSize';
import { saveScreen } from '../screens/lifecycle/saveScreen';
import { changeScreenShares } from '../screens/model/changeScreenShares';
import { listShares } from '../screens/model/memberShares';
import { changeOutputs, deleteOutputs, type OutputChange } from '../screens/mosaic/changeOutputs';
import type { ChangeCause } from '../screens/mosaic/changeWithBlending';
import { outputQuestionAtom } from '../screens/mosaic/outputQuestion';
import { applyMvrCardChoice } from '../screens/multiviewer/mvrCardSettings';
import { colorDepthSection } from '../screens/settings/screenColour';
import { readScreen } from '../screens/stores/screenStore';
import { SaveLayerPreset } from '../workspace/layerPresets/SaveLayerPreset';
import { CoefficientSection } from '../workspace/wall/correction/CoefficientSection';
import { uploadCoefficients } from '../workspace/wall/correction/correctionActions';
import { DisplayModeSection } from '../workspace/wall/correction/DisplayModeSection';
import { changeCabinetModel } from '../workspace/wall/edit/cabinetModel';
import { finishSwiftLayout, startSwiftLayout, swiftLayoutAtom } from '../workspace/wall/edit/swiftLayout';
import { moveWallCabinets, sendTopology } from '../workspace/wall/edit/wallEdits';
import { listWallCommands } from '../workspace/wall/page/wallCommands';

vi.mock('../foundation/logging/logger');
vi.mock('../api/changes/askOperator', () => ({ askOperator: vi.fn(async () => true) }));

const WALL = 'SIM25116A';
const { input, crop } = LayerSourceType;
const half = { xRatio: 0, yRatio: 0, widthRatio: 5000, heightRatio: 5000 };
const source = (sourceId: number, sourceType: LayerSourceType) => ({ sn: A, sourceId, sourceType }) as LibrarySource;
const firstPicture = () => readDevicePictureList(A)[0]?.pictureId ?? 0;
const firstCard = () => readDeviceSubcardList(A)[0] ?? expect.unreachable();
const DANTE_PORTS = [301, 302].map((interfaceId, role: PortRole) => ({ interfaceId, role }));
const readIp = (sn: string) =>
  readDeviceInterfaceList(sn).find(({ interfaceId }) => interfaceId === 301)?.netInfo?.ip ?? expect.unreachable();
/** Makes a Dante module redundant, and gives its first port this address. */
function makeRedundant(ip: string) {
  const network = { dhcp: DhcpMode.static, netmask: '255.255.255.0', gateway: '192.168.50.1' };
  const ports = { [PortRole.main]: { ...network, ip }, [PortRole.backup]: { ...network, ip: '192.168.50.99' } };
  const stored: DanteSettings = { mode: DanteMode.switch, ports };
  const wanted = { ...stored, mode: DanteMode.redundancy };
  return writeDante(A, DANTE_PORTS, { stored, wanted, roles: [PortRole.main, PortRole.backup] }, () => {});
}
const members = (screenName: string, selectedInfo: string[]) => ({ id: MAIN, screenName, selectedInfo });
const connector = { isChecked: true, isInterlace: true, workMode: ConnectorBackupRole.main };
const MODEL = { sn: WALL, id: 1, type: CabinetLibraryKind.BCP, size: 0, name: 'P2', version: '1' } as Parameters<
  typeof changeCabinetModel
>[0];
const findWall = () => useLedScreenStore.getState().ledScreenList.find(({ sn }) => sn === WALL);
const firstCabinet = () => findWall()?.canvasInfoList[0]?.topologyList[0]?.cabinetID ?? 0;
/** Lays a wall out with its first cabinet alone. */
function layOutAnew() {
  const wall = findWall() ?? expect.unreachable();
  const { canvasID = 0, topologyList: [place] = [] } = wall.canvasInfoList[0] ?? {};
  startSwiftLayout(WALL, [canvasID]);
  const layout = swiftLayoutAtom.get() ?? expect.unreachable();
  swiftLayoutAtom.set({ ...layout, placed: place ? [{ ...place, canvasID }] : [] });
  return finishSwiftLayout(wall);
}
/** Takes all outputs off a screen, and gives it one of another device. */
async function dropForeign() {
  const guid = `${A}-2`;
  const screen = readScreen(guid) ?? expect.unreachable();
  await deleteOutputs(guid, screen.mosaic.outputs.map(bottomInterfaceKey));
  return dropConnector({ guid, connector: { sn: B, interfaceId: 103 } });
}
function changeBlended(change: OutputChange, cause?: ChangeCause) {
  for (const sn of [A, B])
    changeScreenShares(sn, (share) => ({ ...share, edgeFusion: { enable: 1, mode: EdgeFusionMode.basic } }));
  onTestFinished(outputQuestionAtom.subscribe((question) => question?.answer(true)));
  return changeOutputs(MAIN, change, { cause });
}
const moveFirst: OutputChange = (outputs) =>
  outputs.map((one, at) => ({ ...one, pos: { ...one.pos, y: at ? 0 : 10 } }));
function groupCabinets() {
  const { guid = '' } = findWall() ?? {};
  const cabinet = { sn: WALL, cabinetID: firstCabinet(), key: 'one' } as never;
  const scene = { areas: [], canvases: [], cabinets: [cabinet], chains: [], find: () => cabinet };
  const items = listWallCommands({ guid, sn: WALL, groups: [], scene } as never, [cabinet], { point: { x: 0, y: 0 } });
  const found = items?.find((item) => item?.key === 'box-combination') as { onClick(): void } | undefined;
  found?.onClick();
}
const listRows = (...snList: string[]) =>
  snList.map((sn) => buildMaintainRow(readDeviceBaseInfo(sn) ?? expect.unreachable()));
const asIs = { resolution: '', rate: '', mode: 0, layerAction: 0 };

/** The actions, each with the request after which its owner ends, and the one that comes next. */
const ACTIONS: [string, () => unknown, first: string, next: string][] = [
  [
    'renames a picture',
    () => renameGalleryPicture(A, firstPicture(), 'Other'),
    'PUT system/auxiliary/query/resource-name',
    'PUT picture/general',
  ],
  [
    'deletes a picture',
    () => deletePictures(A, [firstPicture()], { text: '', saysUse: false }),
    'PUT system/auxiliary/query/resource-id',
    'DELETE picture',
  ],
  [
    'makes a crop',
    () => createCropSource(source(1, input), 'Half', half),
    'PUT system/auxiliary/query/resource-name',
    'POST interface/crop-source',
  ],
  [
    'renames a crop',
    () => updateCropSource(source(1, crop), 'Half'),
    'PUT system/auxiliary/query/resource-name',
    'PUT interface/crop-source',
  ],
  [
    'renames an input',
    () => renameInput({ ...(readDeviceInterfaceList(A)[0] ?? expect.unreachable()), sn: A }, 'Other'),
    'PUT system/auxiliary/query/resource-name',
    'PUT interface/general',
  ],
  [
    'makes a group of sources',
    () => saveSourceGroup(A, { groupName: 'Hidden', sourceList: [{ sourceId: 1, sourceType: input }] }),
    'DELETE interface/group',
    'POST interface/group',
  ],
  [
    'chooses the connectors of a card',
    () =>
      applyConnectorChoice(A, firstCard(), [
        { selectNum: 0, selectorList: [{ ...connector, interfaceId: 1 } as InterfaceSelectorItem] },
      ]),
    'PUT node/subcard/mode',
    'PUT interface/remove-interlace',
  ],
  [
    'sets the card of a multiviewer',
    () =>
      applyMvrCardChoice({ sn: A, slotId: 1, modelId: 2, entries: [], timing: {} as never }, asIs, {
        ...asIs,
        mode: 1,
        layerAction: 1,
      }),
    'POST node/mvr/mode',
    'PUT node/mvr/card',
  ],
  ['makes a Dante module redundant', () => makeRedundant('192.168.50.98'), 'POST node/dante-mode', 'PUT interface/ip'],
  [
    'gives a Dante module its old mode back after a refused address',
    () => makeRedundant(readIp(B)),
    'PUT interface/ip',
    'POST node/dante-mode',
  ],
  [
    'restarts more devices than it tells at once',
    () => restartDevices(listRows(B, WALL, A)),
    'PUT node/power',
    'PUT node/power',
  ],
  [
    'upgrades a device',
    () => {
      forgetDeviceToken(A);
      return upgradeDevices(listRows(A), { path: '/firmware.bin', version: '2', modelId: 1 });
    },
    'POST system/auth/login',
    'POST vexhub/device/upgrade',
  ],
  [
    'adds two fonts',
    () => addFonts(A, [new File(['x'], 'Poster.ttf'), new File(['y'], 'Title.ttf')]),
    'POST font/upload',
    'POST font/upload',
  ],
  [
    'adds a file to the cabinet library',
    () => uploadToLibrary(WALL, new File(['x'], 'P2.rcfgx')),
    'GET cabinet/bcp/residual-space',
    'POST vexhub/cabinet/upgrade',
  ],
  [
    'uploads the coefficients of cabinets',
    () => {
      const { guid = '' } = findWall() ?? {};
      const coefficientType = CorrectionCoefficientType.LightCoefficient;
      return uploadCoefficients(guid, { coefficientType }, [{ sn: WALL, cabinetID: firstCabinet() } as never]);
    },
    'POST vexhub/correction/cabinet/coefficient',
    'PUT vexhub/correction/screen',
  ],
  [
    'gives a screen a name and a device',
    () => saveScreen('screen', members('New', [A]), members('Old', [A, B])),
    'POST vexhub/screen/normal-update-name',
    'POST vexhub/screen/normal-update',
  ],
  [
    'sends the wiring of a wall',
    () => sendTopology(WALL),
    'POST vexhub/screen/canvas/topology',
    'POST screen/topology/send',
  ],
  [
    'gives cabinets another model',
    () => changeCabinetModel(MODEL, [{ sn: WALL, cabinetID: firstCabinet() }], findWall()?.guid ?? ''),
    'GET cabinet/bcp/residual-space',
    'PUT cabinet/bcp/upgrade',
  ],
  [
    'gives a screen without outputs one of another device',
    dropForeign,
    'POST vexhub/screen/normal-update',
    'PUT vexhub/screen/mosaic',
  ],
  [
    'moves an output of a blended screen',
    () => changeBlended(moveFirst),
    'POST vexhub/screen/edge-fusion-mode',
    'PUT vexhub/screen/mosaic',
  ],
  [
    'turns an output of a blended screen',
    () => changeBlended(moveFirst, 'rotation'),
    'PUT vexhub/screen/assess/edge-Fusion-mode',
    'PUT vexhub/screen/mosaic',
  ],
  [
    'gives a screen another colour depth',
    () =>
      colorDepthSection.setting.set(listShares(readScreen(MAIN) ?? expect.unreachable()), (depth) => ({
        ...depth,
        preset: 10,
      })),
    'POST vexhub/interface/thumbtiming-check',
    'PUT screen/color-depth',
  ],
  ['lays a wall out anew', layOutAnew, 'POST screen/cabinets/topology', 'POST vexhub/screen/delete-topology'],
  [
    'matches a canvas to its cabinets',
    () => matchCanvasToCabinets(listCanvases(useLedScreenStore.getState().ledScreenList)),
    'GET vexhub/screen/topology',
    'POST vexhub/screen/update-canvas',
  ],
  ['groups cabinets', groupCabinets, 'GET vexhub/screen/cabinet-group', 'POST screen/cabinet-group'],
];

/** Draws a view, chooses a file there if one is given, and clicks on a control as soon as that can be used. */
async function click(view: ReactElement, selector: string, file?: File): Promise<void> {
  render(<PageLanguageProvider>{view}</PageLanguageProvider>, { wrapper: MemoryRouter });
  const find = (wanted: string) => document.querySelector(wanted) ?? expect.unreachable();
  if (file) fireEvent.change(find('input[type=file]'), { target: { files: [file] } });
  const usable = `${selector}:not(:disabled)`;
  await passUntil('the control can be used', () => document.querySelector(usable) !== null);
  fireEvent.click(find(usable));
}
function correct(selector: string): Promise<void> {
  const { guid = '' } = findWall() ?? {};
  const cabinet = { sn: WALL, cabinetID: firstCabinet(), key: '' };
  const scene = { cabinets: [cabinet], canvases: [cabinet] } as never;
  const view = (
    <>
      <CoefficientSection guid={guid} scene={scene} targets={[]} isWhole obstacle={undefined} />
      <DisplayModeSection guid={guid} canvases={[cabinet as never]} />
    </>
  );
  return click(view, selector);
}

/** Updates a cabinet. The page draws the report of it, whatever project is open by then. */
async function updateFirstCabinet() {
  const row = { cabinetId: 'one', cabinetID: firstCabinet(), sn: WALL, deviceName: 'Wall' };
  addReport(await updateCabinets([row], new File(['x'], 'Receiver V2.1.zip')));
  const { report } = useBoxMaintain.getState();
  closeReport();
  if (report) toast.error(JSON.stringify(report));
}

const ENDS = ['goes on though another device ends', 'ends with its project', 'ends with what its device held'] as const;

test.each(ACTIONS.flatMap(([name, ...rest]) => ENDS.map((end) => [name, end, ...rest] as const)))(
  'an action that %s %s',
  async (_, end, act, first, next) => {
    const page = await startVirtualPage([WALL]);
    const identify = useProjectDeviceStore.getState().project?.identify ?? '';
    page.other('POST interface/group', {
      sn: A,
      body: { groupName: 'Hidden', parentId: -1, order: 5, sourceList: [] },
    });
    void moveWallCabinets(`${WALL}-1`, new Map([[WALL, [firstCabinet()]]]), { x: 7, y: 0 });
    await pass(1000);

    // These devices have no such cards.
    const carryOut = page.service.carryOut.bind(page.service);
    page.service.carryOut = (command, isLost) =>
      /mvr/.test(command.name) ? { code: 0, message: '', data: {} } : carryOut(command, isLost);
    page.service.faults.add({ kind: 'delay', endpoint: first, delayMs: 1500 });
    const sent: string[] = [];
    page.onSend((name) => sent.push(name));
    const questions: unknown[] = [];
    onTestFinished(outputQuestionAtom.subscribe((question) => void (question && questions.push(question))));
    void act();
    await passUntil('the first request is sent', () => sent.includes(first));
    sent.length = 0;
    questions.length = 0;
    vi.mocked(askOperator).mockClear();
    const setStatus = (status: DeviceBusinessState) => {
      for (const sn of [A, WALL]) page.service.cause(sn, 'condition', { status });
    };
    if (end === ENDS[0]) endTerm('another');
    if (end === ENDS[1]) {
      closeProject();
      openProject(identify);
    }
    if (end === ENDS[2]) {
      setStatus(DeviceBusinessState.isApplyRestore);
      await pass(300);
      setStatus(DeviceBusinessState.businessFree);
    }
    await pass(10_000);
    expect(sent.includes(next)).toBe(end === ENDS[0]);
    if (end !== ENDS[0]) expect([questions, vi.mocked(askOperator).mock.calls]).toEqual([[], []]);
    await page.stop();
  },
);

test.each<[string, string, (page: Awaited<ReturnType<typeof startVirtualPage>>) => unknown]>([
  [
    'saves a live background',
    'POST interface/live-bkg/update',
    () => {
      useLiveBkgEditStore.setState({ currentEditItem: { ...readDeviceLiveBkgSourceList(A)[0], sn: A } as KeptLiveBkg });
      return saveLiveBKGConfig();
    },
  ],
  [
    'gives an input another EDID',
    'PUT interface/edid-file',
    () => {
      const [input = expect.unreachable()] = readDeviceInterfaceList(A);
      return importEdidFromFiles({ ...input, sn: A }, [new File(['x'], 'camera.bin')]);
    },
  ],
  [
    'gives an input another stream',
    'PUT interface/sdp-file',
    async () => {
      const [input = expect.unreachable()] = readDeviceInterfaceList(A);
      const state = await uploadSdpFile({ ...input, sn: A }, new File(['x'], 'camera.sdp'));
      if (state) toast.error(state);
    },
  ],
  [
    'reads a picture that is to be cropped',
    'GET picture/export',
    async () => {
      const reason = await cropGalleryPicture(A, readDevicePictureList(A)[0] ?? expect.unreachable());
      if (reason) toast.error(reason);
    },
  ],
  [
    'saves a layer preset',
    'PUT layers/layer-preset/create',
    async () => {
      const layers = useEditorStore.getState().layerList.filter(({ general }) => general.name === 'Keynote');
      selectLayers(layers.map(({ sn, layerId }) => ({ sn, id: layerId })));
      await click(<SaveLayerPreset sn={A} layers={layers} presets={[]} onSaved={() => {}} />, 'button.ant-btn-primary');
      cleanup();
    },
  ],
  ['adds a font', 'POST font/upload', () => addFonts(A, [new File(['x'], 'Poster.ttf')])],
  [
    'adds a file to the cabinet libraries',
    'POST vexhub/cabinet/upgrade',
    () => click(<BcpLibraryMain onClose={() => {}} />, '[data-command=upload]', new File(['x'], 'P2.rcfgx')),
  ],
  ['updates cabinets', 'POST vexhub/cabinet/upgrade', updateFirstCabinet],
  ['switches a correction', 'PUT vexhub/correction/screen/switch', () => correct('[data-switch=correction]')],
  ['saves a correction', 'PUT vexhub/correction/solidify', () => correct('[data-command=save]')],
  ['covers a wall with a colour', 'PUT vexhub/correction/display-mode', () => correct('[role=tab]:nth-of-type(2)')],
  [
    'has devices switch in step',
    'PUT vexhub/project/union-switch',
    () => click(<UniformControlPage />, '[role=switch]'),
  ],
  [
    'cleans the bit errors of a wall',
    'POST vexhub/monitor/cabinet/error-bit/delete',
    async () => {
      await click(<MonitorPage />, '[data-command=clean]');
      fireEvent.click(document.querySelector('.action-dialog .ant-btn-primary') ?? expect.unreachable());
    },
  ],
  [
    'deletes a preset by a key of the desk',
    'POST vexhub/preset/delete',
    async ({ desk }) => {
      desk.press('functions', 'DEL');
      await pass(1000);
      desk.press('presets', 'Film');
    },
  ],
  ['freezes a screen', 'POST vexhub/screen/freeze', () => pressFreeze()],
  ['lets the mouse roam', 'PUT vexhub/media/media-onOff', switchRoaming],
  [
    'changes the slide show of a smart screen',
    'PUT vexhub/video-station/smartscreen/staticpicture',
    () => durationSetting.set([keptSlideshow.get()], () => 7),
  ],
])('nobody is told of an action that %s once its project has closed', async (_, request, act) => {
  const page = await startVirtualPage([WALL]);
  const isSent = new Promise<void>((resolve) => page.onSend((name) => name === request && resolve()));
  const carryOut = page.service.carryOut.bind(page.service);
  page.service.carryOut = (command, isLost) =>
    command.name === request ? { code: 77, message: 'no', data: {} } : carryOut(command, isLost);
  page.service.faults.add({ kind: 'delay', endpoint: request, delayMs: 1500, times: 1 });
  const action = Promise.resolve(act(page));
  await runOut(isSent);
  page.toasts.length = 0;
  closeProject();
  await runOut(action);
  await pass(5000);
  cleanup();
  expect(page.toasts).toEqual([]);
  await page.stop();
});
