import { isIPv4 } from 'node:net';
import type { Body } from '../../../web/veskos/api/contract/index';
import { SubcardSettingStatus, SubcardSettingType } from '../../../web/veskos/foundation/enums/cards';
import { ConnectorBackupRole } from '../../../web/veskos/foundation/enums/deviceData';
import { InterfaceType, PullStreamState } from '../../../web/veskos/foundation/enums/interface';
import { DeviceReportTag } from '../../../web/veskos/foundation/enums/reportTags';
import { TimingSelect } from '../../../web/veskos/foundation/enums/timing';
import type { InterfaceRecord, StreamInfo } from '../../../web/veskos/foundation/types/interface';
import type { Timing } from '../../../web/veskos/foundation/types/timing';
import { reportCardStates } from '../nodes/cardStates';
import { refuse } from '../Refusal';
import { findScreenOfOutput } from '../screens/lookups';
import type { DeviceState } from '../state';
import { runSourceBackup } from '../system/runSourceBackup';
import type { Step } from '../transact';
import { withChanges } from '../withChanges';
import { requireCarried } from './bandwidth';
import type { Asked } from './changeInterfaces';
import { chooseTiming } from './chooseTiming';
import { getInterface, getSettings, isOutput } from './lookups';
import { reportInterfaces } from './reportInterfaces';
import { setPresetTiming, setSignal } from './signal';
import { type TimingWish, toThumbTiming, toTiming } from './timings';

export const PULL_TIME_MS = 1000;
const ADDRESS_TIME_MS = 1000;

const MULTICAST_ADDRESS = /^2(2[4-9]|3\d)\./;

export function setAddress(step: Asked<Body<'PUT interface/ip'>>): void {
  const { state, device, body } = step;
  const { interfaceId, dhcp, ip, netmask, gateway } = body;
  const port = getInterface(device, interfaceId);
  const isCopy = port.auxiliaryInfo.connectorInfo.workMode === ConnectorBackupRole.copy;
  if (isCopy && port.type === InterfaceType.ETH) refuse('the port leads to the same network as the first one');
  const netInfo = getSettings(port, 'netInfo');
  // The simulated DHCP server hands out the address that the port had.
  netInfo.dhcp = dhcp;
  if (!dhcp) {
    if (![ip, netmask, gateway || ip].every(isIPv4)) refuse('manage param invalid');
    const isTaken = Object.values(state.devices).some(
      ({ baseInfo, interfaceList }) =>
        baseInfo.ip === ip || interfaceList.some((other) => other.netInfo !== netInfo && other.netInfo?.ip === ip),
    );
    if (isTaken) refuse('manage param invalid: Network ip has been occupied');
    Object.assign(netInfo, { ip, netmask, gateway });
  }
  reportInterfaces(step, device);
  restartPorts(step, device, getInterface(device, interfaceId));
}

/** Restarts the ports of a stream card, which takes no other setting until they are up again. */
function restartPorts(step: Step, device: DeviceState, { slotId, modelId, streamInfo }: InterfaceRecord) {
  if (!streamInfo) return;
  const { sn } = device.baseInfo;
  const state = { slotId, modelId, type: SubcardSettingType.ip };
  reportCardStates(step, device, [{ ...state, status: SubcardSettingStatus.setting }]);
  step.later(ADDRESS_TIME_MS, (then) =>
    reportCardStates(then, then.getDevice(sn), [{ ...state, status: SubcardSettingStatus.idle }]),
  );
}

export function pullStream(step: Asked<Body<'PUT interface/stream'>>): void {
  const { streamInfo, thumbTiming, ...format } = step.body;
  // An input without a backup port sends the id 0 for it, which is left out.
  for (const { interfaceId, destIp, port, srcIp } of streamInfo.filter((entry) => entry.interfaceId > 0)) {
    const record = getInterface(step.device, interfaceId);
    // The old file describes another stream than the one that is wanted now.
    if (record.fileInfo?.fileName) setSdpFileName(step, step.device, record, '');
    delete step.device.sdpFiles[interfaceId];
    tuneIn(step, step.device, record, { ...format, destIp, port, srcIp }, thumbTiming);
  }
  reportInterfaces(step, step.device);
}

