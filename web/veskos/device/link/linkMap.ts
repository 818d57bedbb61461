// The diagram of a Link group: its devices, their LINK ports, and the cables that should lie between them.
import { SfpModuleKind } from '../../foundation/enums/cards';
import { type DeviceOnlineState, ModelId } from '../../foundation/enums/device';
import { SignalState } from '../../foundation/enums/interface';
import { PtpStatus } from '../../foundation/enums/synchronisation';
import { logger } from '../../foundation/logging/logger';
import { LINK_QSFP_MODELS } from '../../foundation/tables/modelLists';
import type { DeviceRecord } from '../../foundation/types/device';
import type { DeviceUniformStatus } from '../core/linkRelations';
import { isVirtualDevice } from '../project/projectMembers';
import { boardIdToLinkCardType } from './linkChecks';
import { formatDeviceVersion } from './linkGroups';

export enum LinkPortStatus {
  CONNECTED = 'CONNECTED',
  DISCONNECTED = 'DISCONNECTED',
  ERROR = 'ERROR',
}

export enum LinkPortType {
  INPUT = 'INPUT',
  OUTPUT = 'OUTPUT',
  BIDIRECTIONAL = 'BIDIRECTIONAL',
}

export interface LinkMapPort {
  id: string;
  name: string;
  type: LinkPortType;
  status: LinkPortStatus;
  /** The place of the port among those of the device. */
  index: number;
  cardId: string;
}

export interface LinkMapDevice {
  id: string;
  name: string;
  ip: string;
  version: string;
  interfaces: LinkMapPort[];
  online: boolean;
}

/**
 * Source and target give the direction of the signal only for a cable from OUT to IN. Between
 * bidirectional ports the source is simply the device that was passed first.
 */
export interface LinkMapConnection {
  id: string;
  sourceDeviceId: string;
  sourceInterfaceId: string;
  targetDeviceId: string;
  targetInterfaceId: string;
}

/**
 * Every field may be absent, and buildLinkDeviceNode fills the gaps. Only the truth value of the
 * online field counts there, so a state code and a boolean both work.
 */
type Device = Partial<
  Pick<DeviceRecord, 'sn' | 'deviceName' | 'ip' | 'version' | 'modelId' | 'linkInfo' | 'linkIOStatus'>
> & {
  online?: DeviceOnlineState | boolean;
};
type Statuses = readonly Pick<DeviceUniformStatus, 'sn' | 'ptpStatus' | 'linkOutStatus'>[];

const { CONNECTED, DISCONNECTED, ERROR } = LinkPortStatus;

/**
 * Any code besides 0 and 1 is an error, so 7 gives ERROR.
 */
export const linkIoStatusToPortStatus = (status: number): LinkPortStatus =>
  status === 1 ? CONNECTED : status === 0 ? DISCONNECTED : ERROR;

/** Finds the state of a device's cables. Those of a virtual device count as sound, since nothing is plugged in. */
export function getDeviceLinkSignalStatus({ sn }: Pick<Device, 'sn'>, statuses: Statuses) {
  if (isVirtualDevice(sn)) return { linkOutStatus: SignalState.haveSignal, linkInStatus: PtpStatus.locked };
  // A device without an entry gets undefined for both states, which buildLinkDeviceNode draws as
  // disconnected. The state of the input is taken from the PTP status.
  const status = statuses.find((entry) => entry.sn === sn);
  return { linkOutStatus: status?.linkOutStatus, linkInStatus: status?.ptpStatus };
}

const PORT_COUNTS: Readonly<Partial<Record<number, number>>> = {
  [SfpModuleKind.pluggableCXP]: 3,
  [SfpModuleKind.solderedCXP]: 3,
  [SfpModuleKind.pluggableQSFP]: 6,
  [SfpModuleKind.fallback]: 2,
};

/**
 * The model matters only for a pluggableQSFP card: a model in LINK_QSFP_MODELS has 2 ports,
 * another one 6. A kind that the table lacks counts as 3.
 */
export const getLinkPortCount = ({ modelId }: Pick<Device, 'modelId'>, kind: SfpModuleKind): number =>
  kind === SfpModuleKind.pluggableQSFP && modelId !== undefined && LINK_QSFP_MODELS.includes(modelId)
    ? 2
    : (PORT_COUNTS[kind] ?? 3);

/**
 * Turns a device into a node with its ports. The index is the device's place in the list and
 * serves only to make up an id or a name that is missing. An offline device keeps its ports, but
 * all of them show as disconnected.
 */
