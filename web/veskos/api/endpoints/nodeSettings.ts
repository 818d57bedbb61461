import { DEFAULT_NODE_ID } from '../../foundation/config/pageKeys';
import type { SelfCheckType } from '../../foundation/enums/diagnostics';
import { findKnownDevice } from '../../foundation/instances/currentDevice';
import type { DeviceRequestHeaders, ServiceRequestHeaders } from '../client/deviceHeaders';
import {
  type Addressing,
  type DeviceTarget,
  type HeaderTarget,
  type ListedDevice,
  onlyTo,
  send,
  type Target,
} from '../client/send';
import { isSuccess } from '../client/serviceReply';
import type { Body, Query } from '../contract/index';

export type { DeviceRequestHeaders };

type Port = number | string;
type Text = string | undefined;

/** The device of a request, listed or in four pieces. Without any argument it is the current device. */
type Address = Target<ListedDevice> | [protocol: Text, ip: Text, port: Port | undefined, sn: Text];

function at(...address: Address): Addressing {
  if (address.length !== 4) return onlyTo(...address);
  const [protocol, ip = '', port = '', sn] = address;
  // The serial number counts here, because an empty address would be filled with that of the current device.
  if (!ip && sn) return { sn };
  return { headers: { ip, port, Authorization: findKnownDevice(sn)?.token ?? '', ...(protocol && { protocol }) } };
}

export const putNodeGeneral = (body: Body<'PUT node/general'>, ...address: Address) =>
  send('PUT node/general', { body, ...at(...address) });

export const putNodePower = (body: Body<'PUT node/power'>, ...address: Address) =>
  send('PUT node/power', { body, ...at(...address) });

export const putNodeStandbyMode = (body: Body<'PUT node/standby-mode'>, ...target: Target) =>
  send('PUT node/standby-mode', { body, ...onlyTo(...target) });

/** Logs in to a device. The client adds nothing of the current device, so no other device's token goes along. */
export const postSystemAuthLogin = (
  account: Body<'POST system/auth/login'>,
  { ip, port, protocol }: Pick<ServiceRequestHeaders, 'ip' | 'port' | 'protocol'>,
) => send('POST system/auth/login', { client: 'whitelistApiClient', headers: { ip, port, protocol }, body: account });

export const getNodeClock = (nodeId: number | undefined, device?: DeviceTarget) =>
  send('GET node/clock', { query: { nodeId }, target: device });

export const putNodeClock = (body: Body<'PUT node/clock'>, device?: ListedDevice) =>
  send('PUT node/clock', { body, target: device });

/** Reads the name under which the device is sold. */
export const fetchCustomJson = (target?: DeviceTarget) => send('GET custom', { target });

export const getNodeUsb = (query?: Query<'GET node/usb'>, device?: ListedDevice) =>
  send('GET node/usb', { query, target: device });

export const getNodeEchoStatus = (query?: Query<'GET node/echo-status'>, device?: ListedDevice) =>
  send('GET node/echo-status', { query, target: device });

export const getOsdTemplateList = (target?: DeviceTarget) => send('GET layers/osd/template-list', { target });
export const getOsdFontList = (target?: DeviceTarget) => send('GET layers/osd/font-list', { target });

export const postNodeLock = (body: Body<'POST node/lock'>, target?: DeviceTarget) =>
  send('POST node/lock', { body, target });

export const getNodeLock = (target?: DeviceTarget) => send('GET node/lock', { target });

export const putNodeLayerMode = (body: Body<'PUT node/layer-mode'>, device?: ListedDevice) =>
  send('PUT node/layer-mode', { body, target: device });

export const getNodeBackupScreen = (query?: Query<'GET node/backup/screen'>, device?: ListedDevice) =>
  send('GET node/backup/screen', { query, target: device });

export const putNodeBeacon = (body: Body<'PUT node/beacon'>, device?: ListedDevice) =>
  send('PUT node/beacon', { body, target: device });

/** The address in pieces, as some requests take it. A listed device may stand in its place. */
type Pieces<Others extends unknown[]> = [ip: string, port: Port, ...Others];

export function getNodeSummary(
  ...args: [device: ListedDevice, nodeId: number] | Pieces<[nodeId: number, protocol: string, token: string]>
) {
  if (args.length === 2) return send('GET node/summary', { query: { nodeId: args[1] }, target: args[0] });
  const [ip, port, nodeId, protocol, token] = args;
  return send('GET node/summary', { query: { nodeId }, target: { ip, port, token, protocol } });
}

export function getNodeFirmwareVersion(
  ...args: [device: ListedDevice, nodeId: number] | Pieces<[nodeId: number, token: string, protocol: string]>
) {
  if (args.length === 2) return send('GET node/firmware/version', { query: { nodeId: args[1] }, target: args[0] });
  const [ip, port, nodeId, token, protocol] = args;
  return send('GET node/firmware/version', { query: { nodeId }, target: { ip, port, token, protocol } });
}

