import { plain, to } from '../client/send';
import { isSuccess } from '../client/serviceReply';

// Device and service

export const getNodeStatus = to('GET node/status');
export const postNodeBeacon = to('POST vexhub/node/beacon');
export const getSystemDiskFreeSpace = plain('GET vexhub/system/disk-free-space');

/** Whether the disk has more free space than this, in the unit of the service. A failure counts as a lack of space. */
export async function hasDiskFreeSpaceAbove(required: number): Promise<boolean> {
  const reply = await getSystemDiskFreeSpace();
  return isSuccess(reply) && reply.data > required;
}

export const putInterfaceThreeD = to('PUT interface/three-d');
export const postSystemCtrlInterfaceSourceReset = plain('POST system/ctrl/interface-source-reset');
export const putScreenPainter = to('PUT vexhub/screen/painter');

// Topology and cabinet groups

export const postScreenCabinetsTopology = to('POST screen/cabinets/topology');
export const putCabinetNetportMapping = to('PUT cabinet/netport-mapping');
export const putScreenLock = to('PUT screen/lock');
export const putScreenNetportBackup = to('PUT vexhub/screen/netport-backup');
export const postScreenDeleteTopology = to('POST vexhub/screen/delete-topology');
export const postScreenCabinetGroup = to('POST screen/cabinet-group');
export const deleteScreenCabinetGroup = to('DELETE screen/cabinet-group');
export const putScreenCabinetGroupRemove = to('PUT screen/cabinet-group/remove');
export const postScreenTopologyLayout = to('POST vexhub/screen/topology-layout');
export const postScreenCabinetRotation = to('POST vexhub/screen/cabinet-rotation');
export const putScreenTopologyImportConfirm = to('PUT screen/topology/import-confirm');
export const postScreenTopologySend = plain('POST screen/topology/send');
export const sendCanvasTopologyList = to('POST vexhub/screen/canvas/topology');

// Sub-screens

export const postScreenViewCreate = to('POST screen/view/create');
export const postScreenViewGeneral = to('POST screen/view/general');
export const deleteScreenView = to('DELETE screen/view');

// Cabinet library and cabinet parameters

export const putVexhubCabinetSolid = to('PUT vexhub/cabinet/solid');
export const deleteCabinetBcp = to('DELETE cabinet/bcp');
export const getCabinetBcpResidualSpace = plain('GET cabinet/bcp/residual-space');
export const deleteBcp = to('DELETE vexhub/bcp');
export const putCabinetBcpUpgrade = to('PUT cabinet/bcp/upgrade');
export const deleteCabinetRcfgx = to('DELETE cabinet/rcfgx');
export const deleteRcfgx = to('DELETE vexhub/rcfgx');
export const postVirtualCabinet = to('POST vexhub/virtual-cabinet');
export const putVirtualCabinet = to('PUT vexhub/virtual-cabinet');
export const deleteVirtualCabinet = to('DELETE vexhub/virtual-cabinet');
export const getPacketList = plain('GET vexhub/packet/list');
export const postCabinetSize = to('POST vexhub/cabinet/size');
export const postCabinetGamma = to('POST vexhub/cabinet/gamma');
