import { LOG_CONFIG } from '../config';

/** Appends to a list that may not grow beyond `limit`. The oldest item makes room. */
export function pushBounded<Item>(list: Item[], item: Item, limit = LOG_CONFIG.BROWSER_LOG_MAX_LENGTH): void {
  if (list.length >= limit) list.shift();
  list.push(item);
}
