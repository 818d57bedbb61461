import type { ListedDevice } from '../../api/client/send';
import { type Failure, failedReply, isSuccess, type ServiceReply } from '../../api/client/serviceReply';
import { fetchAudioMatrixDetail } from '../../api/endpoints/audioMatrix';
import { fetchCabinetInfo } from '../../api/endpoints/cabinets';
import { getNodeListDetail } from '../../api/endpoints/deviceList';
import { getInterfaceListDetail } from '../../api/endpoints/interfaceFiles';
import {
  fetchInternalSourceInfo,
  getInterfaceGroup,
  getInterfaceLiveBkgListDetail,
} from '../../api/endpoints/interfaceSources';
import { getLayersListDetail } from '../../api/endpoints/layers';
import { getNodeDante, getNodeSubcardMode } from '../../api/endpoints/nodeCards';
import { getDeviceCentralCmd, getDeviceSerialCom } from '../../api/endpoints/nodeSerial';
import {
  fetchCustomJson,
  getNodeBackupScreen,
  getNodeClock,
  getNodeEchoStatus,
  getNodeGenlock,
  getNodeLinkStatus,
  getNodeLock,
  getNodeOneCtrlMultipleConfig,
  getNodeSelfcheck,
  getNodeUsb,
  getNodeVpuResource,
  getOsdFontList,
  getOsdTemplateList,
} from '../../api/endpoints/nodeSettings';
import { getPictureListDetail, getPicturePartsDetail } from '../../api/endpoints/pictures';
import { getPreset } from '../../api/endpoints/presets';
import { getLightSensorList, getMultiCardList, getPlanList, getRelayList } from '../../api/endpoints/schedule';
import { fetchGlobalSwitchEffect, putScreenResourceLayer } from '../../api/endpoints/screenCommands';
import { fetchScreenDetail } from '../../api/endpoints/screens';
import { getSystemCtrlPresetSwitchEffect, getSystemCtrlSourceBackup } from '../../api/endpoints/system';
import { getNodeStatus } from '../../api/endpoints/topology';
import { DeviceSeriesType, ModelId } from '../../foundation/enums/device';
import { LayerTypeBit } from '../../foundation/enums/deviceData';
import { InterfaceType } from '../../foundation/enums/interface';
import { ReplyCode } from '../../foundation/enums/replyCodes';
import { ScreenType } from '../../foundation/enums/screen';
import { logger } from '../../foundation/logging/logger';
import type { DeviceState } from '../../foundation/stores/deviceSections';
import { DeviceStoreKey as Key } from '../../foundation/stores/deviceStoreKey';
import {
  readDeviceBaseInfo,
  readDeviceDriverDetails,
  readDeviceInterfaceList,
  readDeviceScreenList,
  readDeviceXml,
} from '../../foundation/stores/readDeviceSections';
import type { DeviceRecord } from '../../foundation/types/device';
import type { NodeStatus } from '../../foundation/types/deviceMaintenance';
import type { NeutralEntry } from '../../foundation/types/deviceSettings';
import type { InterfaceDriverDetail } from '../../foundation/types/interface';
import type { PicturePartsDetail, PictureRecord } from '../../foundation/types/picture';
import { toWholeMatrix } from '../audio/crosspoints';
import { supportsPresetSwitchEffect } from '../capabilities/presetFeatures';
import { offersLiveBkgs } from '../capabilities/screenFeatures';
import { findDantePorts } from '../connectors/dantePorts';
import { isSerialPort } from '../connectors/isSerialPort';
import { readDriverDetail } from '../connectors/outputDriver';
import { withOwner } from '../connectors/withOwner';
import { loadDeviceDescription } from '../utils/xml/loadDescription';
import { toClockSections } from './clockSections';
import { toDeviceSections } from './deviceRecord';
import { findLinkStatus } from './linkRelations';

/** How long a device may need to list its presets. No preset of the project can be loaded until then. */
const PRESETS_LIMIT_MS = 30_000;

/** The last slot, above that of the main control card, which is 100. */
const LAST_SLOT = 255;

type Loaded = Promise<DeviceState | Failure>;

