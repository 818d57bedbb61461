// The time-outs of requests, in milliseconds.
export const DEFAULT_REQUEST_TIMEOUT = 3000;
export const LONG_REQUEST_TIMEOUT = 60_000;
/** The time-out of timing checks, and of every request for a device's configuration file. */
export const TIMING_CHECK_TIMEOUT = 15_000;

/** For so long after the answer to a change its report may still come. Then it is taken for lost. */
export const REPORT_GRACE_MS = 1500;

/** Parts of request addresses. A time-out of such a request is not logged. */
export const TIMEOUT_LOG_EXEMPT_URLS: readonly string[] = ['system/auth/login', 'vexhub/device/upgrade'];

/** Parts of request addresses. A time-out of such a request is not logged, but the operator may be told. */
export const SILENT_FAILURE_URLS: readonly string[] = ['vexhub/video-station/system/config-file'];

/** The address of virtual devices. They run on this computer, whatever address they show. */
export const VIRTUAL_DEVICE_HOST = '127.0.0.1';

/** The header that carries the configuration's `runtime`. */
export const CLIENT_TYPE_HEADER = 'X-Client-Type';

/** The header `seq` of a request that creates something on a key of the desk. */
export const CONSOLE_CREATE_SEQ = 999_999_999;
