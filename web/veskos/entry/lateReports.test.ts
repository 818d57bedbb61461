import { beforeAll, describe, expect, onTestFinished, test, vi } from 'vitest';
import { createSeed } from '../../../simulator/model/createSeed';
import { addOsdLayer } from '../../../simulator/model/layers/addLayer';
import { showInOsd } from '../../../simulator/model/layers/changeSource';
import { setLayerSource } from '../../../simulator/model/layers/layerSources';
import { LED_WORKSHOP_SN, MACHINE_ROOM_SN } from '../../../simulator/model/nodes/seed';
import type { DeviceState, ServiceState } from '../../../simulator/model/state';
import { loadWithoutStoring } from '../../../tests/support/liveReports';
import { type AnyField, type AnySection, listControls, listValues } from '../../../tests/support/sectionControls';
import { A, B, MAIN } from '../../../tests/support/showBench';
import { startVirtualPage } from '../../../tests/support/virtual/virtualPage';
import { files, seed } from '../../../tests/support/virtual/virtualSeed';
import { pass, passUntil, runOut } from '../../../tests/support/virtual/virtualTime';
import { isEqual } from '../../common/isEqual';
import { changeField } from '../../kit/form/changeField';
import type { Setting } from '../../kit/form/setting';
import { putInterfaceRemoveInterlace } from '../api/endpoints/interfaceTiming';
import { putNodeBeacon } from '../api/endpoints/nodeSettings';
import { useLedScreenStore } from '../api/stores/ledScreenStore';
import { useProjectDeviceStore } from '../api/stores/projectDevices';
import { serviceConnectionAtom } from '../api/stores/serviceConnection';
import { setInterfaceReverseControl } from '../device/connectors/reverseControl';
import { deviceManager } from '../device/core/DeviceManager';
import { isBackgroundLayer } from '../device/layerRules/layerLookup';
import { handleEditConfirm } from '../device/link/linkGroupCommands';
import { renameDevice } from '../device/project/deviceActions';
import { openProject } from '../device/project/projectActions';
import {
  keptCameras,
  keptDocuments,
  keptNetwork,
  keptPictures,
  keptRoaming,
  keptSlideshow,
  keptTimecode,
} from '../device/reports/serviceData';
import { rereadSection } from '../device/reread/rereadSection';
import { changeSourceBackup } from '../device/settings/changeSourceBackup';
import { type DeviceSection, findDeviceSection } from '../device/settings/deviceSetting';
import { applyTiming } from '../device/timing/ConnectorTimingForm';
import type { AudioMatrixCell } from '../devices/audioMatrix/matrixChannels';
import { switchChannels, toggleCrosspoint } from '../devices/audioMatrix/matrixCommands';
import { applyConnectorChoice, applyInterlaced, changeFec, changePtp } from '../devices/connectorChoice/cardCommands';
import type { InterfaceSelectorItem } from '../devices/connectorChoice/connectorGroups';
import { applyNetwork } from '../devices/consoleSettings/basicInfo/applyNetwork';
import { ALL_ETHERNET_PORTS } from '../devices/consoleSettings/basicInfo/networkDraft';
import { toCameraForm } from '../devices/consoleSettings/ptz/cameraForm';
import { saveCamera } from '../devices/consoleSettings/ptz/changeCameras';
import { fiberLoopSection, fiberModeSection } from '../devices/fibres/fiberSettings';
import { eotfSection } from '../devices/outputs/LedEotfSection';
import { sendModeSetting } from '../devices/outputs/OutputOptModePanel';
import { outputColourSections } from '../devices/outputs/outputColours';
import { dpDriverSection, hdmiDriverSection, hdmiModeSection } from '../devices/outputs/outputDrivers';
import { outputTestPatternSection } from '../devices/outputs/outputTestPattern';
import { switchRoaming } from '../devices/peripherals/kvm/switchRoaming';
import { changeBrightnessTable, changeStartDelay } from '../devices/schedule/settings/changeSettings';
import { createUnsavedCommand, saveCommand } from '../devices/serialPort/centralCommands';
import { applySerialPort } from '../devices/serialPort/SerialPortForm';
import { genlockOutSetting, genlockSetting } from '../devices/settings/genlockSetting';
import { antiStaticSection, hdrSection as conversionSection, loadNodeSettings } from '../devices/settings/nodeSettings';
import { toggleDocument } from '../devices/smartScreen/documents/toggleDocument';
import { durationSetting, effectSetting, movePicture } from '../devices/smartScreen/pictures/slideshow';
import {
  changeFps,
  changeMemory,
  changePlayState,
  changeRange,
  changeSource,
} from '../devices/smartScreen/timecode/timecodeSettings';
import { changeLoans } from '../devices/vpu/vpuLoans';
import { CorrectionCoefficientType } from '../foundation/enums/cabinets';
import { LinkMode } from '../foundation/enums/device';
import { RegionFlag } from '../foundation/enums/deviceData';
import { AspectLock, LayerScaleMode, LayerZOrderType, OsdComponentType } from '../foundation/enums/layer';
import { PlayerAction, PlayState } from '../foundation/enums/player';
import { DhcpMode, DpSwingMode, HdmiOutputMode, PortRole } from '../foundation/enums/ports';
import { PlanChartStyle, RelayMode } from '../foundation/enums/schedule';
import { EdgeSide, type OnOff } from '../foundation/enums/screen';
import { LayerSourceType, PictureType } from '../foundation/enums/source';
import { GenlockSourceKind } from '../foundation/enums/synchronisation';
import { TimingSelect } from '../foundation/enums/timing';
import { DeviceStoreKey } from '../foundation/stores/deviceStoreKey';
import {
  readDeviceBaseInfo,
  readDeviceInterfaceList,
  readDeviceLayerList,
  readDeviceLiveBkgSourceList,
  readDevicePictureList,
  readDeviceSubcardList,
} from '../foundation/stores/readDeviceSections';
import type { CabinetRecord } from '../foundation/types/cabinet';
import type { TimecodeRecord } from '../foundation/types/consoleSettings';
import type { SubcardRecord } from '../foundation/types/device';
import type { InterfaceRecord, ThumbTiming } from '../foundation/types/interface';
import type { NetPortRecord } from '../foundation/types/topology';
import { changeCapacity } from '../inputs/attributes/CapacityField';
import { connectorHdrSection, hdrOverridesSection, inputColourSections } from '../inputs/attributes/inputColour';
import { inputGainSection } from '../inputs/attributes/inputGain';
import { inputKeyingSection } from '../inputs/attributes/inputKeying';
import { INPUT_CHANNEL_SECTIONS, inputColourSection, inputPictureSetting } from '../inputs/attributes/inputPicture';
import { inputThreeDSection } from '../inputs/attributes/inputThreeD';
import { compatibilitySection } from '../inputs/attributes/MacSettingsPanel';
import { applyMosaic, MacMosaicPosition } from '../inputs/attributes/macMosaic';
import { inputNameSetting } from '../inputs/attributes/renameInput';
import { playFile } from '../inputs/player/uDiskPlayer';
import { saveSourceGroup } from '../inputs/sources/changeSourceGroups';
import { createCropSource, updateCropSource } from '../inputs/sources/cropSources';
import type { LibrarySource } from '../inputs/sources/librarySource';
import { applyOptPortNetwork } from '../inputs/streams/optPortNetwork';
import { saveStreamSettings } from '../inputs/streams/saveStreamSettings';
import { readEndpoint } from '../inputs/streams/streamAddresses';
import { deleteLayers } from '../layers/actions/deleteLayers';
import { commitLayerWindows } from '../layers/actions/layerWindows';
import { orderSelectedLayer } from '../layers/actions/orderLayer';
import { replaceLayerSource } from '../layers/actions/replaceLayerSource';
import { selectLayers } from '../layers/actions/selectLayers';
import { sendCreation } from '../layers/actions/sendCreation';
import { backgroundColourSection, backgroundSwitchSection } from '../layers/attributes/backgroundSettings';
import { borderSection } from '../layers/attributes/borderSection';
import { cropSection } from '../layers/attributes/cropSection';
import { cutCurveSetting, cutFillSection, cutPlaceSection, invertCurve } from '../layers/attributes/cutFill';
import {
  COLOUR_SWITCH_SECTIONS,
  LAYER_CHANNEL_SECTIONS,
  layerColourSection,
  opacitySection,
} from '../layers/attributes/effectSections';
import { flipSection } from '../layers/attributes/flipSection';
import { keyFrameSection } from '../layers/attributes/keyFrameSection';
import { keyingSection } from '../layers/attributes/keyingSection';
import { lockSelectedLayersAspect } from '../layers/attributes/layerAspect';
import { nameSetting, serialSetting } from '../layers/attributes/layerNames';
import { maskSection } from '../layers/attributes/maskSection';
import { osdSwitchSetting } from '../layers/attributes/osdPicture';
import { shadowSection } from '../layers/attributes/shadowSection';
import { threeDSection } from '../layers/attributes/threeDSection';
import type { EditorLayer } from '../layers/editorTypes';
import { renameGalleryPicture } from '../layers/gallery/renamePicture';
import { runLayerEdits } from '../layers/history/layerHistory';
import { useEditorStore } from '../layers/layerEditorStore';
import { type KeptLiveBkg, useLiveBkgEditStore } from '../layers/liveBkg/liveBkgEditStore';
import { renameLiveBKGSourceInList } from '../layers/liveBkg/saveLiveBkg';
import { osdSections } from '../layers/osd/osdSections';
import { setLayersScaleMode } from '../layers/placement/scaleMode';
import { toggleLayersLock } from '../layers/placement/toggleLayersLock';
import { renameScene } from '../scenes/list/changePresets';
import { presetsAtom } from '../scenes/list/presets';
import { updateSwitchEffect } from '../scenes/load/presetEffect';
import {
  areaFeatherSection,
  areaSection,
  listSeamBorders,
  seamFeatherSection,
  toAreaBorder,
  toAreaSpot,
} from '../screens/blending/featherSettings';
import { bezelSection, edgeMarkSection, overlapSection } from '../screens/blending/overlapSettings';
import { rotateOutput } from '../screens/blending/rotateOutputs';
import {
  cabinetDisplaySection,
  cabinetLightSection,
  cabinetNoCableSection,
  cabinetSoftStartSection,
} from '../screens/led/cabinetSettings';
import { listCanvases, toCanvasSizeSection } from '../screens/led/canvasSize';
import { setScreenSync } from '../screens/led/setScreenSync';
import { toSyncPhase } from '../screens/led/syncPhase';
import { renameScreen } from '../screens/lifecycle/renameScreen';
import { saveScreen } from '../screens/lifecycle/saveScreen';
import { listShares } from '../screens/model/memberShares';
import type { ScreenShare } from '../screens/model/screenSetting';
import { changeOutputs } from '../screens/mosaic/changeOutputs';
import { setEdgeFusionMode } from '../screens/mosaic/setEdgeFusionMode';
import { findMvrCard } from '../screens/multiviewer/MvrCardSection';
import { mvrBackgroundSection } from '../screens/multiviewer/mvrBackground';
import { applyMvrCardChoice } from '../screens/multiviewer/mvrCardSettings';
import { resetLayerAspectRatios } from '../screens/reports/resetLayerAspectRatios';
import { SCREEN_COLOUR_SECTIONS, screenColourSection } from '../screens/settings/imageQuality';
import { ledScreenSection } from '../screens/settings/ledScreenSettings';
import { outputHdcpSection } from '../screens/settings/outputHdcp';
import { outputLocationSection } from '../screens/settings/outputLocation';
import { physicalSizeSection } from '../screens/settings/physicalSize';
import { screenAudioSection } from '../screens/settings/screenAudio';
import { changeBrightness, screenBrightnessSetting } from '../screens/settings/screenBrightness';
import {
  colorDepthSection,
  colorGamutSection,
  colorSpaceSection,
  dynamicRangeSection,
  hdrSection,
} from '../screens/settings/screenColour';
import { screenThreeDSection } from '../screens/settings/screenThreeD';
import { topologyModeSection } from '../screens/settings/topologyMode';
import { readScreen } from '../screens/stores/screenStore';
import { testPatternSetting } from '../screens/testPattern/createTestPatternForm';
import { toNewTestPatternSection } from '../screens/testPattern/testPatternSections';
import { applyScreenTiming } from '../screens/timing/applyScreenTiming';
import { setCorrectionSwitch } from '../workspace/wall/correction/correctionActions';
import { moveWallCabinets } from '../workspace/wall/edit/wallEdits';
import { toggleWallLock } from '../workspace/wall/page/wallCommands';
import { setPortBackup } from '../workspace/wall/ports/netportBackup';

