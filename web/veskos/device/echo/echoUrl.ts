import { DeviceType } from '../../foundation/enums/device';
import type { DeviceRecord } from '../../foundation/types/device';

const DEFAULT_PORT = 8088;

type Address = Pick<DeviceRecord, 'ip' | 'port' | 'protocol' | 'type'>;

/**
 * Gives the whole address of a stream. Devices may give it whole, as a port with a path, or as a path alone. Those that
 * are listed here give only whole ones, and nobody knows where another would lead.
 */
export function getEchoUrlByIp(url: string, { ip, port, protocol, type }: Address): string | undefined {
  if (/^wss?:\/\//.test(url)) return url;
  if (type === DeviceType.controlMerge) return undefined;
  const portAndPath = url.includes(':') ? url.split(':').at(-1) : `${port || DEFAULT_PORT}${url}`;
  return `${protocol === 'https' ? 'wss' : 'ws'}://${ip}:${portAndPath}`;
}

/** Whether a device is found at another address than before. It may list the same streams, which have moved with it. */
export const hasMoved = (device: Address, old: Address): boolean =>
  device.ip !== old.ip || device.port !== old.port || device.protocol !== old.protocol;
