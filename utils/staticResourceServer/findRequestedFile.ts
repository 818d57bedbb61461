// Finds the file for a request. All paths here are below the served root: they begin with "/", their only separator.
import { realpath, stat } from 'node:fs/promises';
import { join, posix } from 'node:path';
import { isInside } from '../../core/tool/isInside';

/** The route names of the console page. */
export const RouterPath = ['engineering', 'switcher', 'twoinone', 'splicer', 'distribute', 'corvale'];

export const ENTRY_ROUTE_MAP = new Map([
  ['companion-console', 'companion-manage'],
  ['virtual-console', 'virtual-console'],
  ['login', 'production'],
]);

const CONSOLE_APP = '/web/veskos';
const ASSET_FOLDERS = ['/static/', '/assets/', '/sprite-pack/'];
const APP_PREFIX = /^\/web\/[^/]+/i;
const SERVED_FOLDERS = ['web', 'static'];

/** Finds the file that answers a request, if there is one. */
export async function findRequestedFile(rootPath: string, target: string, referer = ''): Promise<string | undefined> {
  const path = resolveRequestFilePath(target, referer);
  if (!path) return undefined;
  const candidates = hasExtension(path)
    ? [...resolveSharedEntryConfigPath(path), ...resolveVeskosRoutedAssetPath(path)]
    : resolveSpaFallbackPath(path, referer);
  for (const candidate of [path, ...candidates]) if (await isServedFile(rootPath, candidate)) return candidate;
  return undefined;
}

/** Whether a file may be served. The root also holds the shell's scripts, and links, so only two folders are served. */
async function isServedFile(rootPath: string, path: string): Promise<boolean> {
  try {
    const [root, file] = await Promise.all([realpath(rootPath), realpath(join(rootPath, path))]);
    return SERVED_FOLDERS.some((folder) => isInside(join(root, folder), file)) && (await stat(file)).isFile();
  } catch {
    return false;
  }
}

const hasExtension = (path: string) => /\.[^/]+$/.test(path.slice(path.lastIndexOf('/')));
const segmentsOf = (path: string) => path.split('/').filter(Boolean);

function resolveRequestFilePath(target: string, referer: string): string | undefined {
  let path: string;
  try {
    path = decodeURIComponent(new URL(target, 'http://127.0.0.1').pathname).replaceAll('\\', '/');
  } catch {
    return undefined;
  }
  // The address parser has resolved every plain "..", so one that is left was hidden by an escape.
  if (segmentsOf(path).includes('..')) return undefined;
  return posix.normalize(normalizeWebResourcePathname(normalizeBundledAssetPathname(addAppOfReferer(path, referer))));
}

/** Old builds of standalone apps ask for their assets from the root. */
function addAppOfReferer(path: string, referer: string): string {
  const app = /(?:^|\/)web\/([^/?#]+)/.exec(referer)?.[1]?.toLowerCase();
  const isAsset = path === '/config.js' || ASSET_FOLDERS.some((folder) => path.startsWith(folder));
  return app && app !== 'veskos' && isAsset ? `/web/${app}${path}` : path;
}

/** Leaves out whatever route stands between the app and its asset folder. */
function normalizeBundledAssetPathname(path: string): string {
  const prefix = APP_PREFIX.exec(path)?.[0] ?? '';
  const rest = path.slice(prefix.length);
  const folder = ASSET_FOLDERS.find((candidate) => rest.includes(candidate));
  return folder ? prefix + rest.slice(rest.indexOf(folder)) : path;
}

function normalizeWebResourcePathname(requested: string): string {
  const first = requested.split('/')[1] ?? '';
  const isRoute = RouterPath.includes(first) && (!posix.extname(requested) || requested.includes('/config/uiFeature'));
  const path = isRoute ? requested.slice(first.length + 1) : requested;

  if (path.startsWith('/shell-static/')) return path.replace('/shell-static/', '/static/');
  if (APP_PREFIX.test(path)) return path;
  return path === '/web' || path === '/web/' ? `${CONSOLE_APP}/index.html` : CONSOLE_APP + path;
}

/** The entry pages share the console's configuration script. */
const resolveSharedEntryConfigPath = (path: string) =>
  /^\/web\/veskos\/entry\/[^/]+\/config\.js$/i.test(path) ? [`${CONSOLE_APP}/config.js`] : [];

/** A page on a history route asks for its assets below that route. */
function resolveVeskosRoutedAssetPath(path: string): string[] {
  if (!path.toLowerCase().startsWith(`${CONSOLE_APP}/`)) return [];
  const segments = segmentsOf(path.slice(CONSOLE_APP.length));
  return segments.slice(1).map((_, index) => [CONSOLE_APP, ...segments.slice(index + 1)].join('/'));
}

function resolveSpaFallbackPath(path: string, referer: string): string[] {
  const entries = [
    /^\/web\/veskos\/entry\/([^/]+)/i.exec(path)?.[1],
    /(?:^|\/)web\/veskos\/entry\/([^/?#]+)/.exec(referer)?.[1],
    segmentsOf(path)
      .map((segment) => ENTRY_ROUTE_MAP.get(segment))
      .find(Boolean),
  ];
  const folders = [
    ...entries.map((name) => name && `${CONSOLE_APP}/entry/${name}`),
    APP_PREFIX.exec(path)?.[0],
    CONSOLE_APP,
  ];
  return folders.filter(Boolean).map((folder) => `${folder}/index.html`);
}
