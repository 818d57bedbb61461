import { randomUuid } from '../ids/random';
import { StaticCache } from '../instances/staticCache';

const CACHE_KEY = 'SOURCE_ID';
const cache = StaticCache.getInstance().create<string>('global_source_id');

/** Marks the requests of this page load, and so the reports that they cause. A worker is sent the page's. */
export const SOURCE_ID = cache.getItem(CACHE_KEY) || randomUuid();

cache.setItem(CACHE_KEY, SOURCE_ID);
Object.assign(globalThis, { SOURCE_ID });
