import { DEVICE_PORT } from '../../../web/veskos/api/contract/endpoint';
import { DanteMode, DanteNetCapability, DanteStatus } from '../../../web/veskos/foundation/enums/audio';
import {
  AccountAccess,
  DeviceBusinessState,
  DeviceOnlineState,
  DeviceSort,
  LayerMode,
  ModelId,
  NeutralConfigMode,
} from '../../../web/veskos/foundation/enums/device';
import { SelfTestState } from '../../../web/veskos/foundation/enums/diagnostics';
import { InterfaceType, LinkState } from '../../../web/veskos/foundation/enums/interface';
import { PluginState } from '../../../web/veskos/foundation/enums/plugins';
import { CommandContentType } from '../../../web/veskos/foundation/enums/ports';
import { OnOff } from '../../../web/veskos/foundation/enums/screen';
import { GenlockSourceKind } from '../../../web/veskos/foundation/enums/synchronisation';
import {
  ALL_IN_ONE_BOX,
  type DeviceModel,
  FRAME_PROCESSOR,
  FRAME_PROCESSOR_DS,
  FRAME_SWITCHER,
  LARGE_PROCESSOR,
  LED_SENDER,
  MACHINE_ROOM,
  MAIN_SLOT,
  MATRIX_SWITCHER,
  MIXED_CARD_BOX,
  NEUTRAL_BOX,
  SIMPLE_SWITCHER,
  SMALL_DEVICE,
  SMALL_FADER_DEVICE,
} from './deviceModels';
import { seedPort } from './devicePort';
import type { NodeSections, NodeServiceSections } from './sections';

const FIRST_HOST = 11;
const FIRST_MAC_BYTE = 0x11;
const MOST_DEVICES = 0x100 - FIRST_MAC_BYTE;
const HOUSE_RATE_HUNDREDTHS = 6000;

/** The name that some models have for their own beat. All others call it free-running. */
const OWN_BEATS: Partial<Record<ModelId, GenlockSourceKind>> = {
  [ModelId.Fyrn3]: GenlockSourceKind.internalSync,
  [ModelId.Yorv1]: GenlockSourceKind.internalFrame,
  [ModelId.Yorv2]: GenlockSourceKind.internalFrame,
};

type SeededDevice = [model: DeviceModel, suffix: string, name: string, project: string];

const DEVICES: SeededDevice[] = [
  [LARGE_PROCESSOR, 'A', 'Stage left', 'PRJ1'],
  [LARGE_PROCESSOR, 'B', 'Stage right', 'PRJ1'],
  [ALL_IN_ONE_BOX, 'A', 'Side wall', 'PRJ1'],
  [SMALL_DEVICE, 'A', 'Front of house', 'PRJ1'],
  [ALL_IN_ONE_BOX, 'B', 'Foyer wall', 'PRJ2'],
  [MACHINE_ROOM, 'M', 'Machine room', 'PRJ3'],
  [MACHINE_ROOM, 'N', 'Projection room', 'PRJ3'],
  [SIMPLE_SWITCHER, 'M', 'Rehearsal room', 'PRJ3'],
  [LED_SENDER, 'L', 'LED workshop', 'PRJ4'],
  [LED_SENDER, 'K', 'LED partner', 'PRJ4'],
  [MATRIX_SWITCHER, 'M', 'Control room', 'PRJ3'],
  [FRAME_SWITCHER, 'P', 'Hired frame 1', 'PRJ5'],
  [FRAME_SWITCHER, 'Q', 'Hired frame 2', 'PRJ5'],
  [FRAME_PROCESSOR, 'P', 'Hired processor', 'PRJ5'],
  [FRAME_PROCESSOR_DS, 'Q', 'Hired DS processor', 'PRJ5'],
  [MIXED_CARD_BOX, 'P', 'Hired card box', 'PRJ5'],
  [NEUTRAL_BOX, 'P', 'Hired box', 'PRJ5'],
  [SMALL_FADER_DEVICE, 'B', 'Foyer desk', 'PRJ2'],
];

export const SEEDED_DEVICE_COUNT = DEVICES.length;

/** The large processor beside the show, which has what the show's devices lack. */
export const MACHINE_ROOM_SN = 'SIM30006M';

/** The twin of the machine room. The two share a screen of projectors. */
export const PROJECTION_ROOM_SN = 'SIM30006N';

export const isBesideShow = (sn: string) => sn === MACHINE_ROOM_SN || sn === PROJECTION_ROOM_SN;

/** A sender whose wall still has to be built, and another one that can take over its cabinets. */
export const LED_WORKSHOP_SN = 'SIM25116L';
export const LED_PARTNER_SN = 'SIM25116K';

/** Two frames of one model whose cards differ. */
export const FRAME_PROCESSOR_SN = 'SIM28944P';
export const FRAME_PROCESSOR_DS_SN = 'SIM28944Q';

export const isLedWorkshop = (sn: string) => sn === LED_WORKSHOP_SN || sn === LED_PARTNER_SN;

const EXTRA_SUFFIX = /X\d+$/;

/** One of the large processors that fill the first project on demand. */
export const isExtraDevice = (sn: string) => EXTRA_SUFFIX.test(sn);

function listExtraDevices(count: number): SeededDevice[] {
  if (!Number.isInteger(count) || count < 0 || SEEDED_DEVICE_COUNT + count > MOST_DEVICES) {
    throw new Error(`there can be ${SEEDED_DEVICE_COUNT} to ${MOST_DEVICES} devices`);
  }
  return Array.from({ length: count }, (_, index) => {
    const number = String(index + 1).padStart(3, '0');
    return [LARGE_PROCESSOR, `X${number}`, `Hall ${number}`, 'PRJ1'];
  });
}

