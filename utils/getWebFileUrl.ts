import { pathToFileURL } from 'node:url';
import type { PageRequest } from '../core/packagedConfig';
import { getAppRoot, isArchiveEnabled, resolve } from '../core/packagedPath';
import { getStaticResourceOrigin } from './staticResourceServer/index';

/** The address of one of the application's pages, and where its index document lies on disk. */
export function GetWebFileUrl({ fileUrl = [], routerData = '', url = '' }: PageRequest): {
  url: string;
  indexPath: string;
} {
  const indexPath = resolve(getAppRoot(), ...fileUrl);
  if (url) return { url, indexPath };

  const isServed = isArchiveEnabled() || process.env.NODE_ENV === 'production';
  const address = isServed ? getServedUrl(fileUrl) : pathToFileURL(indexPath).href;
  return { url: appendRouterData(address, routerData), indexPath };
}

function getServedUrl(segments: string[]): string {
  const origin = getStaticResourceOrigin();
  if (!origin) throw new Error('本地静态资源服务尚未启动');
  return `${origin}/${segments.map(encodeURIComponent).join('/')}`;
}

/** A history route takes the place of the index document; anything else follows it. */
const appendRouterData = (address: string, routerData: string) =>
  (routerData.startsWith('/') ? address.replace(/\/index\.html$/, '') : address) + routerData;
