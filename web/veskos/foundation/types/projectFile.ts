import type { ProjectFileContent } from '../enums/projectFiles';

/** The description of a project file, which the operator sees before the import. */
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
  /** The parts of the device that the file contains. */
  fileType: ProjectFileContent[];
  subcards: { slotId: number; modelId: number }[];
  /** The cards of a virtual device, which replace `subcards`. */
  virtualDeviceSubcards?: { slotId: number; modelId: number }[];
  /** The names of the device's screens. */
  screens: string[];
}
