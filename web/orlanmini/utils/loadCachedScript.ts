import { loadScript } from '../../kit/controls/iconFont/loadScript';

const loads = new Map<string, Promise<void>>();

/**
 * Runs a script from elsewhere in the page, once for each address. A script can reach all that the page can, and
 * through it this computer. So it must come by https from one of the hosts that the caller trusts.
 */
export function loadCachedScript(url: string, trustedHosts: readonly string[]): Promise<void> {
  const known = loads.get(url);
  if (known) return known;

  const address = url.startsWith('http') ? url : `https:${url}`;
  const { protocol, host } = URL.parse(address) ?? {};
  if (protocol !== 'https:' || !host || !trustedHosts.includes(host)) {
    return Promise.reject(new Error(`The page runs no script from ${address}.`));
  }

  const load = loadScript(address);
  loads.set(url, load);
  // A failed load is forgotten, so that the next call tries again.
  load.catch(() => loads.delete(url));
  return load;
}
