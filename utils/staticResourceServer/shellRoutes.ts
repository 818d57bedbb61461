import type { ServerResponse } from 'node:http';

/** Answers a request for what comes after the prefix of its route. It must not fail. */
export type ShellRoute = (rest: string, response: ServerResponse) => void;

const routes = new Map<string, ShellRoute>();

/** From now on the page server leaves the addresses below this prefix to the shell. */
export function serveRoute(prefix: string, route: ShellRoute): void {
  routes.set(prefix, route);
}

export function findShellRoute(target = ''): ((response: ServerResponse) => void) | undefined {
  for (const [prefix, route] of routes) {
    if (target.startsWith(prefix)) return (response) => route(target.slice(prefix.length), response);
  }
  return undefined;
}
