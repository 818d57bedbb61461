// The configuration of the page. Every console page evaluates this module first, for the globals `cfg` and `pellor`.

export interface RuntimeConfig {
  /** Where the page runs: "pc", "web" or the name of a hardware console. */
  runtime: string;
  isTouch: boolean;
  isDesktopShell: boolean;
  brand: string;
  /** The name of the software, which selects the edition. */
  name: string;
  /** The brand word inside tip texts. */
  tipsBrand: string;
  /** Whether the page works against the local device service. */
  isVexhub: boolean;
  /** The address of the device service. Empty means the page's own origin. */
  httpURL: string;
  /** What the page server wants before the addresses of services, from a page in a tab. */
  servicePrefix?: string;
  wsURL: string;
  wsPTZURL: string;
  copyRight: string[];
  softwareName: string;
  website: string;
  version: string;
  buildVersion: string;
  /** The version of the second brand's console. */
  tfVersion: string;
  /** The short codes of the languages on offer: "us", "zh", "zh-Hant", "ko". */
  supportLang: string[];
  app: string;
  /** The address of the device that the page enters when it runs by itself on a development machine. */
  debugAutoEnterDeviceIp: string;
  /** The account of a device in its factory state. The password is Base64 text, and comes from the shell alone. */
  defaultLogin: { username: string; password: string };
  /** The lowest version of the device service that the console accepts. */
  minServerVersion?: string;
  /** The addresses of the scripts of external map services, the key for them, and further servers that they need. */
  map?: { bing?: string; baidu?: string; key?: string; hosts?: string[] };
  /** The address where the factory's test tool signs in and hands in its results, if the factory has such a system. */
  factorySystemURL: string;
  /** The first port for the virtual devices of this console. */
  virtualDevicePort: number;
  /** The port on which the companion program shows its page, on this computer and on the devices. */
  companionPort: number;
  /** The port on which the keyboard view meets the companion program. */
  relayPort: number;
  /** The name of the console's folder among the data that all programs of the computer share. */
  productName: string;
}

const defaultCfg: RuntimeConfig = {
  runtime: 'pc',
  isTouch: false,
  isDesktopShell: false,
  brand: 'Tintaro',
  name: 'tintaflux',
  tipsBrand: 'TINTARO',
  isVexhub: true,
  httpURL: '',
  wsURL: 'ws://127.0.0.1:19999/vesko/v1/vexhub/ws',
  wsPTZURL: 'wss://127.0.0.1:19998/vesko/v1/vexhub/ptz/video',
  copyRight: ['Vesko control console', 'Copyright © Tintaro.', 'All rights reserved.'],
  softwareName: 'Vesko',
  website: 'https://www.example.com',
  version: 'V3.0.0',
  buildVersion: 'V3.0.0',
  tfVersion: '',
  supportLang: ['us', 'zh', 'zh-Hant'],
  app: '',
  debugAutoEnterDeviceIp: '127.0.0.1',
  defaultLogin: { username: 'admin', password: '' },
  factorySystemURL: '',
  virtualDevicePort: 30_000,
  companionPort: 8000,
  relayPort: 9999,
  productName: 'Vesko',
};

const backCfg = (globalThis as { desktopBridge?: Window['desktopBridge'] }).desktopBridge?.config;

/**
 * The configuration of the page. A key of the shell's record replaces the whole default value. Workers cannot ask the
 * shell, so the page sends them its record.
 */
export const cfg: RuntimeConfig = { ...defaultCfg, ...backCfg };

Object.assign(globalThis, { cfg, pellor: { currentDevice: {} } });
