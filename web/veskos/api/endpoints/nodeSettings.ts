import { DEFAULT_NODE_ID } from '../../foundation/config/pageKeys';
import type { SelfCheckType } from '../../foundation/enums/diagnostics';
import { findKnownDevice } from '../../foundation/instances/currentDevice';
import type { DeviceRequestHeaders, ServiceRequestHeaders } from '../client/deviceHeaders';
import { type Addressing, onlyTo, send, type Target } from '../client/send';
import { isSuccess } from '../client/serviceReply';
import type { Body, Query } from '../contract/index';

export type { DeviceRequestHeaders };

type Port = number | string;
type Text = string | undefined;

/** Without an address the request goes to the current device. */
type Address = [] | [protocol: Text, ip: Text, port: Port | undefined, sn: Text];

function at(...address: Address): Addressing {
  if (address.length === 0) return {};
  const [protocol, ip = '', port = '', sn] = address;
  // An empty address would be filled with that of the current device.
  if (!ip && sn) return { sn };
  return { headers: { ip, port, Authorization: findKnownDevice(sn)?.token ?? '', ...(protocol && { protocol }) } };
}

export const putNodeGeneral = (body: Body<'PUT node/general'>, ...address: Address) =>
  send('PUT node/general', { body, ...at(...address) });

export const putNodePower = (body: Body<'PUT node/power'>, ...address: Address) =>
  send('PUT node/power', { body, ...at(...address) });

export const putNodeMode = (body: Body<'PUT node/mode'>) => send('PUT node/mode', { body });

export const putNodeStandbyMode = (body: Body<'PUT node/standby-mode'>, ...target: Target) =>
  send('PUT node/standby-mode', { body, ...onlyTo(...target) });

export const getNodeLock = (target?: DeviceRequestHeaders) => send('GET node/lock', { target });

export const putNodeLayerMode = (body: Body<'PUT node/layer-mode'>) => send('PUT node/layer-mode', { body });

export const putNodeBackupScreen = (body: Body<'PUT node/backup/screen'>) => send('PUT node/backup/screen', { body });

export const putNodeBeacon = (body: Body<'PUT node/beacon'>) => send('PUT node/beacon', { body });

export const putNodeInterfaceLocation = (body: Body<'PUT node/interface-location'>, ...address: Address) =>
  send('PUT node/interface-location', { body, ...at(...address) });

export const getNodeSummary = (ip: string, port: Port, nodeId: number, protocol: string, token: string) =>
  send('GET node/summary', { query: { nodeId }, target: { ip, port, token, protocol } });

export const getNodeFirmwareVersion = (ip: string, port: Port, nodeId: number, token: string, protocol: string) =>
  send('GET node/firmware/version', { query: { nodeId }, target: { ip, port, token, protocol } });

export const getNodeVersionNumber = (query?: Query<'GET node/version-number'>) =>
  send('GET node/version-number', { query });

export const getNodeConfigFile = (nodeId = DEFAULT_NODE_ID, para = 1, { headers, ...device }: Addressing = {}) =>
  send('GET node/config-file', {
    query: { nodeId, para },
    headers: { 'Content-Type': 'text/plain', ...headers },
    ...device,
  });

/** Not every device knows `para` 1. */
export async function fetchFeatureListing(nodeId?: number, device?: Addressing) {
  const reply = await getNodeConfigFile(nodeId, 1, device);
  return isSuccess(reply) ? reply : getNodeConfigFile(nodeId, 0, device);
}

export const postNodeSelfcheck = (ip: string, port: Port, sn: string, nodeId: number, protocol?: string) =>
  send('POST node/selfcheck', { body: { nodeId }, ...at(protocol, ip, port, sn) });

export const getNodeSelfcheck = (
  ip: string,
  port: Port,
  nodeId: number,
  checkType: SelfCheckType,
  sn: string,
  protocol?: string,
) => send('GET node/selfcheck', { query: { nodeId, checkType }, ...at(protocol, ip, port, sn) });

export const getNodeUpgradeProgress = (
  ip: string,
  port: Port,
  nodeId: number | undefined,
  sn: string,
  protocol?: string,
) => send('GET node/upgrade/progress', { query: { nodeId: nodeId ?? DEFAULT_NODE_ID }, ...at(protocol, ip, port, sn) });

export const postNodePreference = (body: Body<'POST node/preference'>) => send('POST node/preference', { body });

export const getNodePreference = (query?: Query<'GET node/preference'>, headers?: ServiceRequestHeaders) =>
  send('GET node/preference', { query, headers });

export const postNodeFanMode = (body: Body<'POST node/fan/mode'>, headers?: ServiceRequestHeaders) =>
  send('POST node/fan/mode', { body, headers });

export const getNodeFanMode = (query?: Query<'GET node/fan/mode'>, headers?: ServiceRequestHeaders) =>
  send('GET node/fan/mode', { query, headers });

export const postNodeAntiStatic = (body: Body<'POST node/anti-static'>, headers?: ServiceRequestHeaders) =>
  send('POST node/anti-static', { body, headers });

export const getNodeAntiStatic = (query?: Query<'GET node/anti-static'>, headers?: ServiceRequestHeaders) =>
  send('GET node/anti-static', { query, headers });

export const getNodeEthernet = (nodeId: number, target?: DeviceRequestHeaders) =>
  send('GET node/ethernet', { query: { nodeId }, target });

export const getNodeVpuResource = (target?: DeviceRequestHeaders) => send('GET node/vpu/resource', { target });

export const postNodeVpuResource = (body: Body<'POST node/vpu/resource'>, ...target: Target) =>
  send('POST node/vpu/resource', { body, ...onlyTo(...target) });

export const getNodeOneCtrlMultipleSyncSource = (nodeId: number, target?: DeviceRequestHeaders) =>
  send('GET node/one-ctrl-multiple/sync-source', { query: { nodeId }, target });

export const postNodeOneCtrlMultipleSyncSource = (
  body: Body<'POST node/one-ctrl-multiple/sync-source'>,
  target?: DeviceRequestHeaders & { seq?: number },
) => send('POST node/one-ctrl-multiple/sync-source', { body, target, seq: target?.seq });

export const getNodeOneCtrlMultipleConfig = (nodeId: number, target?: DeviceRequestHeaders) =>
  send('GET node/one-ctrl-multiple/config', { query: { nodeId }, target });

export const putNodeLinkGroup = (body: Body<'PUT node/link/group'>, target?: DeviceRequestHeaders) =>
  send('PUT node/link/group', { body, target });

export const deleteNodeLinkGroup = (linkId: string, ...target: Target) =>
  send('DELETE node/link/group', { body: { linkId }, ...onlyTo(...target) });
