/** The address and the token with which a request reaches a device. */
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

/** What the request layer needs from the code that knows the devices. That code registers it at start. */
export interface DeviceDirectory {
  /** Gives the device that the page has entered, with its token. */
  getCurrentDevice(): KnownDevice | undefined;
  /** Gives the listed devices, each with its token if it has one. */
  listDevices(): readonly KnownDevice[];
  /** Gives the token of a device, and logs in when there is none yet. The token is empty when the login fails. */
  getDeviceToken(sn: string): Promise<string>;
  /** Removes a token that a device did not accept. */
  dropRefusedToken(token: string): void;
}

const NO_DEVICES: DeviceDirectory = {
  getCurrentDevice: () => undefined,
  listDevices: () => [],
  getDeviceToken: async () => '',
  dropRefusedToken() {},
};

const registered = { ...NO_DEVICES };

export const deviceDirectory: Readonly<DeviceDirectory> = registered;

/** Registers a part of the directory. Gives the function that removes it. */
export function registerDeviceDirectory(part: Partial<DeviceDirectory>): () => void {
  const before = { ...registered };
  Object.assign(registered, part);
  return () => void Object.assign(registered, before);
}

export const findKnownDevice = (sn: string | undefined) => registered.listDevices().find((device) => device.sn === sn);
