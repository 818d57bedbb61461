/*
 * Answers the requests about the cards in a device's slots and the ports on them: modes,
 * multiviewer and camera settings, network clock, stream options, Dante audio and fibre ports. A
 * handler first looks up the card or port, which refuses the request if it is absent or of the
 * wrong kind, then writes to the record in place. Most changes are then reported from the same
 * state, so the reports have to come after the writes. Settings that no record of the device holds
 * are kept under a key made from the slot.
 */
import type { CARD_ENDPOINTS } from '../../../web/veskos/api/contract/nodes/cards';
import { DanteMode } from '../../../web/veskos/foundation/enums/audio';
import { SubcardSettingStatus, SubcardType } from '../../../web/veskos/foundation/enums/cards';
import { ConnectorBackupRole } from '../../../web/veskos/foundation/enums/deviceData';
import { InterfaceType } from '../../../web/veskos/foundation/enums/interface';
import { DeviceReportTag } from '../../../web/veskos/foundation/enums/reportTags';
import { OnOff } from '../../../web/veskos/foundation/enums/screen';
import { PtpSyncStatus } from '../../../web/veskos/foundation/enums/synchronisation';
import type { FiberPort } from '../../../web/veskos/foundation/types/device';
import { reportBaseInfo } from '../deviceStatus';
import type { Handlers } from '../handler';
import { findInterface, getInterface } from '../interfaces/lookups';
import { reportInterfaces } from '../interfaces/reportInterfaces';
import { keep, recall } from '../keptSettings';
import { refuse } from '../Refusal';
import type { DeviceState } from '../state';
import type { Step } from '../transact';
import { readCardState, reportCardStates } from './cardStates';
import { chooseConnectors, setCapacity, setConnectorCopies } from './connectorModes';
import { getCard } from './lookups';
import { readVpu, setVpuRelations } from './vpu';

interface CardAddress {
  slotId: number;
  modelId: number;
}

/** The clock of the network, which is always there. */
const PTP_LOCK = { syncStatus: PtpSyncStatus.locked, masterClockId: '02-00-00-FF-FE-00-00-01', timeDiff: 42 };
/**
 * Has the same fields as `PTP_LOCK`, so that switching synchronisation off overwrites all that the
 * lock had set.
 */
const NO_PTP_LOCK = { syncStatus: PtpSyncStatus.closed, masterClockId: '', timeDiff: 0 };

const CAMERA_NETWORK = { dhcp: OnOff.off, ip: '192.0.2.10', netmask: '255.255.255.0', gateway: '192.0.2.1' };

