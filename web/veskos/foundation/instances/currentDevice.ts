/** How a request reaches a device. */
export interface DeviceRequestHeaders {
  ip?: string;
  port?: number | string;
  token?: string;
  protocol?: string;
}

export interface KnownDevice extends DeviceRequestHeaders {
  sn: string;
  deviceName?: string;
  modelId?: number;
  projectInfo?: { identify: string };
}

/** What the request layer must know of the floors above it. They register their part at start. */
export interface DeviceDirectory {
  /** The device that the page has entered, with its token. */
  getCurrentDevice(): KnownDevice | undefined;
  /** The listed devices, each with its token where it has one. */
  listDevices(): readonly KnownDevice[];
  /** Logs in when there is no token yet. Empty when that fails. */
  getDeviceToken(sn: string): Promise<string>;
  /** A device did not accept this token. */
  dropRefusedToken(token: string): void;
  getScreenDeviceSn(screenGuid: string): string | undefined;
}

const NO_DEVICES: DeviceDirectory = {
  getCurrentDevice: () => undefined,
  listDevices: () => [],
  getDeviceToken: async () => '',
  dropRefusedToken() {},
  getScreenDeviceSn: () => undefined,
};

const registered = { ...NO_DEVICES };

export const deviceDirectory: Readonly<DeviceDirectory> = registered;

/** Gives the function that takes the registration back. */
export function registerDeviceDirectory(part: Partial<DeviceDirectory>): () => void {
  const before = { ...registered };
  Object.assign(registered, part);
  return () => void Object.assign(registered, before);
}

export const findKnownDevice = (sn: string | undefined) => registered.listDevices().find((device) => device.sn === sn);
