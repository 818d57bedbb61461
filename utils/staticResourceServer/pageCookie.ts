import type { IncomingMessage, ServerResponse } from 'node:http';
import type { PageCookie } from '../../platform/index';

export const OPENING_PATH = '/open/';
/** The longest time that a browser keeps a cookie. */
const COOKIE_SECONDS = 400 * 24 * 3600;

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
