import { readFileSync } from 'node:fs';
import { createRequire } from 'node:module';
import { expect } from 'vitest';
import { writeEdid } from '../../../simulator/model/interfaces/edid';
import { writeSdp } from '../../../simulator/model/interfaces/sdp';
import { toTiming } from '../../../simulator/model/interfaces/timings';
import { renameDanteChannel } from '../../../web/veskos/api/stores/danteChannelLabel';
import { useProjectDeviceStore } from '../../../web/veskos/api/stores/projectDevices';
import { syncTakeEffectTime } from '../../../web/veskos/desk/syncTakeEffectTime';
import { deviceManager } from '../../../web/veskos/device/core/DeviceManager';
import { changeUniformControl, useMultiDeviceSync } from '../../../web/veskos/device/core/uniformControl';
import { setOccupySnList } from '../../../web/veskos/device/project/occupation';
import { renameProject } from '../../../web/veskos/device/project/projectActions';
import { changeVirtualCards } from '../../../web/veskos/device/project/virtualModels';
import { findDeviceSection } from '../../../web/veskos/device/settings/deviceSetting';
import { applyTiming } from '../../../web/veskos/device/timing/ConnectorTimingForm';
import { switchChannels, toggleCrosspoint } from '../../../web/veskos/devices/audioMatrix/matrixCommands';
import { applyConnectorChoice, changePtp } from '../../../web/veskos/devices/connectorChoice/cardCommands';
import { writeDante } from '../../../web/veskos/devices/dante/danteNetwork';
import { fiberLoopSection, fiberModeSection } from '../../../web/veskos/devices/fibres/fiberSettings';
import { eotfSection } from '../../../web/veskos/devices/outputs/LedEotfSection';
import {
  dpDriverSection,
  hdmiDriverSection,
  hdmiModeSection,
  loadDriverDetail,
  withDriverDetail,
} from '../../../web/veskos/devices/outputs/outputDrivers';
import { changeBrightnessTable } from '../../../web/veskos/devices/schedule/settings/changeSettings';
import { antiStaticSection, loadNodeSettings } from '../../../web/veskos/devices/settings/nodeSettings';
import { DanteMode } from '../../../web/veskos/foundation/enums/audio';
import { BoardModelId } from '../../../web/veskos/foundation/enums/device';
import { ConnectorBackupRole } from '../../../web/veskos/foundation/enums/deviceData';
import { PortRole } from '../../../web/veskos/foundation/enums/ports';
import { TimingSelect } from '../../../web/veskos/foundation/enums/timing';
import { DeviceStoreKey as Key } from '../../../web/veskos/foundation/stores/deviceStoreKey';
import {
  readDeviceBaseInfo,
  readDeviceInterfaceList,
  readDeviceOsdFontList,
  readDeviceSubcardList,
} from '../../../web/veskos/foundation/stores/readDeviceSections';
import { importEdidFromFiles } from '../../../web/veskos/inputs/attributes/edidFiles';
import { inputColourSections } from '../../../web/veskos/inputs/attributes/inputColour';
import { applyMosaic, MacMosaicPosition, toMosaicChoice } from '../../../web/veskos/inputs/attributes/macMosaic';
import { applyOptPortNetwork } from '../../../web/veskos/inputs/streams/optPortNetwork';
import { saveStreamSettings } from '../../../web/veskos/inputs/streams/saveStreamSettings';
import { removeSdpFile, SdpUploadState, uploadSdpFile } from '../../../web/veskos/inputs/streams/sdpFiles';
import { readEndpoint } from '../../../web/veskos/inputs/streams/streamAddresses';
import { useEditorStore } from '../../../web/veskos/layers/layerEditorStore';
import { addFonts, removeFont } from '../../../web/veskos/layers/osd/osdFonts';
import { setPortBackup } from '../../../web/veskos/workspace/wall/ports/netportBackup';
import { A, B } from '../showBench';
import { type Acts, set } from './loseAnswers';
import { WALL_DEVICE } from './wallActs';

export const findConnector = (sn: string, id: number) => {
  const found = readDeviceInterfaceList(sn).find(({ interfaceId }) => interfaceId === id);
  return { ...(found ?? expect.unreachable()), sn };
};
const findStream = () => findConnector(WALL_DEVICE, 5);
const findFibre = () => {
  const [port] = readDeviceBaseInfo(WALL_DEVICE)?.fibers ?? [];
  const support = { supportLoop: true, supportWorkMode: true, workModes: [0, 1] };
  return port ? [{ ...port, ...support, sn: WALL_DEVICE }] : [];
};

