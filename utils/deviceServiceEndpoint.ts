import http from 'node:http';
import https from 'node:https';
import { posix } from 'node:path';

/** Whether an address is that of a device service, whose home-made certificate is trusted. No other one is. */
export function isDeviceServiceEndpoint(url: string | URL): boolean {
  if (!URL.canParse(url)) return false;
  const { hostname, port } = new URL(url);
  return hostname === '127.0.0.1' || port === '19998';
}

/** Opens a request of the shell. Every request that the shell sends goes through here, for the certificate rule. */
export function openRequest(url: URL, options: http.RequestOptions): http.ClientRequest {
  if (url.protocol !== 'https:') return http.request(url, options);
  return https.request(url, { ...options, rejectUnauthorized: !isDeviceServiceEndpoint(url) });
}

/**
 * Whether an address is that of a command to a device service, and not of a file. The service takes the shell's requests
 * for the console's own, so the shell must not fetch any such address that a device has named. Files lie below the same
 * path, but no command has an extension, as they do.
 */
export function isServiceCommand(address: string): boolean {
  try {
    // A server may decode a path before it resolves the "..", which an address parser does not.
    const path = posix.normalize(decodeURIComponent(new URL(address).pathname));
    return path.startsWith('/vesko/') && posix.extname(path).length < 2;
  } catch {
    return true;
  }
}
