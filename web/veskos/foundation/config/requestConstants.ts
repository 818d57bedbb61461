/** Services other than that of the devices, such as the on-screen keyboard's, are reached through the page server. */
export const PAGE_SERVER_BASE_URL = '';

// Time-outs in milliseconds.
export const DEFAULT_REQUEST_TIMEOUT = 3000;
export const LONG_REQUEST_TIMEOUT = 60_000;
/** Also of every request for a device's configuration file. */
export const TIMING_CHECK_TIMEOUT = 15_000;

/** A time-out of a request whose address contains one of these is not logged. */
export const TIMEOUT_LOG_EXEMPT_URLS: readonly string[] = ['system/auth/login', 'vexhub/device/upgrade'];

/** A time-out of a request whose address contains one of these is told to the operator, if at all, but not logged. */
export const SILENT_FAILURE_URLS: readonly string[] = ['vexhub/video-station/system/config-file'];

/** Virtual devices run on this computer, whatever address they show. */
export const VIRTUAL_DEVICE_HOST = '127.0.0.1';

/** Carries the configuration's `runtime`. */
export const CLIENT_TYPE_HEADER = 'X-Client-Type';

/** The header `seq` of a request that creates something on a key of the desk. */
export const CONSOLE_CREATE_SEQ = 999_999_999;
