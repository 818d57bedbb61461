import { type HeaderTarget, type ListedDevice, send } from '../client/send';
import { isSuccess } from '../client/serviceReply';
import type { Body } from '../contract/index';

// Device and service

export const getNodeStatus = (nodeId?: number, device?: ListedDevice) =>
  send('GET node/status', { query: { nodeId }, target: device });

export const postNodeBeacon = (enable: Body<'POST vexhub/node/beacon'>['enable'], snList: string[]) =>
  send('POST vexhub/node/beacon', { body: { enable, snList } });

export const getSystemDiskFreeSpace = () => send('GET vexhub/system/disk-free-space');

/** Whether the disk has more free space than this, in the unit of the service. A failure counts as a lack of space. */
export async function hasDiskFreeSpaceAbove(required: number): Promise<boolean> {
  const reply = await getSystemDiskFreeSpace();
  return isSuccess(reply) && reply.data > required;
}

export const postSystemCtrlInterfaceSourceReset = (device?: ListedDevice) =>
  send('POST system/ctrl/interface-source-reset', { target: device });

export const putInterfaceThreeD = (body: Body<'PUT interface/three-d'>, device?: ListedDevice) =>
  send('PUT interface/three-d', { body, target: device });

// Topology and cabinet groups

export const postScreenCabinetsTopology = (body: Body<'POST screen/cabinets/topology'>, headers?: HeaderTarget) =>
  send('POST screen/cabinets/topology', { body, headers });

export const putScreenLock = (body: Body<'PUT screen/lock'>, screenGuid: string, device?: ListedDevice) =>
  send('PUT screen/lock', { body, screenGuid, target: device });

export const putScreenNetportBackup = (body: Body<'PUT vexhub/screen/netport-backup'>) =>
  send('PUT vexhub/screen/netport-backup', { body });

export const postScreenDeleteTopology = (body: Body<'POST vexhub/screen/delete-topology'>) =>
  send('POST vexhub/screen/delete-topology', { body });

export const postScreenCabinetGroup = (body: Body<'POST screen/cabinet-group'>, headers?: HeaderTarget) =>
  send('POST screen/cabinet-group', { body, headers });

export const deleteScreenCabinetGroup = (body: Body<'DELETE screen/cabinet-group'>, headers: HeaderTarget) =>
  send('DELETE screen/cabinet-group', { body, headers });

export const putScreenCabinetGroupRemove = (body: Body<'PUT screen/cabinet-group/remove'>, headers: HeaderTarget) =>
  send('PUT screen/cabinet-group/remove', { body, headers });

export const postScreenTopologyLayout = (body: Body<'POST vexhub/screen/topology-layout'>) =>
  send('POST vexhub/screen/topology-layout', { body });

export const postScreenCabinetRotation = (body: Body<'POST vexhub/screen/cabinet-rotation'>) =>
  send('POST vexhub/screen/cabinet-rotation', { body });

export const postScreenTopologySend = (headers?: HeaderTarget) => send('POST screen/topology/send', { headers });

export const sendCanvasTopologyList = (body: Body<'POST vexhub/screen/canvas/topology'>) =>
  send('POST vexhub/screen/canvas/topology', { body });

// Sub-screens

export const postScreenViewCreate = (body: Body<'POST screen/view/create'>, device?: ListedDevice) =>
  send('POST screen/view/create', { body, screenGuid: body.screenGuid, target: device });

export const deleteScreenView = (body: Body<'DELETE screen/view'>, screenGuid: string, device?: ListedDevice) =>
  send('DELETE screen/view', { body, screenGuid, target: device });

export const getCabinetBcpResidualSpace = (headers?: HeaderTarget) =>
  send('GET cabinet/bcp/residual-space', { headers });

export const deleteBcp = (body: Body<'DELETE vexhub/bcp'>) => send('DELETE vexhub/bcp', { body });

export const putCabinetBcpUpgrade = (body: Body<'PUT cabinet/bcp/upgrade'>, headers: HeaderTarget) =>
  send('PUT cabinet/bcp/upgrade', { body, headers });

export const getPacketList = () => send('GET vexhub/packet/list');

export const postCabinetSize = (body: Body<'POST vexhub/cabinet/size'>) => send('POST vexhub/cabinet/size', { body });