/** Options for the requests of a section that is read every few seconds. Routine requests are not logged. */
type Routine = { isRoutine: boolean; timeoutMs: number };

/** How one or several sections of a device are read from it. */
export interface SectionLoader {
  /**
   * The sections that one reading fills. The first one also stands for the whole loader, for example when it is marked
   * dirty.
   */
  sections: readonly [Key, ...Key[]];
  /** Whether the device cannot be operated without these sections. A refusal then fails the whole load. */
  isEssential?: true;
  /** Whether a show needs these sections although the device can be operated without them. */
  isForShow?: true;
  /** Whether only few views need these sections. They are read once such a view has asked for them. */
  isOnDemand?: true;
  /** Whether no report tells what others change here. It is then read before each change, which carries its neighbours. */
  isUnreported?: true;
  /** Whether the device offers this data. Otherwise it is not requested. */
  isOffered?(device: DeviceRecord): boolean;
  /** Requests the data. A reader sends one request at a time, because it has the use of one connection only. */
  read(device: DeviceRecord, routine?: Routine): Loaded;
}

/** Whether the device has inputs, screens and layers. The small device has none, because it is a control desk. */
const carriesVideo = ({ seriesType }: DeviceRecord) => seriesType !== DeviceSeriesType.OrlanMini;
const supports = (path: string) => (device: DeviceRecord) => readDeviceXml(device.sn)?.supports(path) ?? false;

const drivesWalls = ({ sn }: DeviceRecord) => Boolean(readDeviceXml(sn)?.screen(ScreenType.LED));

/** Whether the device can lay texts over its screens. A simple one lays only pictures there, or nothing. */
const offersOsdText = ({ sn }: DeviceRecord) =>
  readDeviceXml(sn)?.layer(LayerTypeBit.osd)?.supports('OSD.Text') ?? false;

async function take<Data>(request: Promise<ServiceReply<Data>>, pick: (data: Data) => DeviceState | Loaded): Loaded {
  const reply = await request;
  return isSuccess(reply) ? pick(reply.data) : reply;
}

/**
 * Everything that is loaded from a device, in steps. The loaders of one step may run side by side, and those of a later
 * step use what the earlier steps have stored.
 */