/** Two hired frames. The second takes over when the first fails. */
const BACKUP_PAIR = ['SIM28943P', 'SIM28943Q'] as const;

/** A small desk that works for another computer. */
export const FOREIGN_DESK_SN = 'SIM29711B';

/** A switcher that could run the companion plug-in, and has none. */
const WITHOUT_COMPANION_SN = 'SIM30006B';

/** Makes all devices, each with an address of its own in the network. */
export function seedNodes(deviceNetwork: string, extraDevices: number): NodeSections[] {
  return [...DEVICES, ...listExtraDevices(extraDevices)].map(([model, suffix, deviceName, identify], index) => {
    const sn = `SIM${model.baseInfo.modelId}${suffix}`;
    const node = seedNode(model, {
      sn,
      ip: `${deviceNetwork}.${FIRST_HOST + index}`,
      port: DEVICE_PORT,
      deviceName,
      projectInfo: { identify },
      mac: `02:00:00:00:00:${(FIRST_MAC_BYTE + index).toString(16)}`,
      ...(BACKUP_PAIR.some((member) => member === sn) && {
        deviceBackup: { master: { sn: BACKUP_PAIR[0] }, slave: [{ sn: BACKUP_PAIR[1] }] },
      }),
    });
    return sn === WITHOUT_COMPANION_SN ? { ...node, plugin: { status: PluginState.noPlugin } } : node;
  });
}

type Identity = Pick<
  NodeSections['baseInfo'],
  'sn' | 'ip' | 'port' | 'deviceName' | 'projectInfo' | 'mac' | 'deviceBackup'
>;

/** A device of a model as it leaves the factory. */
export const seedNode = (model: DeviceModel, identity: Identity): NodeSections => ({
  baseInfo: {
    ...structuredClone(model.baseInfo),
    ...identity,
    protocol: 'http',
    nodeId: 1,
    layerMode: LayerMode.normal,
    versionMatching: { serverVersion: '99.0', minMatchingVersion: '0.1' },
    status: DeviceBusinessState.businessFree,
    subStatus: [],
    online: DeviceOnlineState.online,
    network: [{ networkportIdObj: { slotId: MAIN_SLOT, connectorId: 0 }, linkState: LinkState.normalLink }],
    location: OnOff.off,
    deviceBeacon: OnOff.off,
  },
  subcardList: structuredClone(model.subcardList),
  networkPort: seedPort(identity.ip),
  ...(model.descriptionChanges && { descriptionChanges: model.descriptionChanges }),
  ...seedSettings(model),
});

export const seedNodeService = (): NodeServiceSections => ({
  projects: [
    { identify: 'PRJ1', name: 'Main stage' },
    { identify: 'PRJ2', name: 'Foyer' },
    { identify: 'PRJ3', name: 'Technical centre' },
    { identify: 'PRJ4', name: 'LED workshop' },
    { identify: 'PRJ5', name: 'Hire stock' },
  ],
});

function seedSettings({
  baseInfo,
  powerSupplyCount,
  neutral,
}: DeviceModel): Omit<NodeSections, 'baseInfo' | 'subcardList' | 'networkPort'> {
  const isSwitcher = baseInfo.sort === DeviceSort.videoSwitch;
  return {
    occupant: 'nobody',
    neutral: neutral ?? { mode: NeutralConfigMode.factory, modelName: '' },
    clockInfo: { offsetMs: 0, zone: 'UTC' },
    genlockInfo: {
      genlock: { type: OWN_BEATS[baseInfo.modelId] ?? GenlockSourceKind.off, frame: HOUSE_RATE_HUNDREDTHS, phase: 0 },
      extGenlock: { frame: isSwitcher ? HOUSE_RATE_HUNDREDTHS : 0 },
      genlockOut: OnOff.off,
    },
    vpu: { relations: [] },
    backupDeviceScreen: [],
    danteInfo: {
      danteStatus: DanteStatus.normal,
      danteId: 'Audio module 64',
      danteVersion: '1.4.2',
      softwareVersion: '1.1.0',
      bootVersion: '1.0.3',
      danteMode: DanteMode.switch,
      netCapability: DanteNetCapability.support,
    },
    powers: Array.from({ length: powerSupplyCount }, (_, index) => ({
      customId: `${MAIN_SLOT}-${index}-${InterfaceType.power}`,
      index,
      iSignal: 1,
      voltage: SelfTestState.normal,
    })),
    serialPort: { baudRate: 9600, dataBits: 8, parity: 0, stopBits: 1, waitTime: 200 },
    centralCommands: isSwitcher
      ? [
          { id: 1, name: 'Projector on', type: CommandContentType.text, cmd: 'POWER ON' },
          { id: 2, name: 'Close curtain', type: CommandContentType.hex, cmd: 'A5 01 02 5A' },
        ]
      : [],
    sentCommands: [],
    upgradeProgress: [],
    accounts:
      baseInfo.modelId === ModelId.Fyrn3
        ? [{ username: 'admin', password: '', access: AccountAccess.administrator }]
        : [],
    loginControl: OnOff.off,
    plugin: { status: choosePluginState(baseInfo.modelId, isSwitcher) },
  };
}

/** The state of the companion plug-in. On a small desk it comes with the device, and runs. */
function choosePluginState(modelId: ModelId, isSwitcher: boolean): PluginState {
  if (modelId === ModelId.OrlanMini) return PluginState.start;
  return isSwitcher ? PluginState.exit : PluginState.unSupport;
}
