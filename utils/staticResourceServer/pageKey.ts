import { createHash, randomBytes } from 'node:crypto';
import type { IncomingMessage, ServerResponse } from 'node:http';
import { getStore } from '../../core/store';
import type { PageCookie } from '../../platform/index';

/** The key to the console's pages, which nobody can guess. The first start makes it, and then it lasts. */
function getPageKey(): string {
  const key = getStore().get('pageKey') ?? randomBytes(24).toString('base64url');
  getStore().set({ pageKey: key });
  return key;
}

/**
 * The cookie by which a browser shows that it has the key. Browsers keep one set of cookies for all ports of a
 * computer, so each key gives a name of its own: otherwise the cookies of two consoles would replace each other.
 */
export function getPageCookie(): PageCookie {
  const value = getPageKey();
  return { name: `console-${createHash('sha256').update(value).digest('hex').slice(0, 8)}`, value };
}

const OPENING_PATH = '/open/';
/** The longest time that a browser keeps a cookie. */
const COOKIE_SECONDS = 400 * 24 * 3600;

/** The address by which a browser gets the key. */
export const getOpeningAddress = (origin: string) => origin + OPENING_PATH + getPageKey();

export const isOpening = ({ url }: IncomingMessage, { value }: PageCookie) => url === OPENING_PATH + value;

/**
 * Gives a browser the key, with a page that moves on by itself. After a redirect the browser would leave the cookie out,
 * because it counts the request as that of the page whose link led here.
 */
export function answerOpening(response: ServerResponse, { name, value }: PageCookie): void {
  const headers = {
    'Cache-Control': 'no-store',
    'Content-Type': 'text/html; charset=utf-8',
    'Referrer-Policy': 'no-referrer',
    'Set-Cookie': `${name}=${value}; Path=/; Max-Age=${COOKIE_SECONDS}; HttpOnly; SameSite=Strict`,
  };
  response.writeHead(200, headers).end('<!doctype html><title>Vesko</title><script>location.replace("/")</script>');
}

export const hasPageCookie = ({ headers }: IncomingMessage, { name, value }: PageCookie) =>
  (headers.cookie ?? '').split('; ').includes(`${name}=${value}`);
