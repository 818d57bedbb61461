import { randomUuid } from '../ids/random';
import { StaticCache } from '../instances/staticCache';

const CACHE_KEY = 'SOURCE_ID';
const cache = StaticCache.getInstance().create<string>('global_source_id');

/** The id of this page load, which marks its requests and the reports that they cause. Workers get the page's id. */
export const SOURCE_ID = cache.getItem(CACHE_KEY) || randomUuid();

cache.setItem(CACHE_KEY, SOURCE_ID);
Object.assign(globalThis, { SOURCE_ID });
