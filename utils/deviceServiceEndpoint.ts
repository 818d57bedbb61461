import http from 'node:http';
import https from 'node:https';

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
