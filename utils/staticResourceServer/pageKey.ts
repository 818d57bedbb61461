import { createHash, randomBytes } from 'node:crypto';
import { getStore } from '../../core/store';
import type { PageCookie } from '../../platform/index';
import { OPENING_PATH } from './pageCookie';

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

/** The address by which a browser gets the key. */
export const getOpeningAddress = (origin: string) => origin + OPENING_PATH + getPageKey();