export const LOADING_STEPS: readonly (readonly SectionLoader[])[] = [
  // This request comes first because its time limit is short, so a silent device is recognised soon.
  [{ sections: [Key.baseInfo, Key.subcardList], isEssential: true, read: readBaseInfo }],
  [{ sections: [Key.xml], isEssential: true, read: readDescription }],
  [
    {
      sections: [Key.interfaceList],
      isEssential: true,
      isOffered: carriesVideo,
      read: ({ sn }, routine) =>
        take(getInterfaceListDetail({}, { sn, ...routine }), (list) => ({ interfaceList: withOwner(sn, list) })),
    },
    {
      sections: [Key.screenList],
      isEssential: true,
      isOffered: carriesVideo,
      read: ({ sn }, routine) => take(fetchScreenDetail({}, { sn, ...routine }), ({ list }) => ({ screenList: list })),
    },
    {
      sections: [Key.layerList],
      isEssential: true,
      isOffered: carriesVideo,
      async read({ sn }, routine) {
        const reply = await getLayersListDetail({}, { sn, ...routine });
        if (isSuccess(reply)) return { layerList: reply.data.list };
        if (!routine?.isRoutine) logger.error('请求list-detail结果错误', reply);
        return reply;
      },
    },
    {
      sections: [Key.presetList],
      isEssential: true,
      isOffered: carriesVideo,
      read: ({ sn }, routine) =>
        take(getPreset({}, { sn, timeoutMs: PRESETS_LIMIT_MS, ...routine }), ({ list }) => ({ presetList: list })),
    },
    {
      sections: [Key.blockStateInfo, Key.deviceMonitorInfo],
      read: (device) =>
        take(getNodeStatus({ nodeId: device.nodeId }, { sn: device.sn }), (status) => toStatusSections(device, status)),
    },
    {
      sections: [Key.deviceOccupyStatus],
      read: ({ sn }) => take(getNodeLock({ sn }), (deviceOccupyStatus) => ({ deviceOccupyStatus })),
    },
    {
      sections: [Key.selfCheckInfo],
      read: ({ sn, nodeId }) => take(getNodeSelfcheck({ nodeId }, { sn }), (selfCheckInfo) => ({ selfCheckInfo })),
    },
    {
      sections: [Key.clockInfo, Key.clockDiff],
      read: ({ sn, nodeId }) => take(getNodeClock({ nodeId }, { sn }), toClockSections),
    },
    {
      sections: [Key.switchEffectInfo],
      isOffered: carriesVideo,
      read: ({ sn }) => take(fetchGlobalSwitchEffect({ sn }), (effect) => ({ switchEffectInfo: effect })),
    },
    {
      sections: [Key.interfaceGroupList, Key.nomalInterfaceGroupList, Key.inputSourceGroupList],
      isOffered: carriesVideo,
      read: ({ sn }) =>
        take(getInterfaceGroup({}, { sn }), ({ list, sourceGroupList }) => ({
          interfaceGroupList: list,
          nomalInterfaceGroupList: list,
          inputSourceGroupList: sourceGroupList,
        })),
    },
    {
      sections: [Key.pictureList, Key.galleryState, Key.pictureCapacity, Key.osdPictureCapacity],
      isOffered: carriesVideo,
      read: readPictures,
    },
    {
      sections: [Key.liveBkgSourceList],
      isOffered: ({ sn }) => offersLiveBkgs(readDeviceXml(sn)),
      read: ({ sn }, routine) =>
        take(getInterfaceLiveBkgListDetail({ sn, ...routine }), ({ list }) => ({ liveBkgSourceList: list })),
    },
    {
      sections: [Key.osdTemplateList],
      isOffered: offersOsdText,
      read: ({ sn }) => take(getOsdTemplateList({ sn }), ({ presets }) => ({ osdTemplateList: presets })),
    },
    {
      sections: [Key.osdFontList],
      isOffered: offersOsdText,
      read: ({ sn }) => take(getOsdFontList({ sn }), ({ list }) => ({ osdFontList: list })),
    },
    {
      sections: [Key.sourceBackup],
      isOffered: supports('SourceBackup'),
      read: ({ sn }) => take(getSystemCtrlSourceBackup({ sn }), (sourceBackup) => ({ sourceBackup })),
    },
    {
      sections: [Key.oneCtrlMultiStatus],
      isOffered: supports('Features.Device.OneCtrlMulti'),
      read: ({ sn, nodeId }) =>
        take(getNodeOneCtrlMultipleConfig({ nodeId }, { sn }), (list) => ({ oneCtrlMultiStatus: list })),
    },
    {
      sections: [Key.linkStatus],
      isOffered: supports('Features.Device.OneCtrlMulti'),
      read: ({ sn, nodeId }) =>
        take(getNodeLinkStatus({ nodeId }, { sn }), (list) => ({ linkStatus: findLinkStatus(sn, list) })),
    },
    {
      sections: [Key.genlockInfo, Key.genlockStatusInfo],
      isOffered: supports('Features.Genlock'),
      read: ({ sn, nodeId }) =>
        take(getNodeGenlock({ nodeId }, { sn }), ({ genlockStatus, ...genlockInfo }) => ({
          genlockInfo,
          genlockStatusInfo: { genlockStatus },
        })),
    },
    {
      sections: [Key.backupDeviceScreen],
      isOffered: supports('Features.ScreenBrixs'),
      read: ({ sn, nodeId }) => take(getNodeBackupScreen({ nodeId }, { sn }), (list) => ({ backupDeviceScreen: list })),
    },
    {
      sections: [Key.echoStatusData],
      isOffered: ({ sn }) => readDeviceXml(sn)?.echovideo()?.supports() ?? false,
      read: ({ sn, nodeId }) => take(getNodeEchoStatus({ nodeId }, { sn }), (echoStatusData) => ({ echoStatusData })),
    },
    {
      sections: [Key.cabinetList],
      isOffered: drivesWalls,
      read: ({ sn }) => take(fetchCabinetInfo({ sn }), (list) => ({ cabinetList: list ?? [] })),
    },
    { sections: [Key.subCardStatusList], isOffered: carriesVideo, read: readCardStates },
    {
      sections: [Key.vpu],
      isOffered: supports('Features.Device.VPU'),
      read: ({ sn }) => take(getNodeVpuResource({ sn }), (vpu) => ({ vpu })),
    },
  ],
  [
    { sections: [Key.danteInfo], read: loadDanteInfo },
    {
      sections: [Key.audioMatrixData],
      isOnDemand: true,
      isOffered: supports('Audio'),
      read: ({ sn, nodeId }) =>
        take(fetchAudioMatrixDetail({ nodeId }, { sn }), (matrix) => ({ audioMatrixData: toWholeMatrix(matrix) })),
    },
    {
      sections: [Key.sceneEffectInfo],
      isOnDemand: true,
      isOffered: ({ sn }) => supportsPresetSwitchEffect(sn),
      read: ({ sn }) => take(getSystemCtrlPresetSwitchEffect({ sn }), (sceneEffectInfo) => ({ sceneEffectInfo })),
    },
    { sections: [Key.interfaceDriverDetails], isOnDemand: true, read: readDrivers },
    {
      sections: [Key.comInData],
      isOffered: ({ sn }) => readDeviceInterfaceList(sn).some(isSerialPort),
      read: ({ sn }) => take(getDeviceSerialCom({ sn }), (comInData) => ({ comInData })),
    },
    {
      sections: [Key.comCmdData],
      isOffered: (device) =>
        supports('Features.CentralManager')(device) || readDeviceInterfaceList(device.sn).some(isSerialPort),
      read: ({ sn }) => take(getDeviceCentralCmd({ sn }), (comCmdData) => ({ comCmdData })),
    },
    {
      sections: [Key.uDiskPlayerData],
      isOffered: ({ sn }) => readDeviceInterfaceList(sn).some(({ fileList }) => fileList),
      read: ({ sn }) => take(fetchInternalSourceInfo({ sn }), (uDiskPlayerData) => ({ uDiskPlayerData })),
    },
    {
      sections: [Key.commonPlanAttr],
      isOffered: drivesWalls,
      read: ({ sn }) =>
        take(getRelayList({ sn }, { sn }), ({ list }) => ({
          commonPlanAttr: Object.fromEntries(list.map(({ screenId, ...attributes }) => [screenId, attributes])),
        })),
    },
    {
      sections: [Key.multiCardList],
      isOffered: drivesWalls,
      read: ({ sn }) => take(getMultiCardList({ sn }, { sn }), ({ list }) => ({ multiCardList: list })),
    },
    {
      sections: [Key.planList],
      isOffered: drivesWalls,
      read: ({ sn }) => take(getPlanList({ sn }, { sn }), ({ list }) => ({ planList: list })),
    },
    {
      sections: [Key.lightSensorList],
      isUnreported: true,
      isOffered: drivesWalls,
      read: ({ sn }) => take(getLightSensorList({ sn }, { sn }), ({ list }) => ({ lightSensorList: list })),
    },
    { sections: [Key.screenResources], isForShow: true, isOffered: carriesVideo, read: readScreenResources },
  ],
];

