import { plain, to } from '../client/send';

// Device and service

export const getNodeStatus = to('GET node/status');
export const postNodeBeacon = to('POST vexhub/node/beacon');
export const getSystemDiskFreeSpace = plain('GET vexhub/system/disk-free-space');
export const putInterfaceThreeD = to('PUT interface/three-d');

// Topology and cabinet groups

export const postScreenCabinetsTopology = to('POST screen/cabinets/topology');
export const putScreenLock = to('PUT screen/lock');
export const putScreenNetportBackup = to('PUT vexhub/screen/netport-backup');
export const postScreenDeleteTopology = to('POST vexhub/screen/delete-topology');
export const postScreenCabinetGroup = to('POST screen/cabinet-group');
export const deleteScreenCabinetGroup = to('DELETE screen/cabinet-group');
export const putScreenCabinetGroupRemove = to('PUT screen/cabinet-group/remove');
export const postScreenCabinetRotation = to('POST vexhub/screen/cabinet-rotation');
export const postScreenTopologySend = plain('POST screen/topology/send');
export const sendCanvasTopologyList = to('POST vexhub/screen/canvas/topology');

// Sub-screens

export const postScreenViewCreate = to('POST screen/view/create');
export const deleteScreenView = to('DELETE screen/view');
export const getCabinetBcpResidualSpace = plain('GET cabinet/bcp/residual-space');
export const deleteBcp = to('DELETE vexhub/bcp');
export const putCabinetBcpUpgrade = to('PUT cabinet/bcp/upgrade');
export const getPacketList = plain('GET vexhub/packet/list');
export const postCabinetSize = to('POST vexhub/cabinet/size');
