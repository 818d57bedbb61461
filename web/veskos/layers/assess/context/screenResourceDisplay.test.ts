import { expect, test } from 'vitest';
import { buildScreenResourceDisplay, buildScreenResourceInfo, normalizeSceneType } from './screenResourceDisplay';

const request = { sn: 'A', guid: 'S', deviceName: 'Stage' };
const getCardName = (_: string, slotId: number) => `Out ${slotId}`;
const card = (slotId: number, usedCount: number, more = {}) => ({ slotId, usedCount, totalCount: 16, ...more });
const screen = (sceneType: unknown, ...subcards: object[]) => ({
  screenGuid: 'S',
  screenId: 1,
  resources: [{ sceneType, subcards }],
});

const show = (output: unknown, fallback?: object[]) => {
  const fallbackScreenResourceData = fallback && buildScreenResourceInfo(request, fallback, getCardName);
  return buildScreenResourceDisplay(
    { ...request, ...(fallbackScreenResourceData && { fallbackScreenResourceData }) },
    buildScreenResourceInfo(request, output, getCardName),
    getCardName,
  );
};
const cardsOf = (side: ReturnType<typeof show>['pgm']) =>
  side?.deviceRes.flatMap(({ subCardsData }) => subCardsData.map(({ slotName, usedCount }) => [slotName, usedCount]));

test.for([
  ['of the device', [{ sn: ' A ', resourceLayerInfo: [screen(2, card(7, 3), card(6, 1), card(7, 9))] }]],
  [
    'in text within records',
    { data: { data: JSON.stringify([{ resourceLayerInfo: [screen('main', card(6, 1), card(7, 3))] }]) } },
  ],
  ['in a list of screens', { list: [], data: [screen('2', card(6, 1), card(7, 3))] }],
  ['of the regions alone', { code: 0, data: [{ sceneType: 'PGM', subcards: [card(6, 1), card(7, 3)] }] }],
])('the figures %s are found, each card once and in order', ([, output]) => {
  const shown = show(output);
  expect([cardsOf(shown.pgm), shown.pgm?.label]).toEqual([
    [
      ['Out 6', 1],
      ['Out 7', 3],
    ],
    'Invalid',
  ]);
});

test('where the plug-in has nothing, or counts no preview, the reported figures are shown', () => {
  const both = (pgm: number, pvw: number) => [
    { resourceLayerInfo: [screen(2, card(6, pgm, { capacityMode: 2 })), screen(4, card(6, pvw))] },
  ];
  expect(show(both(0, 0), both(5, 5))).toMatchObject({ source: 'mixed', pgm: { label: '4K' } });
  expect([cardsOf(show(both(0, 0), both(5, 5)).pgm), cardsOf(show(both(0, 0), both(5, 5)).pvw)]).toEqual([
    [['Out 6', 0]],
    [['Out 6', 5]],
  ]);
  expect(show([{ sn: 'B', resourceLayerInfo: [screen(2, card(6, 1))] }], both(5, 5)).source).toBe('model');
  expect(show(null)).toEqual({ pgm: undefined, pvw: undefined, source: 'none' });
});

test('regions have numbers and names', () => {
  expect([' preview ', 'Main', '7', '', null, 'x'].map(normalizeSceneType)).toEqual([
    4,
    2,
    7,
    undefined,
    undefined,
    undefined,
  ]);
});