vi.mock('../foundation/logging/logger');
vi.mock('../api/changes/askOperator', () => ({ askOperator: async () => true }));

const listPreview = () =>
  useEditorStore.getState().layerList.filter(({ sn, layerIdObj: { screenGuid, sceneType } }) => {
    return sn === A && screenGuid === MAIN && sceneType === RegionFlag.PVW;
  });
const findNamed = (name: string) => () => listPreview().filter(({ general }) => general.name === name);
const findLayer = findNamed('Keynote');
const findCut = () => listPreview().filter(({ fillId }) => fillId);
const findBackground = () => listPreview().filter(isBackgroundLayer).slice(0, 1);
const findText = () => listPreview().filter(({ osd }) => osd);
const findConnector =
  (id: number, sn = A) =>
  () =>
    readDeviceInterfaceList(sn).flatMap((one) => (one.interfaceId === id ? { ...one, sn } : []));
const findInput = findConnector(1);
/** An output that belongs to no screen, which would set its colours. */
const findFreeOutput = findConnector(105);
const findClockCard = () => readDeviceSubcardList(A).find(({ ptpInfo }) => ptpInfo?.length);
const toCardId = ({ slotId, modelId }: SubcardRecord = expect.unreachable()) => ({ slotId, modelId });
const findScreen = () => readScreen(MAIN) ?? expect.unreachable();
const findShares = () => listShares(findScreen());
const findMultiviewer = () => listShares(readScreen(`${A}-4`) ?? expect.unreachable());
const findNode = () => [findDeviceSection(A, DeviceStoreKey.baseInfo) ?? expect.unreachable()];
const text = osdSections(1, OsdComponentType.text);

type Find = () => readonly object[];
type Row = [name: string, find: Find, section: object];
const toRows = (kind: string, find: Find, ...sections: { titleId: string }[]): Row[] =>
  sections.map((section) => [`${kind}, ${section.titleId}`, find, section]);

const SECTIONS = [
  ...toRows('layer', findLayer, borderSection, shadowSection, opacitySection, layerColourSection, keyingSection),
  ...toRows('layer', findLayer, maskSection, cropSection, flipSection, threeDSection, keyFrameSection),
  ...toRows('layer', findLayer, ...LAYER_CHANNEL_SECTIONS, ...COLOUR_SWITCH_SECTIONS),
  ...toRows('fill layer', findNamed('Presenter'), cutFillSection),
  ...toRows('cut layer', findCut, cutPlaceSection),
  ...toRows('background', findBackground, backgroundSwitchSection, backgroundColourSection),
  ...toRows('text', findText, text.place, text.font, text.content),
  ...toRows('input', findInput, inputColourSection, ...INPUT_CHANNEL_SECTIONS, inputKeyingSection),
  ...toRows('input', findInput, connectorHdrSection, hdrOverridesSection, inputThreeDSection, compatibilitySection),
  ...toRows('input', findInput, inputGainSection),
  ...toRows('colour of an input', findConnector(3), ...inputColourSections.slice(0, 3)),
  ...toRows('colour of an HDR input', findInput, ...inputColourSections.slice(3)),
  ...toRows('output', findFreeOutput, ...outputColourSections, outputTestPatternSection),
  ...toRows('output', findConnector(101), outputHdcpSection),
  ...toRows('screen', findShares, ...SCREEN_COLOUR_SECTIONS, hdrSection, screenAudioSection, screenThreeDSection),
  ...toRows('screen', findShares, physicalSizeSection, outputLocationSection, bezelSection),
  ...toRows('screen', findShares, toNewTestPatternSection(testPatternSetting, true)),
  ...toRows('colour of a screen', findShares, colorSpaceSection, colorDepthSection, dynamicRangeSection),
  ...toRows('colour of a screen', findShares, colorGamutSection),
  ...toRows('multiviewer', findMultiviewer, mvrBackgroundSection),
  ...toRows('device', findNode, conversionSection),
];

/** When the copies of the reports of two changes come. The first change may be another console's. */
const ORDERS = [
  { name: 'the first report comes last', first: [3000], second: [0] },
  { name: 'the first report comes twice', first: [0, 3000], second: [0] },
  { name: 'the first report never comes', first: [], second: [0] },
  { name: "another console's comes last, and the own one never", first: [3000], second: [], isOfOther: true },
];
const COMPARED = [
  ...[DeviceStoreKey.layerList, DeviceStoreKey.interfaceList, DeviceStoreKey.screenList],
  DeviceStoreKey.cabinetList,
];

const HALF = { xRatio: 0, yRatio: 0, widthRatio: 5000, heightRatio: 5000 };
const toListed = (sourceId: number, sourceType: LayerSourceType) => ({ sn: A, sourceId, sourceType }) as LibrarySource;

/** Sources of layers that the seed lacks. */
const UNKEYED = { sourceId: 4, sourceType: LayerSourceType.input };
const FILE = { name: 'Welcome.mp4', playState: PlayState.stopped };
const TEXT = { sourceId: 0, sourceType: LayerSourceType.textOSD };

let page: Awaited<ReturnType<typeof startVirtualPage>>;
/** In whose name the page's requests are carried out, if not in its own. */
let by: string | undefined;
beforeAll(async () => {
  const device = seed.devices[A] ?? expect.unreachable();
  const [card] = device.subcardList;
  const settings = createSeed('', files).devices[MACHINE_ROOM_SN]?.subcardList.find(({ ptpInfo }) => ptpInfo);
  if (card) card.ptpInfo = settings?.ptpInfo;
  const player = device.interfaceList.find(({ interfaceId }) => interfaceId === 5) ?? expect.unreachable();
  player.fileList = [0, 1].map((index) => ({ index, ...FILE }));
  for (const layer of device.layerList) {
    if (isBackgroundLayer(layer)) layer.enable = 1;
    // An input that is keyed cannot be shaped by a cut layer.
    if (layer.general.name === 'Presenter') setLayerSource(device, layer, UNKEYED);
  }
  const [screen = expect.unreachable()] = device.screenList;
  showInOsd(device, addOsdLayer(device, screen, RegionFlag.PVW, screen.mosaic), TEXT);
  const workshop = createSeed('', files, { cabinets: 6 }).devices[LED_WORKSHOP_SN] ?? expect.unreachable();
  workshop.netPortList = [1, 2].flatMap((netportID) => workshop.netPortList.map((port) => ({ ...port, netportID })));
  seed.devices[LED_WORKSHOP_SN] = workshop;
  page = await startVirtualPage();
  await runOut(deviceManager.reloadSections(A, [DeviceStoreKey.audioMatrixData]));
  const { service } = page;
  const carryOut = service.carryOut.bind(service);
  service.carryOut = (command, isLost) =>
    carryOut(by ? { ...command, headers: { ...command.headers, source: by } } : command, isLost);
});

