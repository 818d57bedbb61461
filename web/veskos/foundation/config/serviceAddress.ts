import { ConfigManage } from './configManage';
import { cfg, type RuntimeConfig } from './configScript';
import { BUILD_RUNTIME } from './runtimeGroups';

type PageAddress = Pick<Location, 'protocol' | 'host'>;

const DEVICE_HTTP_PORT = 19999;
const REPORT_SOCKET_PATH = '/vesko/v1/vexhub/ws';
const PTZ_SOCKET_PATH = '/vesko/v1/vexhub/ptz/video';
const DOTTED_HOST = /https?:\/\/(\d{1,3}(?:\.\d{1,3}){3})\b/;

/** Whether the page was started by the development server, without the shell. */
const isStandaloneDebugging = () => import.meta.env?.DEV === true && !cfg.isDesktopShell;

/** Gives the record for `setConfig` at page start. The page server passes requests and sockets on to the service. */
export function withPageServerAddresses(config: RuntimeConfig, page: PageAddress = location): RuntimeConfig {
  const httpURL = config.servicePrefix ?? '';
  const sockets = `${page.protocol === 'https:' ? 'wss' : 'ws'}://${page.host}${httpURL}`;
  return { ...config, httpURL, wsURL: sockets + REPORT_SOCKET_PATH, wsPTZURL: sockets + PTZ_SOCKET_PATH };
}

/** Gives the address of the device that serves the page, or nothing when the page was reached by a name. */
export function getDeviceHost(): string | undefined {
  const page: Location | undefined = globalThis.location;
  if (page?.hostname === 'localhost' && isStandaloneDebugging() && cfg.debugAutoEnterDeviceIp) {
    return cfg.debugAutoEnterDeviceIp;
  }
  return DOTTED_HOST.exec(page?.href ?? '')?.[1];
}

/** Gives the address of the device service. Empty means the page's own origin. */
export function getHttpBaseUrl(buildRuntime: string = BUILD_RUNTIME): string {
  if (buildRuntime !== 'web') return ConfigManage.getInstance().getConfig().httpURL ?? cfg.httpURL ?? '';
  const host = getDeviceHost();
  if (!host) return '';
  return `http://${host}:${(isStandaloneDebugging() && location.port) || DEVICE_HTTP_PORT}`;
}

/**
 * Gives the address of a picture that the service stores, such as that of a desk key. The page server fetches it. A
 * page without that server has come from the service itself.
 */
export function getServicePictureUrl(path: string): string {
  // The path of a key's picture comes with imported files. It must name a picture, and not a command to the service.
  const names = path.split(/[\\/]/).filter((name) => !['', '.', '..'].includes(name));
  const file = names.map(encodeURIComponent).join('/');
  return cfg.isDesktopShell ? `/service-pictures/${file}` : `${getHttpBaseUrl()}/${file}`;
}
