import { ReplyCode } from '../../foundation/enums/replyCodes';
import { type HeaderTarget, type ListedDevice, send } from '../client/send';
import { isSuccess } from '../client/serviceReply';
import type { Body } from '../contract/index';

const HttpStatus = { none: 0, ok: 200 };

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

export const putScreenPainter = (body: Body<'PUT vexhub/screen/painter'>, seq?: number) =>
  send('PUT vexhub/screen/painter', { body, seq });

// Topology and cabinet groups

export const postScreenCabinetsTopology = (body: Body<'POST screen/cabinets/topology'>, headers?: HeaderTarget) =>
  send('POST screen/cabinets/topology', { body, headers });

export const putCabinetNetportMapping = (body: Body<'PUT cabinet/netport-mapping'>, headers?: HeaderTarget) =>
  send('PUT cabinet/netport-mapping', { body, headers });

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

/**
 * Confirms the import of a topology. Unlike all others, this function gives a response with the reply as its `data`.
 */
export async function putScreenTopologyImportConfirm(
  body: Body<'PUT screen/topology/import-confirm'>,
  screenGuid: string,
) {
  const data = await send('PUT screen/topology/import-confirm', { body, screenGuid });
  const isUnanswered = data.code === ReplyCode.failure || data.code === ReplyCode.cancelled;
  return { status: isUnanswered ? HttpStatus.none : HttpStatus.ok, data };
}

export const postScreenTopologySend = (headers?: HeaderTarget) => send('POST screen/topology/send', { headers });

export const sendCanvasTopologyList = (body: Body<'POST vexhub/screen/canvas/topology'>) =>
  send('POST vexhub/screen/canvas/topology', { body });

// Sub-screens

export const postScreenViewCreate = (body: Body<'POST screen/view/create'>, device?: ListedDevice) =>
  send('POST screen/view/create', { body, screenGuid: body.screenGuid, target: device });

export const postScreenViewGeneral = (
  body: Body<'POST screen/view/general'>,
  screenGuid: string,
  device?: ListedDevice,
) => send('POST screen/view/general', { body, screenGuid, target: device });

export const deleteScreenView = (body: Body<'DELETE screen/view'>, screenGuid: string, device?: ListedDevice) =>
  send('DELETE screen/view', { body, screenGuid, target: device });

// Cabinet library and cabinet parameters

export const putVexhubCabinetSolid = (body: Body<'PUT vexhub/cabinet/solid'>) =>
  send('PUT vexhub/cabinet/solid', { body });

export const getCabinetBcpResidualSpace = (headers?: HeaderTarget) =>
  send('GET cabinet/bcp/residual-space', { headers });

export const deleteCabinetBcp = (body: Body<'DELETE cabinet/bcp'>, headers: HeaderTarget) =>
  send('DELETE cabinet/bcp', { body, headers });

export const deleteBcp = (body: Body<'DELETE vexhub/bcp'>) => send('DELETE vexhub/bcp', { body });

export const putCabinetBcpUpgrade = (body: Body<'PUT cabinet/bcp/upgrade'>, headers: HeaderTarget) =>
  send('PUT cabinet/bcp/upgrade', { body, headers });

export const deleteCabinetRcfgx = (body: Body<'DELETE cabinet/rcfgx'>, headers: HeaderTarget) =>
  send('DELETE cabinet/rcfgx', { body, headers });

export const deleteRcfgx = (body: Body<'DELETE vexhub/rcfgx'>) => send('DELETE vexhub/rcfgx', { body });

export const postVirtualCabinet = (body: Body<'POST vexhub/virtual-cabinet'>) =>
  send('POST vexhub/virtual-cabinet', { body });

export const putVirtualCabinet = (body: Body<'PUT vexhub/virtual-cabinet'>) =>
  send('PUT vexhub/virtual-cabinet', { body });

export const deleteVirtualCabinet = (body: Body<'DELETE vexhub/virtual-cabinet'>) =>
  send('DELETE vexhub/virtual-cabinet', { body });

export const getPacketList = () => send('GET vexhub/packet/list');

export const postCabinetSize = (body: Body<'POST vexhub/cabinet/size'>) => send('POST vexhub/cabinet/size', { body });

export const postCabinetGamma = (body: Body<'POST vexhub/cabinet/gamma'>) =>
  send('POST vexhub/cabinet/gamma', { body });