export function buildLinkDeviceNode(device: Device, index: number, statuses: Statuses): LinkMapDevice {
  const { sn = '', deviceName, ip = '', version, modelId, linkInfo, linkIOStatus = [] } = device;
  const online = Boolean(device.online);
  const isFyrn3 = modelId === ModelId.Fyrn3;
  const cardId = `card_${sn}`;
  // The first port is named 1 on either kind of model, but its index is 5 on a Fyrn3 and 1
  // elsewhere.
  const offset = isFyrn3 ? 5 : 1;
  const toPort = (id: string, at: number, status: LinkPortStatus) => ({
    id,
    cardId,
    status,
    name: String(at + 1),
    index: at + offset,
    type: LinkPortType.BIDIRECTIONAL,
  });
  const kind = boardIdToLinkCardType(linkInfo?.groupInfo.linkCardBoardId ?? SfpModuleKind.fallback);
  // States that the device reports decide how many ports there are, whatever the card says.
  // Without them the card gives the number and the ports stay disconnected, even online. The ids
  // differ too: the first port of A is A_0 when reported and A_bi_1 otherwise.
  const both =
    linkIOStatus.length > 0
      ? linkIOStatus.map((status, at) =>
          toPort(`${sn}_${at}`, at, online ? linkIoStatusToPortStatus(status) : DISCONNECTED),
        )
      : Array.from({ length: getLinkPortCount({ modelId }, kind) }, (_, at) =>
          toPort(`${sn}_bi_${at + 1}`, at, DISCONNECTED),
        );
  const { linkInStatus, linkOutStatus } = getDeviceLinkSignalStatus({ sn }, statuses);
  const toState = (isSound: boolean) => (online && isSound ? CONNECTED : DISCONNECTED);
  const { INPUT, OUTPUT } = LinkPortType;
  // IN needs a locked PTP status and OUT a signal, each on a device that is online. A Fyrn3 has
  // neither port, so its node leaves this pair out.
  const single = [
    {
      id: `${sn}_input`,
      name: 'IN',
      type: INPUT,
      status: toState(linkInStatus === PtpStatus.locked),
      index: 0,
      cardId,
    },
    {
      id: `${sn}_output`,
      name: 'OUT',
      type: OUTPUT,
      index: 1,
      cardId,
      status: toState(linkOutStatus === SignalState.haveSignal),
    },
  ];
  // An empty text falls back just as a missing one does, so a nameless device at index 0 is called
  // Device-1.
  return {
    id: sn || `device_${index}`,
    name: deviceName || `Device-${index + 1}`,
    ip,
    version: formatDeviceVersion(version) || '--',
    interfaces: isFyrn3 ? both : [...single, ...both],
    online,
  };
}

/**
 * Pairs the ports of two devices by their type and order alone. The status of a port is not looked
 * at, so a cable that is unplugged is still drawn.
 */
export function buildLinkConnections(a: LinkMapDevice, b: LinkMapDevice): LinkMapConnection[] {
  const find = ({ interfaces }: LinkMapDevice, type: LinkPortType) => interfaces.find((port) => port.type === type);
  const connect = (id: string, from: LinkMapDevice, source: LinkMapPort, to: LinkMapDevice, target: LinkMapPort) => ({
    id,
    sourceDeviceId: from.id,
    sourceInterfaceId: source.id,
    targetDeviceId: to.id,
    targetInterfaceId: target.id,
  });
  // Tries both directions, A to B and then B to A. A direction where either port is missing yields
  // an empty list, which flatMap drops, so a Fyrn3 gets no such cables.
  const single = [
    [a, b],
    [b, a],
  ].flatMap(([from, to]) => {
    const output = from && find(from, LinkPortType.OUTPUT);
    const input = to && find(to, LinkPortType.INPUT);
    return output && input ? connect(`conn_${from.id}_out_to_${to.id}_in`, from, output, to, input) : [];
  });
  // The filter makes a new array, so sorting it leaves the order of the node's own ports alone.
  const listBoth = ({ interfaces }: LinkMapDevice) =>
    interfaces.filter(({ type }) => type === LinkPortType.BIDIRECTIONAL).sort((one, other) => one.index - other.index);
  const others = listBoth(b);
  // Ports are matched by their place in the sorted lists and not by equal index, so lists that
  // start at 5 and at 1 still pair first with first. With five ports against three, the last two
  // get no cable.
  const both = listBoth(a).flatMap((port, at) => {
    const other = others[at];
    return other ? connect(`conn_${a.id}_${port.id}_to_${b.id}_${other.id}`, a, port, b, other) : [];
  });
  return [...single, ...both];
}

/** Lists the cables between the first two devices. There are none unless all devices can be reached. */
export function buildLinkMapConnections(devices: readonly LinkMapDevice[]): LinkMapConnection[] {
  // Devices after the second get no cables, but one of them being offline still suppresses all the
  // others.
  const [a, b] = devices;
  const allOnline = devices.every(({ online }) => online);
  if (a && b && allOnline) {
    const connections = buildLinkConnections(a, b);
    logger.info('Link生成的连线配置:', connections);
    return connections;
  }
  // An offline device is named as the reason first, even when there are also too few devices. An
  // empty list counts as all online, so there the number is the reason.
  const reason = allOnline ? '设备数量不足' : '存在离线设备';
  logger.info('Link连线条件不满足，不生成连线:', { reason, deviceCount: devices.length, allOnline });
  return [];
}
