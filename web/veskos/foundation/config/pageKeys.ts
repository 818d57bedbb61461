import { LocaleId } from '../messages/localeId';
import { cfg } from './configScript';

/** The languages on offer. Each is named in itself, so that anyone can find their own. */
export const SUPPORTED_LANGUAGES = [
  { key: LocaleId.enUS, language: 'English' },
  { key: LocaleId.koKR, language: '한국어' },
  { key: LocaleId.zhCN, language: '中文' },
  { key: LocaleId.zhTW, language: '繁體中文' },
] as const;

export const THEME_OPTIONS = [
  { key: 'dark', name: '暗黑' },
  { key: 'light', name: '浅亮' },
] as const;

/** The account with which the page logs in to a device. The password is Base64 text, as it travels. */
export const DEFAULT_LOGIN = cfg.defaultLogin;
export const DEFAULT_USER_NAME = DEFAULT_LOGIN.username;

export { DEFAULT_NODE_ID } from './defaultNodeId';

// The keys under which views file what they share.

export const TOKEN_KEY = 'Token';
export const SOCKET_URL_KEY = 'socketUrl';
export const CLICKED_DEVICE_KEY = 'clickedDevice';
export const DEVICE_STATUS_KEY = 'deviceStatus';
export const DEVICE_SUB_STATUS_KEY = 'deviceSubStatus';
export const OFFLINE_TIME_KEY = 'offlineTime';
export const MVR_GRID_DATA_KEY = 'MVRGridData';

/** The folder of the page's own address, or the root where there is no page. */
export const PAGE_BASE_PATH = globalThis.location?.pathname.replace('index.html', '') ?? '/';

/** The application names of the two ageing test tools. */
export const PRODUCTION_APP_NAME = 'production';
export const PRODUCTION_BOARD_APP_NAME = 'production-board';
