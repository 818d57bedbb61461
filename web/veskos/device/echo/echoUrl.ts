import { DeviceType } from '../../foundation/enums/device';
import type { DeviceRecord } from '../../foundation/types/device';

const DEFAULT_PORT = 8088;

/**
 * A stream's address may be whole, a port with a path, or a path alone. These devices give only whole ones, and nobody
 * knows where another would lead.
 */
export function getEchoUrlByIp(
  url: string,
  { ip, port, protocol, type }: Pick<DeviceRecord, 'ip' | 'port' | 'protocol' | 'type'>,
): string | undefined {
  if (/^wss?:\/\//.test(url)) return url;
  if (type === DeviceType.controlMerge) return undefined;
  const portAndPath = url.includes(':') ? url.split(':').at(-1) : `${port || DEFAULT_PORT}${url}`;
  return `${protocol === 'https' ? 'wss' : 'ws'}://${ip}:${portAndPath}`;
}
