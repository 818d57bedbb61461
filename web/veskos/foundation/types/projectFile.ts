import type { ProjectFileContent } from '../enums/projectFiles';

/** The description of a project file: what the operator sees of it before the import. */
export interface ProjectFileInfo {
  name: string;
  devices: ProjectFileDevice[];
}

export interface ProjectFileDevice {
  sn: string;
  deviceName: string;
  ip: string;
  port: number;
  nodeId: number;
  modelId: number;
  version: string;
  /** What the file holds of the device. */
  fileType: ProjectFileContent[];
  subcards: { slotId: number; modelId: number }[];
  /** In place of `subcards`, where the device was a virtual one. */
  virtualDeviceSubcards?: { slotId: number; modelId: number }[];
  /** The names of its screens. */
  screens: string[];
}
