import type { DeviceBusinessState, DeviceOnlineState, ModelId } from '../enums/device';

export interface SubcardRecord {
  slotId: number;
  modelId: number;
  name: string;
  cardType: number;
  online: number;
}

/** A device as the service lists it. */
export interface DeviceRecord {
  sn: string;
  ip: string;
  port: number;
  protocol: string;
  /** The base address of the device's own service. */
  connectUrl: string;
  deviceName: string;
  general: { name: string };
  modelId: ModelId;
  nodeId: number;
  seriesType: number;
  /** The small device has no type, sort or work mode. */
  type?: number;
  sort?: number;
  mode?: { workMode: number };
  layerMode: number;
  version: string;
  versionMatching: { serverVersion: string; minMatchingVersion: string };
  status: DeviceBusinessState;
  subStatus: DeviceBusinessState[];
  online: DeviceOnlineState;
  projectInfo: { identify: string };
  mac: string;
  ethernet: { ethernet: { infos: { mac: string }[] } };
  network: { networkportIdObj: { slotId: number; connectorId: number }; linkState: number }[];
  subcards: SubcardRecord[];
  location: number;
  deviceBeacon: number;
}

export interface ProjectRecord {
  identify: string;
  name: string;
  snList: string[];
}