export const getNodeConfigFile = (nodeId = DEFAULT_NODE_ID, para = 1, { headers, ...device }: Addressing = {}) =>
  send('GET node/config-file', {
    query: { nodeId, para },
    headers: { 'Content-Type': 'text/plain', ...headers },
    ...device,
  });

/** Reads the description of a device. Not every device knows `para` 1, so a failure is followed by a try with 0. */
export async function fetchDeviceConfigFiles(nodeId?: number, device?: Addressing) {
  const reply = await getNodeConfigFile(nodeId, 1, device);
  return isSuccess(reply) ? reply : getNodeConfigFile(nodeId, 0, device);
}

export function postNodeSelfcheck(
  ...args: [device: ListedDevice, nodeId: number] | Pieces<[sn: string, nodeId: number, protocol?: string]>
) {
  if (args.length === 2) return send('POST node/selfcheck', { body: { nodeId: args[1] }, target: args[0] });
  const [ip, port, sn, nodeId, protocol] = args;
  return send('POST node/selfcheck', { body: { nodeId }, ...at(protocol, ip, port, sn) });
}

export function getNodeSelfcheck(
  ...args:
    | [device: ListedDevice, nodeId: number | undefined, checkType: SelfCheckType | undefined]
    | Pieces<[nodeId: number, checkType: SelfCheckType, sn: string, protocol?: string]>
) {
  if (args.length === 3) {
    const [device, nodeId, checkType] = args;
    return send('GET node/selfcheck', { query: { nodeId, checkType }, target: device });
  }
  const [ip, port, nodeId, checkType, sn, protocol] = args;
  return send('GET node/selfcheck', { query: { nodeId, checkType }, ...at(protocol, ip, port, sn) });
}

export function getNodeUpgradeProgress(
  ...args:
    | [device: ListedDevice, nodeId: number | undefined]
    | Pieces<[nodeId: number | undefined, sn: string, protocol?: string]>
) {
  if (args.length === 2) return send('GET node/upgrade/progress', { query: { nodeId: args[1] }, target: args[0] });
  const [ip, port, nodeId = DEFAULT_NODE_ID, sn, protocol] = args;
  return send('GET node/upgrade/progress', { query: { nodeId }, ...at(protocol, ip, port, sn) });
}

export const postNodePreference = (body: Body<'POST node/preference'>, device?: ListedDevice) =>
  send('POST node/preference', { body, target: device });

export const getNodePreference = (query?: Query<'GET node/preference'>, headers?: HeaderTarget) =>
  send('GET node/preference', { query, headers });

export const postNodeFanMode = (body: Body<'POST node/fan/mode'>, headers?: HeaderTarget) =>
  send('POST node/fan/mode', { body, headers });

export const getNodeFanMode = (query?: Query<'GET node/fan/mode'>, headers?: HeaderTarget) =>
  send('GET node/fan/mode', { query, headers });

export const postNodeAntiStatic = (body: Body<'POST node/anti-static'>, headers?: HeaderTarget) =>
  send('POST node/anti-static', { body, headers });

export const getNodeAntiStatic = (query?: Query<'GET node/anti-static'>, headers?: HeaderTarget) =>
  send('GET node/anti-static', { query, headers });

export const getNodeVpuResource = (target?: DeviceTarget) => send('GET node/vpu/resource', { target });

export const postNodeVpuResource = (body: Body<'POST node/vpu/resource'>, ...target: Target) =>
  send('POST node/vpu/resource', { body, ...onlyTo(...target) });

export const getNodeOneCtrlMultipleSyncSource = (nodeId: number, target?: DeviceTarget) =>
  send('GET node/one-ctrl-multiple/sync-source', { query: { nodeId }, target });

export const postNodeOneCtrlMultipleSyncSource = (
  body: Body<'POST node/one-ctrl-multiple/sync-source'>,
  target?: DeviceTarget & { seq?: number },
) => send('POST node/one-ctrl-multiple/sync-source', { body, target, seq: target?.seq });

export const getNodeOneCtrlMultipleConfig = (nodeId: number, target?: DeviceTarget) =>
  send('GET node/one-ctrl-multiple/config', { query: { nodeId }, target });

export const getNodeLinkStatus = (nodeId: number, target?: DeviceTarget) =>
  send('GET node/link/status', { query: { nodeId }, target });

export const putNodeLinkGroup = (body: Body<'PUT node/link/group'>, target?: DeviceTarget) =>
  send('PUT node/link/group', { body, target });

export const deleteNodeLinkGroup = (linkId: string, ...target: Target) =>
  send('DELETE node/link/group', { body: { linkId }, ...onlyTo(...target) });

export const getNodeGenlock = (nodeId?: number, target?: DeviceTarget) =>
  send('GET node/genlock', { query: { nodeId }, target });
