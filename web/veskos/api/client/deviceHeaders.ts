import { type DeviceRequestHeaders, deviceDirectory, findKnownDevice } from '../../foundation/instances/currentDevice';

export type { DeviceRequestHeaders };

export interface ServiceRequestHeaders {
  ip?: string;
  port?: number | string;
  protocol?: string;
  Authorization?: string;
  authorization?: string;
  /** The number of the request. It comes back in the reports that the request causes. */
  seq?: number | string | null;
  /** The guid of the screen that the request is about. */
  guid?: string;
  modelId?: number;
  Proxy?: number | string;
  PluginType?: number;
  pictureId?: number;
  noSeq?: boolean;
  traceId?: string;
  /** Whether a loading display is wanted. */
  isLoading?: boolean;
  contentType?: string;
  'Content-Type'?: string;
}

/** The headers that address this device. An empty value counts as not set, and is filled from the current device. */
export const deviceHeaders = ({ ip = '', port = '', token = '', protocol = '' }: DeviceRequestHeaders = {}) => ({
  ip,
  port,
  Authorization: token,
  protocol,
});

export function getDeviceRequestHeadersOf({ sn }: { sn: string }): ServiceRequestHeaders | undefined {
  const device = findKnownDevice(sn);
  return device && deviceHeaders(device);
}

/** The headers of the device that holds a screen, or of the named one of several. */
export function resolveScreenExtraReqParams(
  screenGuid: string,
  sn = deviceDirectory.getScreenDeviceSn(screenGuid),
): ServiceRequestHeaders | undefined {
  const device = findKnownDevice(sn);
  return device && { ...deviceHeaders(device), modelId: device.modelId };
}