/** Has the reports of the next change come so, as those of another console where it says so. */
function setReports(delaysMs: number[], isOfOther = false): void {
  page.service.faults.takeReportDelaysMs = () => delaysMs;
  by = isOfOther ? 'other' : undefined;
}

/** Changes each field of a section twice, with its reports in every order. Then the page must show what the device has. */
async function tryFields(_name: string, find: Find, any: object): Promise<void> {
  const { sn } = find()[0] as { sn: string };
  const section = any as AnySection;
  const list = () => listControls(section, find() as never[]);
  const read = ({ path }: AnyField) => list().find(({ field }) => field.path === path);
  const set = (field: AnyField, value: unknown) => {
    const change = changeField(field, value) ?? expect.unreachable();
    return runOut(section.setting.set(find() as never[], change));
  };
  const [header] = list();
  if (header?.value === false && section.switchPath !== undefined) await set(header.field, true);

  const fields = list().flatMap((one) => (listValues(one).length > 1 ? one.field : []));
  expect(fields).not.toEqual([]);
  for (const field of fields) {
    for (const { name: order, first: firstMs, second: secondMs, isOfOther } of ORDERS) {
      const state = read(field);
      // An earlier choice may have left nothing of this field.
      if (!state) break;
      const [first, second] = listValues(state);
      const name = `${field.path}, ${order}`;
      setReports(firstMs, isOfOther);
      expect(await set(field, first), name).toBe(true);
      setReports(secondMs);
      await set(field, second);
      await pass(5000);
      setReports([0]);
      expect(read(field)?.value, name).toEqual(second);

      const neighbour = list().find((one) => one.kind !== 'switch' && one.field.path !== field.path);
      const other = neighbour && listValues(neighbour).find((value) => !isEqual(value, neighbour.value));
      if (other !== undefined) {
        await set(neighbour?.field as AnyField, other);
        await pass(1000);
      }
      // The other value may have left nothing of this field.
      expect((read(field) ?? { value: second }).value, `${name}, and another value changes`).toEqual(second);
      // What else the lost report has told is read only once in a while.
      if (isOfOther) await pass(35_000);
      const held = await runOut(loadWithoutStoring(sn));
      for (const key of COMPARED.filter((one) => one in held))
        expect(deviceManager.getDeviceStoreByKey(sn, key), `${name}: ${key}`).toEqual(held[key]);
    }
  }
}

test.each(SECTIONS)('however late its reports come, the page knows what the device has: %s', tryFields);

describe('on a blended screen', () => {
  const findArea = () => findScreen().mosaic.outputs.map((output) => toAreaSpot(findScreen(), output, 0));
  const findSeams = () => listSeamBorders(findScreen(), EdgeSide.right);

  beforeAll(async () => {
    setReports([0]);
    await runOut(bezelSection.setting.set(findShares(), (old) => ({ ...old, enable: 0 })));
    await runOut(setEdgeFusionMode([{ guid: MAIN, enable: 1, mode: 0 }]));
  });

  test.each([
    ...toRows('screen', findShares, edgeMarkSection),
    ...toRows('screen', () => [{ ...findScreen(), side: EdgeSide.right }], overlapSection),
    ...toRows('seam', findSeams, seamFeatherSection),
    ...toRows('output', findArea, areaSection),
    ...toRows('output', () => findArea().map((area) => toAreaBorder(area, 0)), areaFeatherSection(0)),
  ])('however late its reports come, the page knows what the device has: %s', tryFields);
});

/** Gives another value of a device's own record to its setting. */
const setOnDevice = <Key extends DeviceStoreKey, Value>(
  { set }: Setting<DeviceSection<Key>, Value>,
  key: Key,
  change: (old: Value) => Value,
) => set([findDeviceSection(A, key) ?? expect.unreachable()], change);

const ENDS = [LayerZOrderType.Bottom, LayerZOrderType.Top] as const;
const LOCKS = [AspectLock.lock, AspectLock.unlock] as const;
const MODES = [DpSwingMode.MANUAL, DpSwingMode.AUTO] as const;
function withLayer(act: () => unknown): Promise<unknown> {
  const selectedLayerIds = findLayer().map(({ sn, layerId: id }) => ({ sn, id }));
  selectLayers(selectedLayerIds);
  return Promise.resolve(act());
}

async function moveLayer(x: number): Promise<boolean> {
  const [{ sn, layerId, window } = expect.unreachable()] = findLayer();
  const moved = commitLayerWindows([{ sn, layerId, window: { ...window, x } }]);
  await pass(1000);
  return moved;
}

const LOAN = { borrowInSlotId: 8, borrowOutSlotId: 9 };
const findAudio = () => deviceManager.getDeviceStoreByKey(A, DeviceStoreKey.audioMatrixData) ?? expect.unreachable();
const dim = (shares: ScreenShare[], at: 0 | 1) =>
  screenBrightnessSetting.set(shares, changeBrightness({ brightnessRatio: 40 + 20 * at, brightnessNit: 0 }));
const setBackup = (enable: OnOff) => changeSourceBackup(A, (old) => ({ ...old, enable }));

/** Changes that no section makes: how each is made with either of two values, and the part of the device with them. */
type Command = [name: string, key: DeviceStoreKey, make: (at: 0 | 1) => Promise<unknown>];
const COMMANDS: Command[] = [
  [
    'the blending of a screen',
    DeviceStoreKey.screenList,
    (mode) => setEdgeFusionMode([{ guid: MAIN, enable: 1, mode }]),
  ],
  ['loans between cards', DeviceStoreKey.vpu, (at) => changeLoans(A, () => (at ? [] : [LOAN]))],
  ['backups of sources', DeviceStoreKey.sourceBackup, setBackup],
  [
    'the name of an input',
    DeviceStoreKey.interfaceList,
    (at) => inputNameSetting.set(findInput(), () => ({ name: `${at}` })),
  ],
  ['the place of a layer', DeviceStoreKey.layerList, (at) => moveLayer(40 + 40 * at)],
  [
    'the rate of the genlock',
    DeviceStoreKey.genlockInfo,
    (at) => setOnDevice(genlockSetting, DeviceStoreKey.genlockInfo, (old) => ({ ...old, frame: at ? 5000 : 2500 })),
  ],
  [
    'the phase of a wall',
    DeviceStoreKey.genlockInfo,
    (pixel) => setScreenSync([A], { ...toSyncPhase(undefined, GenlockSourceKind.off), pixel }),
  ],
  [
    'the PTP clock of a card',
    DeviceStoreKey.subcardList,
    (region) => {
      const { slotId } = findClockCard() ?? expect.unreachable();
      return changePtp(A, slotId, { region });
    },
  ],
  [
    'the name of a layer',
    DeviceStoreKey.layerList,
    (at) => nameSetting.set(findCut(), (old) => ({ ...old, name: `Shape ${at}` })),
  ],
  ['the number of a layer', DeviceStoreKey.layerList, (at) => serialSetting.set(findLayer(), () => 20 + at)],
  ['the lock of a layer', DeviceStoreKey.layerList, () => withLayer(toggleLayersLock)],
  ['the order of layers', DeviceStoreKey.layerList, (at) => withLayer(() => orderSelectedLayer(ENDS[at]))],
  [
    'the locked shape of a layer',
    DeviceStoreKey.layerList,
    (at) => withLayer(() => lockSelectedLayersAspect(LOCKS[at])),
  ],
  [
    'the scale mode of a layer',
    DeviceStoreKey.layerList,
    (at) => {
      const layers = findLayer();
      return runLayerEdits(layers, [
        setLayersScaleMode(layers, at ? LayerScaleMode.custom : LayerScaleMode.fullScreen),
      ]);
    },
  ],
  ['the name of a device', DeviceStoreKey.baseInfo, (at) => renameDevice(A, `Stage ${at}`)],
  ['the curve of a cut layer', DeviceStoreKey.layerList, () => cutCurveSetting.set(findCut(), invertCurve)],
  ['the switch of a text', DeviceStoreKey.layerList, (at) => osdSwitchSetting.set(findText(), () => at)],
  ['the name of a screen', DeviceStoreKey.screenList, (at) => renameScreen(MAIN, `Main ${at}`)],
  ['the brightness of a screen', DeviceStoreKey.screenList, (at) => dim(findShares(), at)],
  [
    'the places of outputs',
    DeviceStoreKey.screenList,
    (at) => changeOutputs(MAIN, (outputs) => outputs.map((one) => ({ ...one, pos: { ...one.pos, y: 8 + 8 * at } }))),
  ],
  [
    'the rotation of outputs',
    DeviceStoreKey.screenList,
    (at) => changeOutputs(MAIN, (outputs) => outputs.map((one) => rotateOutput(one, { enable: 1, angle: 180 * at }))),
  ],
  [
    'the beat that a device passes on',
    DeviceStoreKey.genlockInfo,
    (at) => setOnDevice(genlockOutSetting, DeviceStoreKey.genlockInfo, () => at),
  ],
  [
    'the feed of an audio channel',
    DeviceStoreKey.audioMatrixData,
    (at) => {
      const { rowHeader, columnHeader } = findAudio();
      return toggleCrosspoint(A, rowHeader[at] ?? '', columnHeader[0] ?? '');
    },
  ],
  [
    'the sound of a channel',
    DeviceStoreKey.interfaceList,
    (isMute) => {
      const [channel] = findConnector(301)()[0]?.audio?.channelInfo ?? [];
      return switchChannels(A, [{ ...channel, interfaceId: 301 } as AudioMatrixCell], { isMute });
    },
  ],
  [
    'the signal of an HDMI output',
    DeviceStoreKey.interfaceDriverDetails,
    (at) => {
      const outputs = findConnector(103)();
      return hdmiModeSection.setting.set(outputs, (old) => ({ ...old, outputMode: HdmiOutputMode.HDMI + at }));
    },
  ],
  [
    'the driver of a DP output',
    DeviceStoreKey.interfaceDriverDetails,
    (at) => dpDriverSection.setting.set(findConnector(213)(), (old) => ({ ...old, mode: MODES[at] })),
  ],
  [
    'the file that a player plays',
    DeviceStoreKey.uDiskPlayerData,
    (index) => playFile(A, { interfaceId: 5, index, action: PlayerAction.playNext, file: { index, ...FILE } }),
  ],
  [
    'the name of a preset',
    DeviceStoreKey.presetList,
    (at) => renameScene(presetsAtom.get()[0] ?? expect.unreachable(), `Preset ${at}`),
  ],
];