/** Finds what reads a section. */
export const findLoader = (key: Key) => LOADING_STEPS.flat().find(({ sections }) => sections.includes(key));

const listSections = (isOnDemand: boolean) =>
  LOADING_STEPS.flat()
    .filter((loader) => Boolean(loader.isOnDemand) === isOnDemand)
    .map(({ sections: [key] }) => key);

export const LOADED_SECTIONS = listSections(false);
export const SECTIONS_ON_DEMAND = listSections(true);

/**
 * Reads the device's record, its USB links and, once, under whose name it is sold. The network links and the HDR
 * conversion need no request, because the record contains them.
 */
function readBaseInfo({ sn, nodeId }: DeviceRecord, routine?: Routine): Loaded {
  const device = { sn, ...routine };
  return take(getNodeListDetail({ nodeId }, device), async (record) => {
    if (!('sn' in record) || record.sn !== sn) return failedReply('another device has answered');
    const usb = await getNodeUsb({ nodeId }, device);
    const known = readDeviceBaseInfo(sn);
    return toDeviceSections({
      ...record,
      usb: isSuccess(usb) ? usb.data : known?.usb,
      neutral: known?.neutral ?? (await readNeutralEntry(device)),
    });
  });
}

/** Reads the name under which a device is sold. One that does not say has its maker's name. */
async function readNeutralEntry(device: ListedDevice): Promise<NeutralEntry | undefined> {
  const reply = await fetchCustomJson(device);
  return isSuccess(reply) ? reply.data : undefined;
}

