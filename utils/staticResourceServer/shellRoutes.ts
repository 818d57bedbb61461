import type { RouteAnswer } from './messages';

/** The beginning of every address below which the shell itself answers. */
export const SHELL_PREFIX = '/shell/';

/** Finds what a page asks for by what follows the route's prefix. Without an answer there is no such thing. */
export type ShellRoute = (rest: string) => Promise<RouteAnswer | undefined>;

const routes = new Map<string, ShellRoute>();

/** Leaves the addresses below this prefix to the shell from now on. */
export function serveRoute(prefix: `${typeof SHELL_PREFIX}${string}`, route: ShellRoute): void {
  routes.set(prefix, route);
}

export async function answerRoute(target: string): Promise<RouteAnswer | undefined> {
  for (const [prefix, route] of routes) {
    if (target.startsWith(prefix)) return route(target.slice(prefix.length)).catch(() => undefined);
  }
  return undefined;
}