/** A picture timing that differs for either value. */
const toTiming = ({ presetTiming: timing, presetThumbTiming }: InterfaceRecord, at: 0 | 1) => ({
  select: TimingSelect.presetThumbTiming,
  resolution: '',
  timing,
  thumbTiming: { ...presetThumbTiming, frame: at ? 50 : 60 } as ThumbTiming,
});

/** Has the last connector of an input card work or not, and leaves the others as they are. */
function chooseLastConnector(isChecked: boolean): Promise<boolean> {
  const [{ slotId } = expect.unreachable()] = findInput();
  const card = readDeviceSubcardList(A).find((one) => one.slotId === slotId) ?? expect.unreachable();
  const items = readDeviceInterfaceList(A).flatMap(({ interfaceId, auxiliaryInfo, ...one }) =>
    one.slotId === slotId
      ? { interfaceId, workMode: auxiliaryInfo.connectorInfo.workMode, isChecked: true, isInterlace: false }
      : [],
  );
  const selectorList = items.with(-1, { ...items.at(-1), isChecked } as never) as never;
  return applyConnectorChoice(A, card, [{ selectNum: 0, selectorList }]);
}

/** Gives this name to the Link group of the two switchers, which is made if there is none. */
function saveLinkGroup(linkName: string) {
  const { linkId = '', mode = LinkMode.nonLink, groupInfo } = readDeviceBaseInfo(A)?.linkInfo ?? {};
  return handleEditConfirm({
    linkName,
    isEdit: groupInfo !== undefined,
    currentGroupName: groupInfo?.linkName ?? '',
    selectedLinkInfo: { linkInfo: { linkId, mode }, deviceSNList: [A, B] },
    selectedDevices: [{ sn: A }, { sn: B }],
    onSuccess: () => undefined,
  });
}

/** Changes that show only once a device has reported them. */
const CONFIRMED: Command[] = [
  [
    "the mode of a multiviewer's card",
    DeviceStoreKey.subcardList,
    (mode) => {
      const card = { sn: A, ...toCardId(findMvrCard(A)), entries: [], timing: {} as never };
      const asIs = { resolution: '', rate: '', mode: 1 - mode, layerAction: 0 };
      return applyMvrCardChoice(card, asIs, { ...asIs, mode });
    },
  ],
  [
    'the error correction of a card',
    DeviceStoreKey.subcardList,
    (fecEnable) => changeFec(A, toCardId(findClockCard()), fecEnable),
  ],
  [
    'the name of a live background',
    DeviceStoreKey.liveBkgSourceList,
    (at) => {
      const [item] = readDeviceLiveBkgSourceList(A);
      const { id } = item ?? expect.unreachable();
      useLiveBkgEditStore.setState({ currentScreenLiveBkgList: [{ ...item, sn: A } as KeptLiveBkg] });
      return renameLiveBKGSourceInList({ sn: A, id }, `name ${at}`);
    },
  ],
  [
    'the grid of a screen',
    DeviceStoreKey.screenList,
    (at) => changeOutputs(MAIN, (outputs) => outputs, { template: { row: 1 + at, col: 2 } }),
  ],
  [
    'a serial port',
    DeviceStoreKey.comInData,
    (at) => {
      const settings = deviceManager.getDeviceStoreByKey(A, DeviceStoreKey.comInData) ?? expect.unreachable();
      return applySerialPort(A, { ...settings, baudRate: at ? 9600 : 19_200 });
    },
  ],
  [
    'the reverse control of an input',
    DeviceStoreKey.interfaceList,
    (at) => setInterfaceReverseControl(1, { ip: `10.0.0.${at + 1}`, port: 5 }, { sn: A }),
  ],
  [
    'the interlacing of an input',
    DeviceStoreKey.interfaceList,
    (at) => applyInterlaced(A, [{ interfaceId: 1, isChecked: true, isInterlace: at > 0 } as InterfaceSelectorItem]),
  ],
  [
    'the timing of an input',
    DeviceStoreKey.interfaceList,
    (at) => {
      const [input = expect.unreachable()] = findInput();
      return applyTiming(input, toTiming(input, at));
    },
  ],
  [
    'the timing of a screen',
    DeviceStoreKey.interfaceList,
    (at) => {
      const [output] = findScreen().mosaic.outputs;
      const [record = expect.unreachable()] = findConnector(output?.interfaceId ?? 0)();
      return applyScreenTiming(findScreen(), toTiming(record, at));
    },
  ],
  [
    'the capacity of an input',
    DeviceStoreKey.interfaceList,
    (at) => {
      const inputs = findConnector(2)();
      return changeCapacity(inputs[0] ?? expect.unreachable(), inputs, 1 + at);
    },
  ],
  [
    'the half that an input is',
    DeviceStoreKey.interfaceList,
    (at) => {
      const position = at ? MacMosaicPosition.right : MacMosaicPosition.left;
      return applyMosaic(findConnector(2)()[0] ?? expect.unreachable(), { position, mosaicGroup: 1 });
    },
  ],
  [
    'the name of a crop',
    DeviceStoreKey.interfaceList,
    async (at) => {
      const [input = expect.unreachable()] = findInput();
      if (!input.crops?.length) await createCropSource(toListed(1, LayerSourceType.input), 'Crop', HALF);
      const cropId = findInput()[0]?.crops?.[0]?.cropId ?? expect.unreachable();
      return updateCropSource(toListed(cropId, LayerSourceType.crop), `Crop ${at}`);
    },
  ],
  [
    'a group of sources',
    DeviceStoreKey.inputSourceGroupList,
    async (at) => {
      const sourceList = [{ sourceId: 1 + at, sourceType: LayerSourceType.input }];
      const find = () => deviceManager.getDeviceStoreByKey(A, DeviceStoreKey.inputSourceGroupList)?.at(-1);
      if (!find()) await saveSourceGroup(A, { groupName: 'Cameras', sourceList });
      return saveSourceGroup(A, { groupId: find()?.groupId, groupName: `Cameras ${at}`, sourceList });
    },
  ],
  [
    'the name of a picture',
    DeviceStoreKey.pictureList,
    (at) => renameGalleryPicture(A, readDevicePictureList(A)[0]?.pictureId ?? 0, `Picture ${at}`),
  ],
  ['the connectors of a card that work', DeviceStoreKey.interfaceList, (at) => chooseLastConnector(at > 0)],
  [
    'a serial command',
    DeviceStoreKey.comCmdData,
    async (at) => {
      const find = () => deviceManager.getDeviceStoreByKey(A, DeviceStoreKey.comCmdData)?.[0];
      const command = { ...createUnsavedCommand(), content: '4F 4E' };
      if (!find()) await saveCommand(A, command);
      return saveCommand(A, { ...command, name: `Lamps ${at}` }, find());
    },
  ],
  [
    'the name of a Link group',
    DeviceStoreKey.baseInfo,
    async (at) => {
      if (!readDeviceBaseInfo(A)?.linkInfo) await saveLinkGroup('Pair');
      return saveLinkGroup(`Pair ${at}`);
    },
  ],
];