export const cardHandlers: Handlers<typeof CARD_ENDPOINTS> = {
  'GET node/subcard/mode': ({ device, query: { startSlotId, endSlotId } }) =>
    device.subcardList
      .filter(({ slotId }) => slotId >= startSlotId && slotId <= endSlotId)
      .map((card) => ({ ...readCardState(device, card), mode: card.mode ?? 0 })),

  'PUT node/subcard/mode'(step) {
    const { device, body } = step;
    // Connectors are split off because they are optional. What remains in `entry` serves both as
    // the address of the card and as the source of its mode.
    for (const { connectors = [], ...entry } of body.list) {
      const card = getCard(device, entry);
      card.mode = entry.mode;
      chooseConnectors(device, card, connectors);
    }
    // The reports are built after the loop, so all cards have their new mode before the first one
    // goes out.
    const states = body.list.map(({ slotId, modelId }) => ({ slotId, modelId, status: SubcardSettingStatus.idle }));
    reportCardStates(step, device, states);
    const modes = body.list.map(({ slotId, modelId, mode }) => ({ slotId, modelId, mode }));
    step.report(device, DeviceReportTag.subcardTag, modes);
    reportInterfaces(step, device);
    // The record of the device repeats which connectors of a card work, so it is reported as well.
    if (body.list.some(({ connectors }) => connectors)) reportBaseInfo(step, device);
  },

  'PUT node/subcard/capacity': (step) => setCapacity(step, step.device, step.body.interfaces, step.body.capacityMode),
  'PUT node/subcard/connector-copy': (step) => setConnectorCopies(step, step.device, step.body),

  'GET node/vpu/resource': ({ device }) => readVpu(device),
  'POST node/vpu/resource': (step) => setVpuRelations(step, step.device, step.body.relations),

  'GET node/mvr/card'(step) {
    // The mode is read from the card itself, where both requests that set a mode write it.
    const { slotId, modelId, mode = 0 } = getMultiviewerCard(step.device, step.query);
    // The fields of the card come last in the spread, so they win over kept settings of the same
    // name. Otherwise an older kept mode could hide the present one. The key, such as "mvrCard 3",
    // must be the same here and in the PUT below.
    return { ...recall(`mvrCard ${slotId}`, { aspectRatio: 0, interfaces: [] })(step), slotId, modelId, mode };
  },
  'PUT node/mvr/card': (step) => keep(`mvrCard ${getMultiviewerCard(step.device, step.body).slotId}`)(step),
  'POST node/mvr/mode'(step) {
    getMultiviewerCard(step.device, step.body).mode = step.body.mode;
    // The request body itself serves as the report, since it already names the card and its new
    // mode.
    step.report(step.device, DeviceReportTag.subcardTag, [step.body]);
    reportInterfaces(step, step.device);
  },

  'GET node/ipc/card'(step) {
    const { slotId, modelId } = getCard(step.device, step.query);
    // Unlike the multiviewer answer, this one is not overlaid with fields of the card, so what was
    // kept is given as it is.
    return recall(`cameraCard ${slotId}`, { slotId, modelId, network: CAMERA_NETWORK })(step);
  },
  'PUT node/ipc/card': (step) => keep(`cameraCard ${getCard(step.device, step.body).slotId}`)(step),

  'PUT node/ptp'({ body: { slotId, modelId, ...settings }, device, report }) {
    const { ptpInfo } = getStreamCard(device, { slotId, modelId });
    // Nothing is written if the group is unknown: the refusal comes while the arguments of
    // `Object.assign` are still being worked out.
    const group = ptpInfo?.find(({ groupId }) => groupId === settings.groupId);
    // Later sources win, so the order matters: zeros, then the request, then the state of the
    // clock. A group with a sync interval of 3 goes back to 0 if the request does not name it, and
    // a lock state in the request cannot replace the one chosen here.
    Object.assign(
      group ?? refuse(`no PTP group ${settings.groupId}`),
      // Whatever the request leaves out is zero.
      { masterSlaveSetup: 0, notifyMessageInterval: 0, syncMessageInterval: 0, delayMessageInterval: 0 },
      settings,
      settings.syncEnable ? PTP_LOCK : NO_PTP_LOCK,
    );
    // The group was changed in place, so this list already holds the new values. It carries all
    // groups of the card, not just the changed one.
    report(device, DeviceReportTag.subcardPtpTag, { slotId, ptpInfo });
  },

  'POST node/fec'({ body: { slotId, modelId, fecEnable }, device, report }) {
    getStreamCard(device, { slotId, modelId }).fecEnable = fecEnable;
    report(device, DeviceReportTag.subcardFecTag, { slotId, modelId, fecEnable });
  },

  'POST node/nmos'({ body: { slotId, modelId, controlInterface, registerMode }, device, report }) {
    // The whole record is replaced, so nothing of earlier NMOS settings remains.
    getStreamCard(device, { slotId, modelId }).nmos = { controlInterface, registerMode };
    report(device, DeviceReportTag.subcardNmosTag, { slotId, modelId, controlInterface, registerMode });
  },

  'GET node/dante': ({ device, query }) => (isDantePort(device, Number(query.interfaceId)) ? [device.danteInfo] : []),

  'POST node/dante-mode'({ body: { interfaceId, danteMode }, device }) {
    // Called for its refusal alone. The mode belongs to the device and not to the port, so the
    // port found is not needed.
    getDantePort(device, interfaceId);
    device.danteInfo.danteMode = danteMode;
    // In two networks the second port has an address of its own, which the console then asks for.
    for (const { type, auxiliaryInfo } of device.interfaceList) {
      const { connectorInfo } = auxiliaryInfo;
      // The change reaches all network ports of the device except the main one, whichever port the
      // request named.
      if (type !== InterfaceType.ETH || connectorInfo.workMode === ConnectorBackupRole.main) continue;
      // In switch mode the second port copies the first. In any other mode it becomes a backup.
      connectorInfo.workMode = danteMode === DanteMode.switch ? ConnectorBackupRole.copy : ConnectorBackupRole.backup;
    }
  },

  'POST node/dante_channel'({ body, device, report }) {
    for (const { interfaceId, channelId, channelType, channelLabel } of body) {
      const channels = getDantePort(device, interfaceId).audio?.channelInfo;
      // Both id and type have to match, so channels of different types may share a number. A port
      // without audio has no channels and ends in the refusal below.
      const channel = channels?.find((each) => each.channelId === channelId && each.channelType === channelType);
      (channel ?? refuse(`no channel ${channelId}`)).channelLabel = channelLabel;
    }
    // One report covers the whole request, after the last label is written.
    report(device, DeviceReportTag.danteChannelLabelTag, body);
  },

  'PUT node/sender-fiber/mode': (step) => setFiberPort(step, { workMode: step.body.workMode }),
  'PUT node/sender-fiber/loop-switch': (step) => setFiberPort(step, { loopSwitch: step.body.loopSwitch }),
};

function getMultiviewerCard(device: DeviceState, address: CardAddress) {
  const card = getCard(device, address);
  return card.cardType === SubcardType.MVR ? card : refuse(`no multiviewer card in slot ${card.slotId}`);
}

/**
 * The clock groups mark a card for IP streams, so error correction and NMOS are refused on a card
 * without them too.
 */
function getStreamCard(device: DeviceState, address: CardAddress) {
  const card = getCard(device, address);
  return card.ptpInfo ? card : refuse(`the card in slot ${card.slotId} carries no IP streams`);
}

/** Whether this is a Dante port. Some devices list it in a category of its own, others as a network port for audio. */
const isDantePort = (device: DeviceState, interfaceId: number) =>
  findInterface(device, interfaceId)?.type === InterfaceType.ETH;

/**
 * Refuses where the GET for Dante answers with an empty list: reading from another port is
 * allowed, changing it is not.
 */
const getDantePort = (device: DeviceState, interfaceId: number) =>
  isDantePort(device, interfaceId) ? getInterface(device, interfaceId) : refuse(`no Dante port ${interfaceId}`);

/**
 * `change` holds just the field that its request sets, so the mode and the loop switch of a port
 * do not disturb each other.
 */
function setFiberPort(step: Step & { device: DeviceState; body: { fiberPortId: number } }, change: Partial<FiberPort>) {
  const { device, body } = step;
  const port = device.baseInfo.fibers?.find(({ fiberPortId }) => fiberPortId === body.fiberPortId);
  Object.assign(port ?? refuse(`no fibre port ${body.fiberPortId}`), change);
  reportInterfaces(step, device);
  // The fibre ports are part of the base info, so that is reported along with the interfaces.
  reportBaseInfo(step, device);
}
