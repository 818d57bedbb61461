import type { FileReply } from '../model/command';
import type { ServiceState } from '../model/state';

/** The list of cameras as a file to download. */
export function listCameras({ cameras }: Pick<ServiceState, 'cameras'>): FileReply {
  const lines = cameras.map(({ name, ip, port }) => [name, ip, port].join(','));
  return { bytes: Buffer.from(['name,ip,port', ...lines, ''].join('\r\n')), contentType: 'text/csv; charset=utf-8' };
}
