import { basename, extname } from 'node:path';

export const ONE_YEAR_SECONDS = 31536000;

export const MIME_TYPES: Record<string, string> = {
  aac: 'audio/aac',
  avif: 'image/avif',
  css: 'text/css; charset=utf-8',
  gif: 'image/gif',
  html: 'text/html; charset=utf-8',
  ico: 'image/x-icon',
  jpeg: 'image/jpeg',
  jpg: 'image/jpeg',
  js: 'text/javascript; charset=utf-8',
  json: 'application/json; charset=utf-8',
  mjs: 'text/javascript; charset=utf-8',
  mp4: 'video/mp4',
  ogg: 'audio/ogg',
  otf: 'font/otf',
  png: 'image/png',
  svg: 'image/svg+xml; charset=utf-8',
  ttf: 'font/ttf',
  txt: 'text/plain; charset=utf-8',
  wasm: 'application/wasm',
  webm: 'video/webm',
  webp: 'image/webp',
  woff: 'font/woff',
  woff2: 'font/woff2',
};

export const LONG_CACHE_EXTENSIONS = Object.keys(MIME_TYPES).filter(
  (name) => !['aac', 'html', 'json', 'txt'].includes(name),
);

/** Names with a hash. Plain names of seven letters pass too: no harm, since each start empties the cache. */
export const HASHED_FILENAME_RE = new RegExp(`(?:^|[.-])[\\w-]{7,}\\.(?:${LONG_CACHE_EXTENSIONS.join('|')})$`);

export const isHashedAsset = (path: string) => HASHED_FILENAME_RE.test(basename(path));

export function getContentType(path: string): string {
  const extension = extname(path).slice(1).toLowerCase();
  return (Object.hasOwn(MIME_TYPES, extension) && MIME_TYPES[extension]) || 'application/octet-stream';
}

const isRuntimeConfig = (path: string) => /\/config\.(json|js)$|\/(runtime|category|config)\//i.test(path);

/** How long a file may be cached, by its path below the root. */
export const getCacheControl = (path: string) =>
  isHashedAsset(path) && !isRuntimeConfig(path) ? `public, max-age=${ONE_YEAR_SECONDS}, immutable` : 'no-cache';
