import { getHomeRoute } from '../config/routes';
import { createAtom } from './atom';

/** The page on display as a plain path, such as "/device". The router writes it; everybody else only reads. */
export const currentRouteAtom = createAtom('current-route', '/device');

/** The way that led to the page on display, which is the last. No page is in it twice, so that Back always gets home. */
let trail: readonly string[] = [];

/** For the router alone. */
export function showRoute(path: string): void {
  const known = trail.indexOf(path);
  trail = [...(known < 0 ? trail : trail.slice(0, known)), path];
  currentRouteAtom.set(path);
}

/**
 * Goes back to the page from which this one was opened, or home. Pages replace each other in the history of the browser,
 * which therefore cannot tell.
 */
export function mainLayoutBack(navigate: (path: string, options: { replace: true }) => unknown): void {
  void navigate(trail.at(-2) ?? getHomeRoute(), { replace: true });
}
