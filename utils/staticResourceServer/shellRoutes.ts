import type { ServerResponse } from 'node:http';

/** Answers a request in place of a file. It gets what follows the route's prefix, and must not fail. */
export type ShellRoute = (rest: string, response: ServerResponse) => void;

const routes = new Map<string, ShellRoute>();

/** Leaves the addresses below this prefix to the shell from now on. */
export function serveRoute(prefix: string, route: ShellRoute): void {
  routes.set(prefix, route);
}

export function findShellRoute(target = ''): ((response: ServerResponse) => void) | undefined {
  for (const [prefix, route] of routes) {
    if (target.startsWith(prefix)) return (response) => route(target.slice(prefix.length), response);
  }
  return undefined;
}
