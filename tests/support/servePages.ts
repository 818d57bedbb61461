import { onTestFinished } from 'vitest';
import {
  type PageServerOptions,
  startStaticResourceServer,
  stopStaticResourceServer,
} from '../../utils/staticResourceServer/index';
import { claimRun } from './isolatedRun';

/** The cookie of the console that a test plays. */
export const PAGE_COOKIE = { name: 'console', value: 'key' };

/** Starts a page server until the test ends. It takes requests with these headers for those of its own pages. */
export async function servePages(options: Partial<PageServerOptions> = {}) {
  const port = options.port ?? (await claimRun()).ports.page;
  const logger = { info() {}, warn() {}, error() {} };
  const { origin } = await startStaticResourceServer({ cookie: PAGE_COOKIE, logger, ...options, port });
  onTestFinished(stopStaticResourceServer);
  return { origin, headers: { origin, cookie: `${PAGE_COOKIE.name}=${PAGE_COOKIE.value}` } };
}