/** Makes a change with either value, with its reports in every order. Then the page must show what is held. */
async function tryOrders(
  make: (at: 0 | 1) => unknown,
  readShown: () => unknown,
  readHeld: () => unknown,
  orders = ORDERS,
): Promise<void> {
  for (const { name: order, first: firstMs, second: secondMs, isOfOther } of orders) {
    setReports(firstMs, isOfOther);
    await runOut(Promise.resolve(make(0)));
    const first = await readHeld();
    setReports(secondMs);
    await runOut(Promise.resolve(make(1)));
    await pass(5000);
    const held = await readHeld();
    expect(held, order).not.toEqual(first);
    expect(readShown(), order).toEqual(held);
  }
}

const tryCommand = (sn: string, [, key, make]: Command) =>
  tryOrders(
    make,
    () => deviceManager.getDeviceStoreByKey(sn, key),
    async () => (await runOut(loadWithoutStoring(sn)))[key],
  );

test.each([...COMMANDS, ...CONFIRMED])(
  'however late its reports come, the page knows what the device has: %s',
  (...command) => tryCommand(A, command),
);

test.each(COMMANDS)('a late answer hides nothing that another console has changed since: %s', async (_, key, make) => {
  const carryOut = vi.spyOn(page.service, 'carryOut');
  onTestFinished(() => carryOut.mockRestore());
  setReports([0]);
  await runOut(Promise.resolve(make(0)));
  carryOut.mockClear();
  await runOut(Promise.resolve(make(1)));
  await pass(1000);
  const changes = carryOut.mock.calls.flatMap(([command]) => (/^GET|assess/.test(command.name) ? [] : command));
  page.meetNext('change', { kind: 'slowAnswer', delayMs: 2000 });
  const late = make(0);
  await pass(1000);
  setReports([0], true);
  for (const change of changes) page.service.carryOut({ ...change, body: structuredClone(change.body) });
  setReports([0]);
  await runOut(Promise.resolve(late));
  await pass(200);
  const shown = deviceManager.getDeviceStoreByKey(A, key);
  expect(shown).toEqual((await runOut(loadWithoutStoring(A)))[key]);
});

/** Makes a change that is not answered, and a newer one while the page waits for that. What was taken last must stay. */
async function tryRepetition(make: Command[2], readHeld: () => unknown): Promise<void> {
  setReports([0]);
  const held = [];
  for (const at of [0, 1] as const) {
    await runOut(Promise.resolve(make(at)));
    await pass(1000);
    held.push(await readHeld());
  }
  page.meetNext('change', { kind: 'slowAnswer', delayMs: 20_000 });
  const older = make(0);
  await pass(1000);
  const [, newer] = await runOut(Promise.all([older, make(1)]));
  await pass(25_000);
  expect(await readHeld()).toEqual(held[newer === false ? 0 : 1]);
}

/** A name that is entered in a dialog, which may close before the answer, and then one in the field of the page. */
function renameTwice(at: 0 | 1): Promise<unknown> {
  const initial = { id: MAIN, screenName: findScreen().name, selectedInfo: [] };
  return at ? renameScreen(MAIN, 'Stage') : saveScreen('screen', { ...initial, screenName: 'Foyer' }, initial);
}

test.each<Command>([
  ...COMMANDS,
  ...CONFIRMED,
  ['a name from the dialog of screens', DeviceStoreKey.screenList, renameTwice],
  [
    'a ratio that is locked after a reset of all',
    DeviceStoreKey.layerList,
    (at) => (at ? withLayer(() => lockSelectedLayersAspect(AspectLock.lock)) : resetLayerAspectRatios(MAIN, A)),
  ],
])('no change that is sent again undoes a newer one: %s', (_, key, make) =>
  tryRepetition(make, async () => (await runOut(loadWithoutStoring(A)))[key]),
);

test.each(CONFIRMED)('a change without a report ends only when the page shows it: %s', async (_, key, make) => {
  const readHeld = async () => (await runOut(loadWithoutStoring(A)))[key];
  setReports([0]);
  await runOut(Promise.resolve(make(1)));
  await pass(1000);
  const before = await readHeld();
  setReports([]);
  await runOut(Promise.resolve(make(0)));
  const shown = deviceManager.getDeviceStoreByKey(A, key);
  const held = await readHeld();
  expect(held).not.toEqual(before);
  expect(shown).toEqual(held);
});

/** Makes another name for the first camera. What the dialog does not change stays as others have set it. */
const renameCamera = (name: string) => {
  const [camera = expect.unreachable()] = keptCameras.get();
  return saveCamera({ ...toCameraForm(camera), name }, camera);
};

const pickTimecode = (timecode: Omit<TimecodeRecord, 'time' | 'sourceStatus'>) => {
  const { selectedSource, state, startTime, endTime, fps, userBit, isFrameDisplay } = timecode;
  return { selectedSource, state, startTime, endTime, fps, userBit, isFrameDisplay };
};

const TIMECODE: [name: string, make: Command[2]][] = [
  ['rate', (fps) => changeFps({ fps })],
  ['user bits', (at) => changeMemory({ userBit: `0000000${at}` })],
  ['source', (selectedSource) => changeSource({ selectedSource })],
  ['range', (at) => changeRange({ endTime: `0${2 + at}:00:00:00` })],
  ['run', (state) => changePlayState({ state })],
];

/** What the service itself keeps: how the page and the service have it, and how the page changes it. */
const ON_SERVICE: [name: string, shown: () => unknown, held: (state: ServiceState) => unknown, make: Command[2]][] = [
  ...TIMECODE.map(([name, make]): (typeof ON_SERVICE)[number] => [
    `the ${name} of the timecode`,
    () => pickTimecode(keptTimecode.get()),
    ({ timecode }) => pickTimecode(timecode),
    make,
  ]),
  ['whether the mouse roams', keptRoaming.get, ({ kvm }) => kvm.roaming, switchRoaming],
  [
    "the console's address",
    keptNetwork.get,
    ({ consoleSystem: { ethernet } }) => ({ ethernet }),
    (at) => {
      const { ethernet } = keptNetwork.get() ?? expect.unreachable();
      const infos = ethernet.infos.map((one) => ({ ...one, dhcp: DhcpMode.static, ip: `10.0.${one.index}.${5 + at}` }));
      return applyNetwork({ ...ethernet, infos }, ALL_ETHERNET_PORTS, () => {});
    },
  ],
  ['a camera', keptCameras.get, ({ cameras }) => cameras, (at) => renameCamera(`Camera ${at}`)],
  [
    'the open document',
    keptDocuments.get,
    ({ smartFiles }) => smartFiles,
    () => toggleDocument(keptDocuments.get()[0] ?? expect.unreachable()),
  ],
  [
    'the order of the slides',
    keptPictures.get,
    ({ picturePolling }) => picturePolling.pictureList,
    (at) => movePicture(1, 2 + at),
  ],
];

async function readService(): Promise<void> {
  for (const data of [keptNetwork, keptTimecode, keptCameras, keptDocuments, keptPictures, keptRoaming])
    await runOut(data.read());
}

test.each(ON_SERVICE)(
  'however late its reports come, the page knows what the service has: %s',
  async (_, readShown, readHeld, make) => {
    setReports([0]);
    await readService();
    await tryOrders(make, readShown, () => readHeld(page.service.state));
  },
);

test.each(ON_SERVICE)('no change that is sent again undoes a newer one: %s', async (_, _shown, readHeld, make) => {
  await readService();
  await tryRepetition(make, () => structuredClone(readHeld(page.service.state)));
});

test.each([
  ['how long each slide stays', (at: 0 | 1) => durationSetting.set([keptSlideshow.get()], () => 7 + at)],
  ['how the slides change', (at: 0 | 1) => effectSetting.set([keptSlideshow.get()], () => at)],
])('however late its own reports come, the page knows %s', (_, make) =>
  tryOrders(
    make,
    () => keptSlideshow.get().pollingSetting,
    () => page.service.state.picturePolling.pollingSetting,
    // No request gives it, so nobody can tell whether a report of another console is older.
    ORDERS.filter(({ isOfOther }) => !isOfOther),
  ),
);

/** Changes of a layer that a device may refuse. */
const LAYER_CHANGES: [name: string, field: 'border' | 'window', change: (layer: EditorLayer) => unknown][] = [
  [
    'PUT layers/border',
    'border',
    (one) => borderSection.setting.set([one], (old) => ({ ...old, size: { hWidth: 31, vWidth: 31 } })),
  ],
  [
    'PUT layers/window',
    'window',
    ({ sn, layerId, window }) => commitLayerWindows([{ sn, layerId, window: { ...window, x: window.x + 16 } }]),
  ],
];

test.each(LAYER_CHANGES)(
  'what a device has refused and carries out after all shows, though another layer was changed since: %s',
  async (endpoint, field, change) => {
    setReports([0]);
    const [layer = expect.unreachable()] = findLayer();
    const { sn, layerId, layerIdObj } = layer;
    const isNeighbour = (one: EditorLayer) =>
      one.sn === sn && one.layerId !== layerId && isEqual({ ...one.layerIdObj, id: 0 }, { ...layerIdObj, id: 0 });
    const neighbour = useEditorStore.getState().layerList.find(isNeighbour) ?? expect.unreachable();
    const answer = vi.spyOn(page.service, 'answer');
    page.service.faults.add({ kind: 'refusal', code: 77, endpoint, times: 1 });
    expect(await runOut(change(layer) as Promise<boolean>)).toBe(false);
    const [refused = expect.unreachable()] = answer.mock.calls.flat().filter(({ name }) => name === endpoint);
    await pass(2000);
    expect(findLayer()[0]?.[field]).toEqual(layer[field]);
    expect(await runOut(change(neighbour) as Promise<boolean>)).toBe(true);
    await pass(2000);

    page.service.carryOut(refused);
    await pass(5000);
    const held = page.service.state.devices[sn]?.layerList.find((one) => one.layerId === layerId)?.[field];
    expect(held).not.toEqual(layer[field]);
    expect(findLayer()[0]?.[field]).toEqual(held);
  },
);