const audio = () => deviceManager.getDeviceStoreByKey(A, Key.audioMatrixData) ?? expect.unreachable();
const sensorOf = (sn: string) =>
  deviceManager.getDeviceStoreByKey(sn, Key.lightSensorList)?.[0] ?? expect.unreachable();

const SERIF = createRequire(import.meta.url).resolve('dejavu-fonts-ttf/ttf/DejaVuSerif.ttf');

/** Makes a file that names the stream which the input has now. */
function describeStream(): File {
  const { streamInfo, presetThumbTiming } = findStream();
  return new File([writeSdp('Hall', streamInfo ?? expect.unreachable(), presetThumbTiming)], 'hall.sdp');
}

/** Makes a file that asks for the other one of two frame rates. */
function describeDisplay(): File {
  const { width, height, frame } = findConnector(A, 1).presetThumbTiming;
  return new File(
    [writeEdid(toTiming({ width, height, frame: frame === 50 ? 60 : 50 }), 'Hall') as BlobPart],
    'hall.bin',
  );
}

/** Names the timing that an input has by another way, as a standard one or a size of its own. */
function renameTiming() {
  const input = findConnector(A, 1);
  const { presetTiming: timing, presetThumbTiming: thumbTiming, timingSelect } = input;
  const { custom, presetThumbTiming } = TimingSelect;
  const select = timingSelect.select === custom ? presetThumbTiming : custom;
  return applyTiming(input, { select, resolution: '', timing, thumbTiming });
}

/** Leaves the connectors of an input card as they are, but switches what is done about their interlacing. */
function chooseConnectors() {
  const { slotId } = findConnector(A, 1);
  const card = readDeviceSubcardList(A).find((one) => one.slotId === slotId) ?? expect.unreachable();
  const items = readDeviceInterfaceList(A)
    .filter((record) => record.slotId === slotId)
    .map(({ interfaceId, auxiliaryInfo, removeInterlace }) => {
      const { workMode } = auxiliaryInfo.connectorInfo;
      const isChecked = workMode === ConnectorBackupRole.main;
      return { interfaceId, workMode, isChecked, isInterlace: !removeInterlace?.enable };
    });
  return applyConnectorChoice(A, card, [{ selectNum: 0, selectorList: items as never }]);
}

const DANTE = 301;
const listChannels = () => findConnector(A, DANTE).audio?.channelInfo ?? [];
const findDanteMode = () => deviceManager.getDeviceStoreByKey(A, Key.danteInfo)?.danteMode;

/** Changes how an output drives its cable. No device reports that, and the page reads it whenever it shows it. */
const setDriver = (section: object, id: number) => async () => {
  const output = findConnector(A, id);
  await loadDriverDetail(output);
  await set(section, () => [withDriverDetail(output, deviceManager.getCachedInterfaceDriverDetail(A, id))])();
  await deviceManager.reloadSections(A, [Key.interfaceList]);
};

