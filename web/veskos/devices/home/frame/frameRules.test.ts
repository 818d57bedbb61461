import { expect, test } from 'vitest';
import { readSilkscreenKeyOrder } from '../../../device/connectors/silkscreenKeys';
import { DeviceXmlConsumeReader } from '../../../device/utils/xml/readers';
import { ROUTES } from '../../../foundation/config/routes';
import { SubcardOnlineState } from '../../../foundation/enums/cards';
import { DeviceBusinessState, DeviceSeriesType } from '../../../foundation/enums/device';
import { chooseFrameBranch } from './frameBranch';
import { isPageLacking, isRouteBarred, listNavItems, type NavItemConfig } from './navigation';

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
  { ...look, key: '/mvr', judgeXml: 'Features.MVR' },
];
const CONSOLE_ITEM: NavItemConfig = { ...look, key: '/device-setting', runtime: ['orlan'] };
const withMvr = new DeviceXmlConsumeReader({
  'deviceconfig/device/feature.xml': { Device: { Features: { MVR: { Support: 1 } } } },
});

test.for([
  [undefined, 'pc', '/device'],
  [undefined, 'orlan', '/device /device-setting'],
  [{ seriesType: DeviceSeriesType.Fyrn3, description: withMvr }, 'pc', '/device /screen /editor /mvr'],
  [{ seriesType: DeviceSeriesType.Yorv, description: withMvr }, 'web', '/device /mvr'],
  [{ seriesType: DeviceSeriesType.Fyrn3, description: undefined }, 'pc', '/device /screen /editor'],
] as const)('the navigation offers what device and runtime have (%#)', ([device, runtime, routes]) => {
  expect(listNavItems([...ITEMS, CONSOLE_ITEM], device, runtime).map(({ key }) => key)).toEqual(routes.split(' '));
});

test.for([
  [{ seriesType: DeviceSeriesType.Yorv, description: undefined }, 'pc', '/screen'],
  [{ seriesType: DeviceSeriesType.Fyrn3, description: withMvr, descriptions: [withMvr] }, 'web', '/editor /wall'],
  [{ seriesType: DeviceSeriesType.Fyrn3, description: withMvr, descriptions: [withMvr, undefined] }, 'pc', ''],
  [undefined, 'web', '/editor'],
] as const)('only a page that is certainly not there is left (%#)', ([device, runtime, routes]) => {
  const items = [...ITEMS, { ...look, key: '/wall', judgeProject: () => false }];
  const lacking = items.filter((item) => isPageLacking(item, device, runtime));
  expect(lacking.map(({ key }) => key).join(' ')).toBe(routes);
});

test('one card that the device does not support bars the pages that operate it', () => {
  const barredWith = (online: SubcardOnlineState) =>
    Object.values(ROUTES).filter((route) => isRouteBarred(route, [{ online: SubcardOnlineState.online }, { online }]));
  expect(barredWith(SubcardOnlineState.notSupported)).toEqual(['/screen', '/editor', '/mvr', '/scense']);
  expect(barredWith(SubcardOnlineState.pullOut)).toEqual([]);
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