test('a late record of a device does not bring back the clock of a card', async () => {
  const { slotId } = findClockCard() ?? expect.unreachable();
  const readClocks = () => findClockCard()?.ptpInfo;
  setReports([0]);
  await runOut(changePtp(A, slotId, { region: 0 }));
  setReports([3000]);
  await runOut(putNodeBeacon({ enable: 1 }, { sn: A }));
  setReports([0]);
  await runOut(changePtp(A, slotId, { region: 1 }));
  const shown = readClocks();
  await pass(5000);
  expect([readClocks(), shown?.[0]?.region]).toEqual([shown, 1]);
});

test('a late report of an own layer neither brings it back nor takes away the next one with its id', async () => {
  const [{ sn, layerIdObj, source, window } = expect.unreachable()] = findLayer();
  const entry = { layerIdObj, source: { general: source.general }, window: { ...window, width: 200, height: 100 } };
  const isListed = (id: number) => readDeviceLayerList(sn).some(({ layerId }) => layerId === id);
  const create = async () => (await runOut(sendCreation(sn, [entry])))?.[0]?.layerId ?? expect.unreachable();
  setReports([0, 3000]);
  const id = await create();
  setReports([0]);
  page.other('DELETE layers', { sn, body: [{ layerId: id, id }] });
  await pass(5000);
  expect(isListed(id)).toBe(false);

  expect(await create()).toBe(id);
  setReports([3000]);
  expect(await runOut(deleteLayers([{ sn, id }]))).toBe(true);
  setReports([0]);
  page.other('PUT layers/create', { sn, body: [entry] });
  await pass(5000);
  expect(isListed(id)).toBe(true);
  expect(await runOut(deleteLayers([{ sn, id }]))).toBe(true);
});

test('a layer that a slow service makes after the operator was told of a doubt is not made again by his next try', async () => {
  const [{ sn, layerIdObj, source, window } = expect.unreachable()] = findLayer();
  const entry = { layerIdObj, source: { general: source.general }, window: { ...window, width: 210, height: 100 } };
  const listIds = () => page.service.state.devices[sn]?.layerList.map(({ layerId }) => layerId) ?? [];
  const before = listIds();
  setReports([0]);
  page.service.faults.add({ kind: 'delay', endpoint: 'PUT layers/create', delayMs: 9000, times: 1 });
  expect(await runOut(sendCreation(sn, [entry]))).toBeUndefined();
  expect(listIds()).toEqual(before);
  const made = await runOut(sendCreation(sn, [{ ...entry, window }]));
  await pass(5000);
  expect(listIds().filter((id) => !before.includes(id))).toEqual(made?.map(({ layerId }) => layerId));
  expect(made).toHaveLength(1);
  expect(await runOut(deleteLayers(listIds().flatMap((id) => (before.includes(id) ? [] : { sn, id }))))).toBe(true);
});

type Values = Record<string, unknown>;

test.each<
  [string, DeviceStoreKey, (device: DeviceState) => unknown, (change: Values) => Promise<boolean>, Values, Values]
>([
  [
    'a layer',
    DeviceStoreKey.layerList,
    ({ layerList }) => layerList.find(({ layerId }) => layerId === findLayer()[0]?.layerId)?.border,
    (change) => borderSection.setting.set(findLayer(), (old) => ({ ...old, ...change }) as typeof old),
    ...([{ color: { R: 33, G: 44, B: 55 } }, { size: { hWidth: 12, vWidth: 12 } }] as const),
  ],
  [
    'an input',
    DeviceStoreKey.interfaceList,
    ({ interfaceList }) => interfaceList.find(({ interfaceId }) => interfaceId === 1)?.imageQuality,
    (change) => inputPictureSetting.set(findInput(), (old) => ({ ...old, ...change }) as typeof old),
    ...([{ saturation: 33 }, { hue: 44 }] as const),
  ],
  [
    'the driver of an output',
    DeviceStoreKey.interfaceList,
    ({ interfaceList }) => interfaceList.find(({ interfaceId }) => interfaceId === 103)?.hdmiOutputDriver,
    (change) => hdmiDriverSection.setting.set(findConnector(103)(), (old) => ({ ...old, ...change })),
    ...([{ deEmphasisLevel: 3 }, { swingLevel: 2 }] as const),
  ],
  [
    'a screen',
    DeviceStoreKey.screenList,
    ({ screenList }) => screenList.find(({ guid }) => guid === MAIN)?.imageQuality,
    (change) => screenColourSection.setting.set(findShares(), (old) => ({ ...old, ...change }) as typeof old),
    ...([{ saturation: 33 }, { hue: 44 }] as const),
  ],
  [
    'a device',
    DeviceStoreKey.genlockInfo,
    ({ genlockInfo }) => genlockInfo.genlock,
    (change) => setOnDevice(genlockSetting, DeviceStoreKey.genlockInfo, (old) => ({ ...old, ...change })),
    ...([{ phase: { pixel: 33 } }, { frame: 3000 }] as const),
  ],
  [
    'the device of a wall',
    DeviceStoreKey.genlockInfo,
    ({ genlockInfo }) => genlockInfo.genlock,
    ({ phase }) => setScreenSync([A], toSyncPhase(phase, GenlockSourceKind.off)),
    ...([{ frame: 2500 }, { phase: { pixel: 44 } }] as const),
  ],
])('a change begun before a reading that is due leaves its neighbour on %s', async (_, key, pick, set, unseen, own) => {
  setReports([0]);
  page.service.happen(({ getDevice }) => void Object.assign(pick(getDevice(A)) as Values, unseen));
  deviceManager.readAgain(A, key, undefined, 500);
  expect(await runOut(set(own))).toBe(true);
  await pass(2000);
  expect(pick(page.service.state.devices[A] ?? expect.unreachable())).toMatchObject({ ...unseen, ...own });
});

test('a change is given up where the device does not tell what it has by now', async () => {
  setReports([0]);
  const readPicture = () => ({
    ...page.service.state.devices[A]?.interfaceList.find(({ interfaceId }) => interfaceId === 1)?.imageQuality,
  });
  page.service.happen(({ getDevice }) => {
    const input = getDevice(A).interfaceList.find(({ interfaceId }) => interfaceId === 1);
    Object.assign(input?.imageQuality ?? expect.unreachable(), { saturation: 21 });
  });
  deviceManager.readAgain(A, DeviceStoreKey.interfaceList, undefined, 500);
  page.service.faults.add({ kind: 'disconnect', endpoint: 'GET interface/list-detail', sn: A, times: 1 });
  const before = readPicture();
  const changeHue = () => runOut(inputPictureSetting.set(findInput(), (old) => ({ ...old, hue: 61 })));
  expect([await changeHue(), readPicture()]).toEqual([false, before]);
  await pass(5000);
  expect([await changeHue(), readPicture()]).toEqual([true, { ...before, hue: 61 }]);

  const readBackup = () => page.service.state.devices[A]?.sourceBackup.enable;
  await runOut(setBackup(0));
  deviceManager.readAgain(A, DeviceStoreKey.sourceBackup, undefined, 500);
  page.service.faults.add({ kind: 'disconnect', endpoint: 'GET system/ctrl/source-backup', sn: A, times: 1 });
  expect([await runOut(setBackup(1)), readBackup()]).toEqual([false, 0]);
  await pass(5000);
  expect([await runOut(setBackup(1)), readBackup()]).toEqual([true, 1]);
});

test('a value that a slow device takes only after the next one shows', async () => {
  setReports([0]);
  page.meetNext('command', { kind: 'slowCommand', delayMs: 4000 });
  const { move, end } = inputPictureSetting.begin(findInput());
  for (const saturation of [17, 71]) {
    move((old) => ({ ...old, saturation }));
    await pass(200);
  }
  expect(await runOut(end())).toBe(true);
  await pass(5000);
  const held = page.device(A).interfaceList.find(({ interfaceId }) => interfaceId === 1)?.imageQuality;
  expect(held?.saturation).toBe(17);
  expect(findInput()[0]?.imageQuality).toEqual(held);
});

test('the older of two reports of another console does not last', async () => {
  const change = (seq: number, saturation: number, delayMs: number) => {
    setReports([delayMs]);
    const { ip, port } = page.device(A).baseInfo;
    const headers = { source: 'a third', seq: String(seq), ip, port: String(port) };
    const body = [{ interfaceId: 2, imageQuality: { saturation } }];
    page.service.carryOut({ name: 'PUT interface/image-quality', body, query: new URLSearchParams(), headers });
  };
  change(7, 22, 1000);
  change(8, 33, 0);
  await pass(3000);
  expect(findConnector(2)()[0]?.imageQuality?.saturation).toBe(33);

  // A hand on a neighbour keeps the device from being read, and carries both values.
  const { move, end } = inputPictureSetting.begin(findConnector(2)());
  move((old) => ({ ...old, hue: 10 }));
  await pass(1000);
  change(9, 44, 1000);
  change(10, 55, 0);
  await pass(1500);
  move((old) => ({ ...old, hue: 20 }));
  expect(await runOut(end())).toBe(true);
  await pass(3000);
  const held = page.device(A).interfaceList.find(({ interfaceId }) => interfaceId === 2)?.imageQuality;
  expect(held).toMatchObject({ saturation: 55, hue: 20 });
  expect(findConnector(2)()[0]?.imageQuality).toEqual(held);
});

