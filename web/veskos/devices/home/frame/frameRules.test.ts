import { expect, test } from 'vitest';
import { readSilkscreenKeyOrder } from '../../../device/connectors/silkscreenKeys';
import { DeviceXmlConsumeReader } from '../../../device/utils/xml/readers';
import { ROUTES } from '../../../foundation/config/routes';
import { SubcardOnlineState } from '../../../foundation/enums/cards';
import { DeviceBusinessState, DeviceSeriesType } from '../../../foundation/enums/device';
import { chooseFrameBranch } from './frameBranch';
import { isPageLacking, isRouteBarred, listNavItems, type NavItemConfig, type PageDevice } from './navigation';

const { invalidState, businessFree } = DeviceBusinessState;

test.for([
  [undefined, false, 'no-device'],
  [{ status: invalidState, online: 0 }, true, 'invalid-state'],
  [{ status: businessFree, online: 0 }, true, 'virtual-device-starting'],
  [{ status: businessFree, online: 1 }, true, 'content'],
  [{ status: businessFree, online: 0 }, false, 'content'],
] as const)('%o, virtual: %s, shows %s', ([device, isVirtual, branch]) => {
  expect(chooseFrameBranch(device, isVirtual)).toBe(branch);
});

const look = { localeKey: 'common-nav-devices', icon: 'icon-shebeiicon' } as const;
const ITEMS: NavItemConfig[] = [
  { ...look, key: '/device' },
  { ...look, key: '/screen', serieal: [DeviceSeriesType.Fyrn3] },
  { ...look, key: '/editor', runtime: ['pc'] },
  { ...look, key: '/mvr', judgeXml: (description) => description.supports('Features.MVR') },
];
const CONSOLE_ITEM: NavItemConfig = { ...look, key: '/device-setting', runtime: ['orlan'] };
const withMvr = new DeviceXmlConsumeReader({
  'deviceconfig/device/feature.xml': { Device: { Features: { MVR: { Support: 1 } } } },
});

const MATRIX: NavItemConfig = { ...ITEMS[3], ...look, key: '/audio-matrix' };
const switcher = { seriesType: DeviceSeriesType.Fyrn3, description: withMvr };
const other = { seriesType: DeviceSeriesType.Yorv, description: new DeviceXmlConsumeReader({}) };
const unread = { seriesType: DeviceSeriesType.Fyrn3, description: undefined };

test.for<[PageDevice[], PageDevice | undefined, string, string]>([
  [[], undefined, 'pc', '/device'],
  [[], undefined, 'orlan', '/device /device-setting'],
  [[switcher], undefined, 'pc', '/device /screen /editor /mvr'],
  [[switcher], switcher, 'pc', '/device /screen /editor /mvr /audio-matrix'],
  // Only a page about one device goes by the device that was clicked last.
  [[switcher, other], other, 'pc', '/device /screen /editor /mvr'],
  [[other], other, 'web', '/device'],
  [[{ ...switcher, isConverter: true }], undefined, 'pc', '/device'],
  [[unread], unread, 'pc', '/device /screen /editor'],
])('the navigation offers what the devices of the project have (%#)', ([devices, entered, runtime, routes]) => {
  const items = [...ITEMS, MATRIX, CONSOLE_ITEM];
  expect(listNavItems(items, { devices, entered }, runtime).map(({ key }) => key)).toEqual(routes.split(' '));
});

test.for<[PageDevice[], string, string]>([
  [[other], 'pc', '/screen /mvr'],
  [[other, switcher], 'web', '/editor'],
  [[other, unread], 'pc', ''],
  [[], 'web', '/editor'],
])('only a page that is certainly not there is left (%#)', ([devices, runtime, routes]) => {
  const lacking = ITEMS.filter((item) => isPageLacking(item, { devices }, runtime));
  expect(lacking.map(({ key }) => key).join(' ')).toBe(routes);
});

test('a card that its device does not support bars the pages that operate it, unless there is another device', () => {
  const withCard = (online: SubcardOnlineState) => ({
    ...switcher,
    cards: [{ online: SubcardOnlineState.online }, { online }],
  });
  const barred = withCard(SubcardOnlineState.notSupported);
  const listBarred = (...devices: PageDevice[]) =>
    Object.values(ROUTES).filter((route) => isRouteBarred(route, devices));
  expect(listBarred(barred)).toEqual(['/screen', '/editor', '/mvr', '/scense']);
  expect(listBarred(withCard(SubcardOnlineState.pullOut))).toEqual([]);
  expect(listBarred(barred, switcher)).toEqual([]);
});

test('the printed keys come in their order, without the empty ones', () => {
  const Key = [{ Slot: 1, Connector: 0, Order: 10 }, '', { Slot: 0, Connector: 3, Order: 2 }];
  const printed = new DeviceXmlConsumeReader({ 'deviceconfig/device/silkscreen.xml': { Device: { Keys: { Key } } } });
  expect(readSilkscreenKeyOrder(printed)).toEqual([
    { slot: 0, connector: 3, order: 2 },
    { slot: 1, connector: 0, order: 10 },
  ]);
  expect(readSilkscreenKeyOrder(withMvr)).toEqual([]);
});
