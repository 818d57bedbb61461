export const RTSP_SCHEME = 'rtsp://';

const OCTET = '(?:\\d{1,2}|1\\d{2}|2[0-4]\\d|25[0-5])';

/** A whole stream address, in four parts: scheme, address, port and path. */
export const RTSP_URL_PATTERN = new RegExp(`^(rtsp://)(${OCTET}(?:\\.${OCTET}){3}):(\\d{1,5})(/.*)$`);

interface StreamHost {
  ip: string;
  portStream?: number;
}

/** What stands before the address: any scheme, or one with a slip of the pen. Less may begin a name: "room.local". */
const TYPED_SCHEME = /^(\w+:\/\/|rtsp:?\/?)/i;

/**
 * Makes an address begin with its scheme, however much of that was typed. It is for whole addresses: in the middle of
 * typing, the rest of the scheme would come after the one that was added.
 */
export function normalizeRtspAddress(entered: string): string {
  const text = entered.trim();
  return RTSP_SCHEME.startsWith(text.toLowerCase()) ? RTSP_SCHEME : RTSP_SCHEME + text.replace(TYPED_SCHEME, '');
}

/**
 * Puts placeholders in place of the camera's own address and port, so that the stream's address follows when these
 * change.
 */
export function toStreamTemplate(address: string, { ip, portStream }: StreamHost): string {
  const [, scheme, host, port, path] = RTSP_URL_PATTERN.exec(address) ?? [];
  if (!scheme) return address;
  return `${scheme}${host === ip ? '{ip}' : host}:${Number(port) === portStream ? '{port}' : port}${path}`;
}

/** Fills the placeholders. Gives nothing while one of them has no value. A scheme alone is no address. */
export function fillStreamTemplate(template: string, { ip, portStream }: StreamHost): string | undefined {
  if (template === RTSP_SCHEME) return '';
  if (template.includes('{port}') && !portStream) return undefined;
  return template.replaceAll('{ip}', ip).replaceAll('{port}', String(portStream));
}