test("another console's old report that comes during a drag is not written back by the next step", async () => {
  setReports([3000]);
  page.other('PUT interface/image-quality', { sn: A, body: [{ interfaceId: 1, imageQuality: { saturation: 44 } }] });
  setReports([0]);
  await runOut(inputPictureSetting.set(findInput(), (old) => ({ ...old, saturation: 90 })));
  const { move, end } = inputPictureSetting.begin(findInput());
  for (let hue = 1; hue <= 40; hue++) {
    move((old) => ({ ...old, hue }));
    await pass(100);
  }
  expect(await runOut(end())).toBe(true);
  const held = page.device(A).interfaceList.find(({ interfaceId }) => interfaceId === 1)?.imageQuality;
  expect(held).toMatchObject({ saturation: 90, hue: 40 });
});

test("another console's old report does not last where only a report has told of the own change", async () => {
  const setInterlace = (enable: OnOff) => ({ sn: A, body: [{ interfaceId: 1, removeInterlace: { enable } }] });
  const setOwn = ({ body, sn }: ReturnType<typeof setInterlace>) => runOut(putInterfaceRemoveInterlace(body, { sn }));
  setReports([0]);
  await runOut(inputNameSetting.set(findInput(), () => ({ name: 'Camera' })));
  await setOwn(setInterlace(1));
  setReports([3000]);
  page.other('PUT interface/remove-interlace', setInterlace(0));
  setReports([0]);
  await setOwn(setInterlace(1));
  await pass(6000);
  expect(findInput()[0]?.removeInterlace?.enable).toBe(1);
});

test('a late report of a device that has switched to a backup by itself does not bring back the old pairs', async () => {
  const pair = {
    id: 1,
    primarySourceId: 1,
    backupSourceId: 2,
    usingSourceId: 0,
    usingSourceType: 0,
    switchMode: 0,
    ...({ primarySourceType: LayerSourceType.input, backupSourceType: LayerSourceType.input } as const),
  };
  const save = (primaryFirst: OnOff) =>
    runOut(changeSourceBackup(A, (old) => ({ ...old, enable: 1, backup: [{ ...pair, primaryFirst }] })));
  setReports([0]);
  expect(await save(0)).toBe(true);
  setReports([3000]);
  page.service.cause(A, 'signal', { interfaceId: 1, signal: 'none' });
  setReports([0]);
  expect(await save(1)).toBe(true);
  await pass(6000);
  const { sourceBackup } = await runOut(loadWithoutStoring(A));
  expect(sourceBackup?.sourceBackup.backup).toMatchObject([{ primaryFirst: 1 }]);
  expect(deviceManager.getDeviceStoreByKey(A, DeviceStoreKey.sourceBackup)).toEqual(sourceBackup);
});

test('another console that drags what was changed here causes few readings', async () => {
  setReports([0]);
  const [layer] = findLayer();
  const { setting, fields } = opacitySection as unknown as AnySection;
  await runOut(setting.set([layer] as never[], changeField(fields[0] as AnyField, 10) as never));
  let readingCount = 0;
  page.onSend((name) => {
    if (name === 'GET layers/list-detail') readingCount++;
  });
  const { sn = A, layerId = 0 } = layer ?? {};
  for (let opacity = 11; opacity <= 90; opacity++) {
    page.other('PUT layers/opacity', { sn, body: [{ layerId, opacity }] });
    await pass(25);
    if (opacity === 50) expect(findLayer()[0]?.opacity).toBeGreaterThan(45);
  }
  await pass(2000);
  expect(findLayer()[0]?.opacity).toBe(90);
  expect(readingCount).toBeGreaterThan(0);
  expect(readingCount).toBeLessThan(7);
});

test('pictures are not read again because another console gives their layers other sources', async () => {
  setReports([0]);
  const [{ sn, layerId, source } = expect.unreachable()] = findLayer();
  const logo = readDevicePictureList(sn).find(({ pictureObj }) => pictureObj.type === PictureType.LOGO);
  const isUsed = () => readDevicePictureList(sn).find(({ pictureId }) => pictureId === logo?.pictureId)?.used;
  const sourceId = logo?.pictureId ?? expect.unreachable();
  await runOut(replaceLayerSource({ sn, id: layerId }, { sourceId, sourceType: LayerSourceType.Logo }));
  await pass(2000);
  expect(isUsed()).toBe(true);
  const seen: string[] = [];
  page.onSend((name) => seen.push(name));
  page.other('PUT layers/source', { sn, body: [{ layerId, source: { general: source.general } }] });
  await pass(2000);
  expect(isUsed()).toBe(false);
  expect(seen).not.toContain('GET picture/list-detail');
});

