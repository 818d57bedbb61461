import { expect } from 'vitest';
import { setInterfaceReverseControl } from '../../../web/veskos/device/connectors/reverseControl';
import { deviceManager } from '../../../web/veskos/device/core/DeviceManager';
import {
  handleDeleteLinkSource,
  handleEditConfirm,
  handleQuitLinkGroup,
  shareLinkSources,
} from '../../../web/veskos/device/link/linkGroupCommands';
import { NO_LINK_GROUP } from '../../../web/veskos/device/link/linkGroupStore';
import { renameDevice } from '../../../web/veskos/device/project/deviceActions';
import { createAccount, onLoginControlSwitch } from '../../../web/veskos/device/project/userAccounts';
import { changeSourceBackup } from '../../../web/veskos/device/settings/changeSourceBackup';
import { findDeviceSection } from '../../../web/veskos/device/settings/deviceSetting';
import { outputColourSections } from '../../../web/veskos/devices/outputs/outputColours';
import { outputTestPatternSection } from '../../../web/veskos/devices/outputs/outputTestPattern';
import {
  createUnsavedCommand,
  deleteCommands,
  saveCommand,
} from '../../../web/veskos/devices/serialPort/centralCommands';
import { applySerialPort } from '../../../web/veskos/devices/serialPort/SerialPortForm';
import { genlockOutSetting, genlockSetting } from '../../../web/veskos/devices/settings/genlockSetting';
import { changeLayerMode } from '../../../web/veskos/devices/settings/LayerModeRow';
import {
  fanSection,
  hdrSection,
  loadNodeSettings,
  preferenceSection,
} from '../../../web/veskos/devices/settings/nodeSettings';
import { changeLoans } from '../../../web/veskos/devices/vpu/vpuLoans';
import { LayerMode } from '../../../web/veskos/foundation/enums/device';
import { ConnectorCapacity } from '../../../web/veskos/foundation/enums/deviceData';
import { InterfaceCategory } from '../../../web/veskos/foundation/enums/interface';
import { OnOff } from '../../../web/veskos/foundation/enums/screen';
import { LayerSourceType } from '../../../web/veskos/foundation/enums/source';
import { DeviceStoreKey as Key } from '../../../web/veskos/foundation/stores/deviceStoreKey';
import { readDeviceBaseInfo, readDeviceInterfaceList } from '../../../web/veskos/foundation/stores/readDeviceSections';
import { changeCapacity } from '../../../web/veskos/inputs/attributes/CapacityField';
import { connectorHdrSection } from '../../../web/veskos/inputs/attributes/inputColour';
import { inputGainSection } from '../../../web/veskos/inputs/attributes/inputGain';
import { inputKeyingSection } from '../../../web/veskos/inputs/attributes/inputKeying';
import { inputColourSection } from '../../../web/veskos/inputs/attributes/inputPicture';
import { inputThreeDSection } from '../../../web/veskos/inputs/attributes/inputThreeD';
import { inputNameSetting } from '../../../web/veskos/inputs/attributes/renameInput';
import { saveMergedSource } from '../../../web/veskos/inputs/mergedSources/mergedSourceController';
import { deleteSourceGroup, saveSourceGroup } from '../../../web/veskos/inputs/sources/changeSourceGroups';
import { createCropSource, deleteCropSource, updateCropSource } from '../../../web/veskos/inputs/sources/cropSources';
import type { LibrarySource } from '../../../web/veskos/inputs/sources/librarySource';
import { A, B } from '../showBench';
import { type Acts, set } from './loseAnswers';

const findConnector = (id: number) => () =>
  readDeviceInterfaceList(A)
    .filter(({ interfaceId }) => interfaceId === id)
    .map((record) => ({ ...record, sn: A }));
const findInput = findConnector(1);
/** An output that belongs to no screen. */
const findFreeOutput = findConnector(105);
const [spaceSection, depthSection, rangeSection, gamutSection] = outputColourSections;

const source = (sourceId: number, sourceType = LayerSourceType.input) =>
  ({ sn: A, sourceId, sourceType }) as LibrarySource;
const SOURCE = { sourceId: 1, sourceType: LayerSourceType.input };
const CROP = { xRatio: 0, yRatio: 0, widthRatio: 500, heightRatio: 500 };
const MERGED = { mosaicId: 3, name: 'Wide' };
const halves = [1, 2].map((interfaceId, at) => ({
  interfaceId,
  position: { x: at * 1920, y: 0, width: 1920, height: 1080 },
}));
/** The groups of connectors, which no view reads of a merged source, are not reported. */
const saveMerged = (sources: typeof halves) =>
  saveMergedSource(A, { ...MERGED, sources }).finally(() => deviceManager.reloadSections(A, [Key.interfaceGroupList]));
const findGroup = (name: string) =>
  deviceManager.getDeviceStoreByKey(A, Key.inputSourceGroupList)?.find(({ groupName }) => groupName === name)
    ?.groupId ?? 0;

const COMMAND = { ...createUnsavedCommand(), name: 'Lamps', content: '4F 4E' };
const findCommand = (name: string) =>
  deviceManager.getDeviceStoreByKey(A, Key.comCmdData)?.find((command) => command.name === name);
