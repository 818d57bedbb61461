/*
 * Checks which map service each language gets from a configuration, and what the document built
 * for the frame lets through.
 */
import { expect, test } from 'vitest';
import { ConfigManage } from '../../foundation/config/runtimeConfig';
import { LocaleId } from '../../foundation/messages/localeId';
import { buildMapDocument, findMapService } from './mapService';

const [bing, baidu] = ['https://maps.example/control.js', 'https://karte.example/api.js'];

test.for([
  [{}, undefined, undefined],
  [{ bing, baidu }, 'bing', 'baidu'],
  [{ baidu }, 'baidu', 'baidu'],
  [{ bing }, 'bing', 'bing'],
  [{ bing: 'no address' }, undefined, undefined],
] as const)('with %o English has the map %s and Chinese the map %s', ([map, english, chinese]) => {
  // The configuration is a shared instance, so each case sets its own before looking anything up.
  ConfigManage.getInstance().setConfig({ map });
  expect([LocaleId.enUS, LocaleId.zhCN].map((locale) => findMapService(locale)?.service)).toEqual([english, chinese]);
});

test('the frame of a map reaches the configured servers alone, and a key cannot end its script', () => {
  const key = '</script><script>alert()';
  const page = buildMapDocument({ service: 'bing', address: bing, key, hosts: ['https://tiles.example'] });
  // Of the script's address only the origin remains, without /control.js.
  expect(page).toContain('connect-src https://maps.example https://tiles.example;');
  expect(page).toContain("default-src 'none'");
  expect(page.match(/<\/script>/g)).toHaveLength(1);
});
