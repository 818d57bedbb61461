/*
 * Checks how the nested resource lists of a screen are turned into card lists per device and into
 * totals. Both tests read the same `SCREEN`, whose device A splits its scenes over two resource
 * entries while device B reports no resources at all.
 */
import { expect, test } from 'vitest';
import { ConfigManage } from '../../foundation/config/runtimeConfig';
import { RegionFlag } from '../../foundation/enums/deviceData';
import { LocaleId } from '../../foundation/messages/localeId';
import { countScreenResources, getSceneSubcardResources, type ResourcesOfScreen } from './screenResources';

const place = (slotId: number, usedCount: number) => ({ slotId, slotName: `OUT ${slotId}`, totalCount: 4, usedCount });
const scene = (sceneType: RegionFlag, ...subcards: ReturnType<typeof place>[]) => ({ sceneType, subcards });
const SCREEN: ResourcesOfScreen = {
  guid: 'A-1',
  deviceList: [
    {
      sn: 'A',
      deviceName: 'Left',
      resourceList: [
        { resources: [scene(RegionFlag.PGM, place(2, 1)), scene(RegionFlag.PVW, place(2, 3))] },
        { resources: [scene(RegionFlag.PGM, place(1, 0))] },
      ],
    },
    { sn: 'B', deviceName: 'Right' },
  ],
};

test('the cards of one scene are listed by slot, device by device', () => {
  // The colon in the label comes from the messages, so the language is set before the label is
  // built.
  ConfigManage.getInstance().setInitLang(LocaleId.enUS);
  const { deviceRes = [], label } = getSceneSubcardResources(SCREEN, RegionFlag.PGM) ?? {};
  expect(label).toBe('OUT 1: 0/4, OUT 2: 1/4');
  expect(deviceRes.map(({ sn, subCardsData }) => [sn, subCardsData.map(({ name }) => name)])).toEqual([
    ['A', ['OUT 1', 'OUT 2']],
    ['B', []],
  ]);
  expect(getSceneSubcardResources(undefined, RegionFlag.PGM)).toBeUndefined();
  expect(getSceneSubcardResources({}, RegionFlag.PGM)).toEqual({ deviceRes: [], label: '' });
});

test('missing screens and lists count as none', () => {
  // Three cards: OUT 2 counts in both PGM and PVW, OUT 1 once in PGM. Screen B-1 has no device
  // list and adds only itself.
  expect(countScreenResources([SCREEN, undefined, { guid: 'B-1' }])).toEqual({
    screenCount: 2,
    guids: ['A-1', 'B-1'],
    deviceCount: 2,
    subcardCount: 3,
  });
});