describe('on a sender of an LED wall', () => {
  const findCabinets = () =>
    (deviceManager.getDeviceStoreByKey(LED_WORKSHOP_SN, DeviceStoreKey.cabinetList) as CabinetRecord[])
      .slice(0, 2)
      .map((cabinet) => ({ ...cabinet, sn: LED_WORKSHOP_SN }));
  const findSenders = () => [findDeviceSection(LED_WORKSHOP_SN, DeviceStoreKey.baseInfo) ?? expect.unreachable()];
  const findSettings = () => findDeviceSection(LED_WORKSHOP_SN, DeviceStoreKey.nodeSettings) ?? expect.unreachable();
  const findSensor = () => {
    const [sensor] = deviceManager.getDeviceStoreByKey(LED_WORKSHOP_SN, DeviceStoreKey.lightSensorList) ?? [];
    return { sn: LED_WORKSHOP_SN, id: sensor?.id ?? expect.unreachable() };
  };
  const findWall = () => listShares(readScreen(`${LED_WORKSHOP_SN}-1`) ?? expect.unreachable());
  const findOutput = findConnector(101, LED_WORKSHOP_SN);
  const findStream = () => findConnector(5, LED_WORKSHOP_SN)()[0] ?? expect.unreachable();
  const idsOf = (cabinets: readonly CabinetRecord[]) =>
    new Map([[LED_WORKSHOP_SN, cabinets.map(({ cabinetID }) => cabinetID)]]);
  const findFibre = () => {
    const [port = expect.unreachable()] = readDeviceBaseInfo(LED_WORKSHOP_SN)?.fibers ?? [];
    return [{ ...port, supportLoop: true, supportWorkMode: true, workModes: [0, 1, 2], sn: LED_WORKSHOP_SN }];
  };

  function resizeCanvases(resolution: string) {
    const canvases = listCanvases(useLedScreenStore.getState().ledScreenList);
    const [{ canvasSize } = expect.unreachable()] = canvases;
    return toCanvasSizeSection(canvasSize, canvases).setting.set(canvases, (form) => ({ ...form, resolution }));
  }

  beforeAll(async () => {
    setReports([0]);
    page.service.happen(({ getDevice }) => {
      const device = getDevice(LED_WORKSHOP_SN);
      device.commonPlanAttr[1] = { relay: { adjustMode: RelayMode.planned, startDelay: 0 } };
      device.lightSensorList = createSeed('', files).devices.SIM25116A?.lightSensorList ?? expect.unreachable();
    });
    openProject('PRJ4');
    const isReady = () => useProjectDeviceStore.getState().readiness[LED_WORKSHOP_SN]?.stage === 'ready';
    await passUntil('the wall is loaded', () => isReady() && readScreen(`${LED_WORKSHOP_SN}-1`) !== undefined, 60_000);
  });

  test.each([
    ...toRows('cabinets', findCabinets, cabinetDisplaySection, cabinetLightSection, cabinetSoftStartSection),
    ...toRows('cabinets', findCabinets, cabinetNoCableSection),
    ...toRows('wall', findWall, ledScreenSection),
    ...toRows('sender', findSenders, topologyModeSection),
    ...toRows('fibre', findFibre, fiberLoopSection, fiberModeSection),
    ...toRows('output', findOutput, eotfSection),
  ])('however late its reports come, the page knows what the device has: %s', tryFields);

  const WALL_COMMANDS: Command[] = [
    ['the brightness of a wall', DeviceStoreKey.cabinetList, (at) => dim(findWall(), at)],
    ['the fibre of an output', DeviceStoreKey.interfaceList, (at) => sendModeSetting.set(findOutput(), () => at)],
    [
      'the delay of the relays',
      DeviceStoreKey.commonPlanAttr,
      (at) => changeStartDelay([{ sn: LED_WORKSHOP_SN, id: 1 }], () => 5 + at),
    ],
    [
      'the lock of a wall',
      DeviceStoreKey.screenList,
      (at) => toggleWallLock({ guid: `${LED_WORKSHOP_SN}-1`, isLocked: at > 0 }),
    ],
    [
      'the table of a light sensor',
      DeviceStoreKey.lightSensorList,
      (adjustMode) => changeBrightnessTable([findSensor()], (table) => ({ ...table, adjustMode })),
    ],
    ['the size of a canvas', DeviceStoreKey.screenList, (at) => resizeCanvases(`${1920 + 1920 * at} × 1080`)],
    [
      'the places of cabinets',
      DeviceStoreKey.cabinetList,
      (at) => moveWallCabinets(`${LED_WORKSHOP_SN}-1`, idsOf(findCabinets()), { x: 0, y: at ? -8 : 8 }),
    ],
    [
      'the addresses of a port',
      DeviceStoreKey.interfaceList,
      (at) => {
        const wanted = { dhcp: DhcpMode.static, ip: `192.168.50.${70 + at}`, netmask: '255.255.255.0', gateway: '' };
        return applyOptPortNetwork({ port: findStream(), other: undefined }, wanted, expect.unreachable);
      },
    ],
    [
      'the stream of an input',
      DeviceStoreKey.interfaceList,
      (at) => {
        const port = findStream();
        const endpoints = [{ ...readEndpoint(port, PortRole.main), port: 6000 + at }];
        const { colorSpace = 0, colorDepth = 0 } = port.streamInfo ?? {};
        return saveStreamSettings(port, { endpoints, colorSpace, colorDepth }, port.presetThumbTiming);
      },
    ],
  ];

  test.each(WALL_COMMANDS)('however late its reports come, the page knows what the device has: %s', (...command) =>
    tryCommand(LED_WORKSHOP_SN, command),
  );

  test('no change that is sent again undoes a newer one: the correction of a wall', () =>
    tryRepetition(
      (at) => setCorrectionSwitch(at > 0, CorrectionCoefficientType.FullGrayCoefficient, `${LED_WORKSHOP_SN}-1`),
      () => structuredClone(page.device(LED_WORKSHOP_SN).correction),
    ));

  test.each(WALL_COMMANDS)('no change that is sent again undoes a newer one: %s', (_, key, make) =>
    tryRepetition(make, async () => (await runOut(loadWithoutStoring(LED_WORKSHOP_SN)))[key]),
  );

  test.each<[string, (device: DeviceState) => unknown, (change: Values) => Promise<unknown>, Values, Values]>([
    [
      'the table of a light sensor',
      ({ lightSensorList }) => lightSensorList[0]?.table,
      (change) => changeBrightnessTable([findSensor()], (old) => ({ ...old, ...change })),
      ...([{ rows: [{ lux: 50, brightness: 20 }] }, { adjustMode: PlanChartStyle.steps }] as const),
    ],
    [
      'the hold of a disturbed signal',
      ({ kept }) => kept.antiStatic,
      (change) => antiStaticSection.setting.set([findSettings()], (old) => ({ ...old, ...change }) as typeof old),
      ...([{ duration: 40 }, { enable: 1 }] as const),
    ],
    [
      'the place of a canvas',
      ({ canvasList }) => canvasList[0]?.canvasPosition,
      () => resizeCanvases('3840 × 2160'),
      ...([{ x: 640 }, {}] as const),
    ],
  ])('a change leaves what another console has set without a report: %s', async (_, pick, set, unseen, own) => {
    await runOut(loadNodeSettings(LED_WORKSHOP_SN));
    page.service.happen(({ getDevice }) => {
      const device = getDevice(LED_WORKSHOP_SN);
      device.kept.antiStatic ??= { enable: 0, duration: 3 };
      Object.assign(pick(device) as Values, unseen);
    });
    await runOut(set(own));
    expect(pick(page.device(LED_WORKSHOP_SN))).toMatchObject({ ...unseen, ...own });
    await pass(1000);
  });

  test.each([
    ['soon', 3500, [8]],
    ['long', 7000, [8, 0, 8]],
  ])(
    'cabinets that a slow service moves %s after its answer was given up do not jump in vain',
    async (_, delayMs, ways) => {
      setReports([]);
      const readX = () => findCabinets()[0]?.cabinetPosition?.x ?? expect.unreachable();
      const before = readX();
      const seen: number[] = [];
      const stop = useLedScreenStore.subscribe(() => {
        if (readX() - before !== (seen.at(-1) ?? 0)) seen.push(readX() - before);
      });
      page.service.faults.add({ kind: 'delay', endpoint: 'POST vexhub/screen/update-topology', delayMs, times: 1 });
      const isTold = await runOut(
        moveWallCabinets(`${LED_WORKSHOP_SN}-1`, idsOf(findCabinets().slice(0, 1)), { x: 8, y: 0 }),
      );
      await pass(8000);
      stop();
      expect([isTold, seen]).toEqual([ways.length === 1, ways]);
    },
  );

  test('however late its reports come, the page knows which ports stand by for others', () => {
    const list = (ports: readonly NetPortRecord[] = []) =>
      ports.map(({ netportID, backupState }) => [netportID, backupState]);
    return tryOrders(
      (at) => setPortBackup(LED_WORKSHOP_SN, { pairs: [{ masterNetportId: 1 + at, backupNetportId: 2 - at }] }),
      () => list(deviceManager.getDeviceStoreByKey(LED_WORKSHOP_SN, DeviceStoreKey.netPortList)),
      () => list(page.device(LED_WORKSHOP_SN).netPortList),
    );
  });

  test('however late its reports come, the page knows the effect of presets', async () => {
    const read = () => deviceManager.getDeviceStoreByKey(LED_WORKSHOP_SN, DeviceStoreKey.sceneEffectInfo);
    await runOut(rereadSection(LED_WORKSHOP_SN, DeviceStoreKey.sceneEffectInfo));
    for (const { name, first, second, isOfOther } of ORDERS) {
      setReports(first, isOfOther);
      await runOut(updateSwitchEffect([LED_WORKSHOP_SN], { time: 700 }));
      setReports(second);
      await runOut(updateSwitchEffect([LED_WORKSHOP_SN], { time: 1500 }));
      await pass(5000);
      const shown = read();
      await runOut(rereadSection(LED_WORKSHOP_SN, DeviceStoreKey.sceneEffectInfo));
      expect(shown, name).toEqual(read());
      expect(shown?.time, name).toBe(1500);
    }
  });

  test("another console's old effect of presets that shows for a moment is not written back with a new time", async () => {
    const read = () => deviceManager.getDeviceStoreByKey(LED_WORKSHOP_SN, DeviceStoreKey.sceneEffectInfo);
    await runOut(rereadSection(LED_WORKSHOP_SN, DeviceStoreKey.sceneEffectInfo));
    setReports([3000]);
    page.other('PUT system/ctrl/preset-switch-effect', { sn: LED_WORKSHOP_SN, body: { type: 1, time: 300 } });
    setReports([0]);
    await runOut(updateSwitchEffect([LED_WORKSHOP_SN], { type: 0, time: 700 }));
    await passUntil('the old report has come', () => read()?.type === 1);
    await runOut(updateSwitchEffect([LED_WORKSHOP_SN], { time: 900 }));
    expect(page.device(LED_WORKSHOP_SN).switchEffectInfo).toMatchObject({ type: 0, time: 900 });
  });
});

test('the first change after a lost connection leaves what another console has changed meanwhile', async () => {
  openProject('PRJ1');
  await passUntil('the layers are back', () => findLayer().length > 0, 60_000);
  await pass(3000);
  setReports([]);
  const [{ sn, layerId, border } = expect.unreachable()] = findLayer();
  page.disconnectAll();
  page.other('PUT layers/border', { sn, body: [{ layerId, border: { ...border, size: { hWidth: 33, vWidth: 33 } } }] });
  setReports([0]);
  await passUntil('the connection is back', () => serviceConnectionAtom.get().state === 'connected');
  expect(findLayer()[0]?.border).toEqual(border);
  const gesture = borderSection.setting.begin(findLayer());
  for (const R of [10, 20, 30, 40]) {
    gesture.move((old) => ({ ...old, color: { ...old.color, R } }));
    await pass(20);
  }
  expect(await runOut(gesture.end())).toBe(true);
  await pass(5000);
  const { layerList = [] } = await runOut(loadWithoutStoring(sn));
  const held = layerList.find((one) => one.layerId === layerId)?.border;
  expect(held).toMatchObject({ size: { hWidth: 33 }, color: { R: 40 } });
  expect(findLayer()[0]?.border).toEqual(held);
});

test('a slider brings nothing old back after a lost connection, though the service refuses its lists', async () => {
  page.service.faults.add({ kind: 'refusal', code: 77, endpoint: 'GET vexhub/project', times: 9 });
  page.disconnectAll();
  await pass(50);
  const [{ interfaceId, imageQuality } = expect.unreachable()] = findInput();
  const body = [{ interfaceId, imageQuality: { ...imageQuality, saturation: 11 } }];
  page.other('PUT interface/image-quality', { sn: A, body });
  await passUntil('the lists are refused', () => serviceConnectionAtom.get().state === 'refused');
  expect(await runOut(inputPictureSetting.set(findInput(), (old) => old && { ...old, hue: 33 }))).toBe(true);
  const held = page.device(A).interfaceList.find((one) => one.interfaceId === interfaceId)?.imageQuality;
  expect(held).toMatchObject({ saturation: 11, hue: 33 });
  expect(findInput()[0]?.imageQuality).toEqual(held);
});