/** Reads whether the cards are still taking on a setting. */
function readCardStates({ sn, nodeId }: DeviceRecord): Loaded {
  return take(getNodeSubcardMode({ nodeId, startSlotId: 0, endSlotId: LAST_SLOT }, { sn }), (cards) => ({
    subCardStatusList: cards.map(({ mode: _, ...state }) => state),
  }));
}

async function readDescription(device: DeviceRecord): Loaded {
  const xml = await loadDeviceDescription(device);
  return xml ? { xml } : failedReply('no feature description');
}

function toStatusSections({ modelId }: DeviceRecord, status: NodeStatus): DeviceState {
  const { devicestateInfo, monitorStatus } = status;
  // This model lists the power supplies of its cards among the states of their slots. They are shown together with the
  // device's own supplies.
  const ofSlots = (modelId === ModelId.Fyrn3 ? devicestateInfo : []).flatMap(({ slotId, status: entries }) =>
    entries
      .filter(({ type }) => type === InterfaceType.power)
      .map(({ index, value, state }) => ({
        customId: `fan-${slotId}-${index}-${InterfaceType.power}`,
        index,
        iSignal: value,
        voltage: state,
      })),
  );
  return {
    blockStateInfo: { deviceStatus: status.status, deviceSubStatus: status.subStatus },
    deviceMonitorInfo: { devicestateInfo, monitorStatus: { powers: [...monitorStatus.powers, ...ofSlots] } },
  };
}

function readPictures({ sn }: DeviceRecord): Loaded {
  return take(getPictureListDetail({ sn }), ({ list, pictureCapacity, osdPictureCapacity }) =>
    take(getPicturePartsDetail({ sn }), (parts) => ({
      pictureList: mergePictureProcess(list, parts),
      galleryState: parts.status,
      pictureCapacity,
      osdPictureCapacity,
    })),
  );
}

function mergePictureProcess(pictures: PictureRecord[], { partsDetail }: PicturePartsDetail): PictureRecord[] {
  const processes = new Map(partsDetail.map(({ pictureId, process }) => [pictureId, process]));
  return pictures.map((picture) => ({ ...picture, process: processes.get(picture.pictureId) ?? 'finish' }));
}

/**
 * Reads the drivers of the outputs that have been looked at. One of which the device refuses to tell, since its card
 * was pulled, stays as it was, and the others are read all the same.
 */
async function readDrivers({ sn }: DeviceRecord, routine?: Routine): Loaded {
  const interfaceDriverDetails: Record<number, InterfaceDriverDetail> = {};
  for (const [id, known] of Object.entries(readDeviceDriverDetails(sn))) {
    const told = await readDriverDetail(sn, Number(id), routine);
    if (!isSuccess(told) && (told.code === ReplyCode.failure || told.code === ReplyCode.busy)) return told;
    Object.assign(interfaceDriverDetails, isSuccess(told) ? told.data : { [id]: known });
  }
  return { interfaceDriverDetails };
}

async function readScreenResources({ sn }: DeviceRecord, routine?: Routine): Loaded {
  const body = readDeviceScreenList(sn).map(({ screenId }) => ({ screenId }));
  if (body.length === 0) return { screenResources: [] };
  return take(putScreenResourceLayer(body, { sn, ...routine }), (screenResources) => ({ screenResources }));
}

async function loadDanteInfo({ sn }: DeviceRecord): Loaded {
  const ports = findDantePorts(sn);
  return ports
    ? take(getNodeDante({ interfaceId: String(ports.main.interfaceId) }, { sn }), ([danteInfo]) => ({ danteInfo }))
    : {};
}
