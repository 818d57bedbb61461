import { getHomeRoute } from '../config/routes';
import { createAtom } from './atom';

/** The path of the page on display, such as "/device". Only the router writes it. */
export const currentRouteAtom = createAtom('current-route', '/device');

/** The pages that led to the one on display, which is the last. Each is listed once, so that Back always leads home. */
let trail: readonly string[] = [];

/** Sets the page on display. Only the router calls it. */
export function showRoute(path: string): void {
  const known = trail.indexOf(path);
  trail = [...(known < 0 ? trail : trail.slice(0, known)), path];
  currentRouteAtom.set(path);
}

/**
 * Goes back to the page from which this one was opened, or home. The history of the browser cannot tell which page that
 * was, because pages replace each other in it.
 */
export function mainLayoutBack(navigate: (path: string, options: { replace: true }) => unknown): void {
  void navigate(trail.at(-2) ?? getHomeRoute(), { replace: true });
}
