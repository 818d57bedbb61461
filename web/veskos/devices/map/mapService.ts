import { ConfigManage } from '../../foundation/config/runtimeConfig';
import { LocaleId } from '../../foundation/messages/localeId';
import frameScript from './mapFrame.js?raw';

export interface MapService {
  service: 'bing' | 'baidu';
  /** The address of the service's script. */
  address: string;
  key: string;
  /** The other servers from which the map fetches pictures and places. */
  hosts: readonly string[];
}

/**
 * Finds the map of the operator's language, or the other one where only that is configured. By default there is none.
 */
export function findMapService(locale: string): MapService | undefined {
  const { bing, baidu, key = '', hosts = [] } = ConfigManage.getCfg()?.map ?? {};
  const wanted = locale === LocaleId.zhCN ? 'baidu' : 'bing';
  const service = { bing, baidu }[wanted] ? wanted : wanted === 'bing' ? 'baidu' : 'bing';
  const address = service === 'bing' ? bing : baidu;
  return address && URL.canParse(address) ? { service, address, key, hosts } : undefined;
}

/**
 * Builds the document of the frame in which the outside script runs. Its policy names the only servers that the script
 * reaches. Without an origin of its own it passes for a foreign page everywhere, also before the shell and the device
 * service.
 */
export function buildMapDocument({ service, address, key, hosts }: MapService): string {
  const allowed = [new URL(address).origin, ...hosts].join(' ');
  const policy = `default-src 'none'; script-src 'unsafe-inline' 'unsafe-eval' ${allowed}; style-src 'unsafe-inline' ${allowed}; img-src data: ${allowed}; connect-src ${allowed}; font-src ${allowed}`;
  const options = JSON.stringify({ service, address, key, domId: 'map', chooseSpots: true }).replaceAll('<', '\\u003c');
  return `<!doctype html>
<meta charset="utf-8">
<meta http-equiv="Content-Security-Policy" content="${policy.replaceAll('"', '')}">
<style>html, body, #map { width: 100%; height: 100%; margin: 0; background: #fff; }</style>
<div id="map"></div>
<script>const mapOptions = ${options};
${frameScript}</script>`;
}