/** What the operator changes on the pages of the devices. */
export const DEVICE_ACTS = {
  'POST node/lock': () => setOccupySnList([A], true),
  'PUT vexhub/project': () =>
    renameProject(useProjectDeviceStore.getState().project?.name === 'Tour' ? 'Main stage' : 'Tour'),
  'POST node/anti-static': set(antiStaticSection, () => [
    findDeviceSection(WALL_DEVICE, Key.nodeSettings) ?? expect.unreachable(),
  ]),
  'PUT node/sender-fiber/loop-switch': set(fiberLoopSection, findFibre),
  'PUT node/sender-fiber/mode': set(fiberModeSection, findFibre),
  'POST audio/matrix-mapping': async () => {
    const { rowHeader, columnHeader } = audio();
    await toggleCrosspoint(A, rowHeader[0] ?? '', columnHeader[0] ?? '');
  },
  'PUT interface/ip': () =>
    applyOptPortNetwork(
      { port: findStream(), other: undefined },
      { dhcp: 0, ip: '192.168.50.77', netmask: '255.255.255.0', gateway: '192.168.50.1' },
      () => undefined,
    ),
  'PUT vexhub/light-sensor': async () => {
    const { id, table } = sensorOf(WALL_DEVICE);
    await changeBrightnessTable([{ sn: WALL_DEVICE, id }], () => ({ ...table }));
  },
  'POST audio/matrix-base': async () => {
    const [channel = expect.unreachable()] = listChannels();
    const change = { isMute: channel.isMute ? 0 : 1 };
    return switchChannels(A, [{ ...channel, interfaceId: DANTE } as never], change);
  },
  'POST node/dante_channel': () => {
    const list = { get: listChannels, set: () => undefined };
    const [{ channelId, channelLabel } = expect.unreachable()] = listChannels();
    return renameDanteChannel({ sn: A, interfaceId: DANTE }, list, channelId, `${channelLabel}+`);
  },
  'POST node/dante-mode': () => {
    const mode = findDanteMode() === DanteMode.switch ? DanteMode.redundancy : DanteMode.switch;
    const ports = [{ role: PortRole.main, interfaceId: DANTE }];
    const stored = { mode: findDanteMode() ?? DanteMode.switch, ports: {} };
    return writeDante(A, ports, { stored, wanted: { mode, ports: {} }, roles: [] }, () => undefined);
  },
  'PUT node/ptp': async () => {
    const card = readDeviceSubcardList(WALL_DEVICE).find(({ ptpInfo }) => ptpInfo);
    const [clock = expect.unreachable()] = card?.ptpInfo ?? [];
    return changePtp(WALL_DEVICE, card?.slotId ?? 0, { region: clock.region === 5 ? 6 : 5 });
  },
  'PUT interface/hdmi/output/driver': setDriver(hdmiDriverSection, 103),
  'PUT interface/hdmi/output/mode': setDriver(hdmiModeSection, 103),
  'PUT interface/dp/output/driver': setDriver(dpDriverSection, 213),
  'PUT interface/color-range': set(inputColourSections[2] ?? {}, () => [findConnector(A, 1)]),
  'POST interface/mosaic': () => {
    const input = findConnector(A, 1);
    const isJoined = toMosaicChoice(input.interfaceMacMosaic).mosaicGroup > 0;
    const { none, left } = MacMosaicPosition;
    return applyMosaic(input, isJoined ? { position: none, mosaicGroup: 0 } : { position: left, mosaicGroup: 3 });
  },
  'PUT interface/stream': () => {
    const port = findStream();
    const endpoint = readEndpoint(port, PortRole.main);
    const endpoints = [{ ...endpoint, port: Number(endpoint.port) + 2 }];
    const { colorSpace = 0, colorDepth = 0 } = port.streamInfo ?? {};
    return saveStreamSettings(port, { endpoints, colorSpace, colorDepth }, port.presetThumbTiming);
  },
  'PUT screen/global/switch-effect': () => {
    const { switchEffect } = useEditorStore.getState();
    useEditorStore.setState({ switchEffect: { ...switchEffect, time: switchEffect.time + 100 } });
    return syncTakeEffectTime();
  },
  'PUT interface/edid-file': () => importEdidFromFiles(findConnector(A, 1), [describeDisplay()]),
  'PUT interface/preset-thumb-timing': renameTiming,
  'PUT interface/sdp-file': () =>
    uploadSdpFile(findStream(), describeStream()).then((state) => state === SdpUploadState.success),
  'DELETE interface/sdp-file': () => removeSdpFile(findStream()),
  'POST font/upload': () => addFonts(A, [new File([readFileSync(SERIF)], 'Poster.ttf')]),
  'POST font/delete': () => removeFont(A, readDeviceOsdFontList(A).at(-1)?.id ?? 0),
  'PUT vexhub/project/union-switch': () => {
    const { modelId } = readDeviceBaseInfo(A) ?? expect.unreachable();
    const { advanceCtrl } = useMultiDeviceSync.getState().curWorkInfo;
    const isOn = advanceCtrl.some((one) => one.modelId === modelId && one.enable);
    return changeUniformControl([modelId], { enable: isOn ? 0 : 1, masterDevice: A });
  },
  'PUT interface/ledhdr': set(eotfSection, () => [findConnector(WALL_DEVICE, 101)]),
  'PUT node/subcard/mode': chooseConnectors,
  'PUT interface/remove-interlace': chooseConnectors,
  'PUT vexhub/screen/netport-backup': () =>
    setPortBackup(WALL_DEVICE, { pairs: [{ masterNetportId: 1, backupNetportId: 4 }] }),
  // The outputs of another card are new, so this comes last.
  'PUT virtual/subcards': () => {
    const { slotId, cardType, modelId } = readDeviceSubcardList(B).at(-1) ?? expect.unreachable();
    const { _30985, _30984 } = BoardModelId;
    return changeVirtualCards(B, [{ slotId, cardType, modelId: modelId === _30985 ? _30984 : _30985, options: [] }]);
  },
} satisfies Acts;

export const DEVICE_VIEWS = [
  {
    read: () => findDeviceSection(WALL_DEVICE, Key.nodeSettings)?.antiStatic?.enable,
    load: () => loadNodeSettings(WALL_DEVICE),
  },
  { read: () => undefined, load: () => deviceManager.reloadSections(A, [Key.audioMatrixData]) },
];
