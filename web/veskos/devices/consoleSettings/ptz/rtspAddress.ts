export const RTSP_SCHEME = 'rtsp://';

const OCTET = '(?:\\d{1,2}|1\\d{2}|2[0-4]\\d|25[0-5])';

/** A whole stream address, in four parts: scheme, address, port and path. */
export const RTSP_URL_PATTERN = new RegExp(`^(rtsp://)(${OCTET}(?:\\.${OCTET}){3}):(\\d{1,5})(/.*)$`);

interface StreamHost {
  ip: string;
  portStream?: number;
}

/** The least that tells a scheme with a slip of the pen from the name of a host, such as "room.local". */
const SHORTEST_SCHEME = 'rtsp';

/**
 * Makes an address begin with its scheme, however much of that was typed. It is for whole addresses: in the middle of
 * typing, the rest of the scheme would come after the one that was added.
 */
export function normalizeRtspAddress(entered: string): string {
  const text = entered.trim();
  const inLowerCase = text.toLowerCase();
  if (RTSP_SCHEME.startsWith(inLowerCase)) return RTSP_SCHEME;
  let typedLength = RTSP_SCHEME.length;
  while (typedLength > 0 && !inLowerCase.startsWith(RTSP_SCHEME.slice(0, typedLength))) typedLength--;
  return RTSP_SCHEME + text.slice(typedLength < SHORTEST_SCHEME.length ? 0 : typedLength);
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
