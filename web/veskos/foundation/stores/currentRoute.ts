import { createAtom } from './atom';

/** The page on display as a plain path, such as "/device". The router writes it; everybody else only reads. */
export const currentRouteAtom = createAtom('current-route', '/device');