export function setSdpFileName(
  { report }: Step,
  device: DeviceState,
  record: InterfaceRecord,
  sdpFileName: string,
): void {
  getSettings(record, 'fileInfo').fileName = sdpFileName;
  report(device, DeviceReportTag.interfaceSdpFileTag, { interfaceId: record.interfaceId, sdpFileName });
}

/** The port that receives the same stream over another cable. It comes right after the main port. */
export function findBackupPort({ interfaceList }: DeviceState, main: InterfaceRecord): InterfaceRecord | undefined {
  const next = interfaceList[interfaceList.indexOf(main) + 1];
  const isBackup = next?.auxiliaryInfo.connectorInfo.workMode === ConnectorBackupRole.backup;
  return isBackup && next.slotId === main.slotId && next.type === main.type ? next : undefined;
}

/** Tunes an input to another stream. It loses its picture and looks for the new one for a while. */
export function tuneIn(
  step: Step,
  device: DeviceState,
  record: InterfaceRecord,
  wanted: Partial<StreamInfo>,
  wish: TimingWish,
): void {
  const stream = withChanges(getSettings(record, 'streamInfo'), wanted);
  const { colorSpace, colorDepth } = stream;
  if (!isIPv4(stream.destIp) || !isIPv4(stream.srcIp)) refuse('the address of the stream is invalid');
  requireCarried(record, { timing: toTiming(wish), colorSpace, colorDepth });

  record.streamInfo = stream;
  if (isOutput(record)) {
    sendStream(device, record, toTiming(wish));
    return;
  }
  record.colorSpace = { preset: colorSpace, actual: colorSpace };
  record.colorDepth = { preset: colorDepth, actual: colorDepth };
  setPresetTiming(record, toTiming(wish));
  setPullState(step, device, record, PullStreamState.pulling);

  const { sn } = device.baseInfo;
  const { interfaceId } = record;
  step.later(PULL_TIME_MS, (then) => finishPull(then, then.getDevice(sn), interfaceId));
}

/** Sends the stream of an output. One that belongs to a screen sends the picture of that screen. */
function sendStream(device: DeviceState, record: InterfaceRecord, timing: Timing): void {
  const { colorSpace, colorDepth } = getSettings(record, 'streamInfo');
  const { width, height, frame, interlaced } = toThumbTiming(timing);
  const old = record.presetThumbTiming;
  const isSame = width === old.width && height === old.height && frame === old.frame && interlaced === old.interlaced;
  if (!isSame) chooseTiming(device, record, timing, TimingSelect.presetThumbTiming);
  if (findScreenOfOutput(device, record.interfaceId)) return;
  record.colorSpace = { preset: colorSpace, actual: colorSpace };
  record.colorDepth = { preset: colorDepth, actual: colorDepth };
}

/** Ends the search for a stream. One to a multicast group is found, and one to another machine is not. */
function finishPull(step: Step, device: DeviceState, interfaceId: number): void {
  const record = getInterface(device, interfaceId);
  const { destIp } = getSettings(record, 'streamInfo');
  const arrives = MULTICAST_ADDRESS.test(destIp) || destIp === record.netInfo?.ip;
  setPullState(step, device, record, arrives ? PullStreamState.success : PullStreamState.fail);
  reportInterfaces(step, device);
}

function setPullState(step: Step, device: DeviceState, record: InterfaceRecord, pullState: PullStreamState): void {
  const { interfaceId } = record;
  device.pullStreamStates[interfaceId] = pullState;
  setSignal(record, pullState === PullStreamState.success ? 'good' : 'none');
  // The console writes the reported state into the interface, so it must be that of the signal.
  step.report(device, DeviceReportTag.interfaceFileStateTag, [{ interfaceId, state: record.state }]);
  runSourceBackup(step, device);
}