const findGenlock = () => [findDeviceSection(A, Key.genlockInfo) ?? expect.unreachable()];
const findNode = () => [findDeviceSection(A, Key.baseInfo) ?? expect.unreachable()];
const findSettings = () => [findDeviceSection(A, Key.nodeSettings) ?? expect.unreachable()];

const dissolveGroup = () => handleQuitLinkGroup(readDeviceBaseInfo(A)?.linkInfo?.linkId ?? '', [A, B]);

/** What the operator changes on inputs, outputs and the device itself. */
export const INPUT_ACTS = {
  'PUT interface/general': () => inputNameSetting.set(findInput(), (now) => ({ ...now, name: `${now.name}+` })),
  'PUT interface/image-quality': set(inputColourSection, findInput),
  'PUT interface/cutout': set(inputKeyingSection, findInput),
  'PUT interface/three-d': set(inputThreeDSection, findInput),
  'PUT interface/hdr': set(connectorHdrSection, findInput),
  'PUT interface/input/driver': set(inputGainSection, findInput),
  'PUT interface/color-space': set(spaceSection ?? {}, findFreeOutput),
  'PUT interface/color-depth': set(depthSection ?? {}, findFreeOutput),
  'PUT interface/color-dynamic-range': set(rangeSection ?? {}, findFreeOutput),
  'PUT interface/color-gamut': set(gamutSection ?? {}, findFreeOutput),
  'PUT interface/test-pattern': set(outputTestPatternSection, findFreeOutput),
  'PUT interface/reverseControl': () => setInterfaceReverseControl(1, { ip: '10.0.0.7', port: 4000 }, { sn: A }),
  'POST interface/crop-source': () => createCropSource(source(2), 'Corner', CROP),
  'PUT interface/crop-source': () => updateCropSource(source(1003, LayerSourceType.crop), 'Rim'),
  'DELETE interface/crop-source': () => deleteCropSource(source(1003, LayerSourceType.crop)),
  'POST interface/group': () => saveSourceGroup(A, { groupName: 'Stage', sourceList: [SOURCE] }),
  'PUT interface/group': () =>
    saveSourceGroup(A, { groupId: findGroup('Stage'), groupName: 'Hall', sourceList: [SOURCE] }),
  'DELETE interface/group': () => deleteSourceGroup(A, findGroup('Hall')),
  'PUT interface/mosaic-source': () => saveMerged(halves),
  'PUT system/ctrl/source-backup': () =>
    changeSourceBackup(A, (old) => ({ ...old, enable: old.enable ? OnOff.off : OnOff.on })),
  'POST device/central-cmd': () => saveCommand(A, COMMAND),
  'PUT device/central-cmd': () => saveCommand(A, { ...COMMAND, name: 'Hall' }, findCommand('Lamps')),
  'DELETE device/central-cmd': () => deleteCommands(A, [findCommand('Hall')?.id ?? 0]),
  'PUT node/general': () => renameDevice(A, 'Stage far left'),
  'PUT node/genlock': () => genlockSetting.set(findGenlock(), (now) => ({ ...now, phase: Number(now.phase) + 1 })),
  'POST node/genlock/output': () => genlockOutSetting.set(findGenlock(), (now) => (now ? OnOff.off : OnOff.on)),
  'POST node/fan/mode': set(fanSection, findSettings),
  'POST node/preference': set(preferenceSection, findSettings),
  'PUT system/ctrl/dynamic-rang-conversion': set(hdrSection, findNode),
  'POST node/vpu/resource': () => changeLoans(A, () => [{ borrowInSlotId: 8, borrowOutSlotId: 9 }]),
  'POST node/account': () => createAccount(A, 'deputy', 'secret-1'),
  'PUT node/login-control': () => onLoginControlSwitch(A, true, expect.unreachable),
  'PUT node/link/group': async () => {
    // Only devices that are in no group can make one.
    if (readDeviceBaseInfo(A)?.linkInfo) await dissolveGroup();
    return handleEditConfirm({
      selectedDevices: [{ sn: A }, { sn: B }],
      linkName: 'Stage',
      isEdit: false,
      currentGroupName: '',
      selectedLinkInfo: NO_LINK_GROUP,
      onSuccess: () => undefined,
    });
  },
  'PUT device/serial-com': () => {
    const settings = deviceManager.getDeviceStoreByKey(A, Key.comInData) ?? expect.unreachable();
    return applySerialPort(A, { ...settings, waitTime: settings.waitTime + 10 });
  },
  'PUT node/layer-mode': () => {
    const { normal, fourMainAndFourPip } = LayerMode;
    return changeLayerMode(B, readDeviceBaseInfo(B)?.layerMode === normal ? fourMainAndFourPip : normal);
  },
  'PUT node/subcard/capacity': () => {
    const [output = expect.unreachable()] = findFreeOutput();
    const { SL, DL } = ConnectorCapacity;
    return changeCapacity(output, [output], output.auxiliaryInfo.connectorInfo.capacity === SL ? DL : SL);
  },
  'PUT interface/link-share': () => shareLinkSources([1], A),
  'DELETE interface/link-share': () => handleDeleteLinkSource([1], InterfaceCategory.Input, A),
  'DELETE node/link/group': dissolveGroup,
} satisfies Acts;

export const INPUT_VIEWS = [{ read: () => undefined, load: () => loadNodeSettings(A) }];
