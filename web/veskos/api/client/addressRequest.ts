import type { DeviceRequestHeaders } from '../../foundation/instances/currentDevice';
import type { Endpoint } from '../contract/endpoint';

/**
 * Makes the headers that address a request. One that names nobody is about the current device, unless a device answers
 * it. Gives nothing when the address is unknown. Ids repeat, so on another device such a request would hit something
 * else.
 */
export function addressRequest(
  { addressee }: Endpoint,
  named: DeviceRequestHeaders | undefined,
  current: DeviceRequestHeaders = {},
) {
  const isKnown = addressee === 'device' ? named?.ip && named.port : !named || named.ip;
  if (!isKnown) return undefined;

  const { ip, port, protocol, token } = named ?? current;
  // A token is sent only to its own device.
  const isCurrent = ip === current.ip && Number(port) === Number(current.port);
  const Authorization = isCurrent ? token || current.token : token;
  return { ip, port, protocol: protocol || current.protocol, Authorization };
}
