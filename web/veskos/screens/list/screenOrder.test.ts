/*
 * Checks the operator's screen order against the real screen store and page storage: moves within
 * and across groups, what outlasts a reload, and what reads the order afterwards. The cases write
 * screens as a string of ids, act on them and mostly compare the resulting ids as a string.
 */
import { afterEach, expect, test } from 'vitest';
import { ConfigManage } from '../../foundation/config/runtimeConfig';
import { pageStorage } from '../../foundation/storage/pageStorage';
import type { NormalScreenGroup } from '../../foundation/types/screen';
import type { ScreenListItem } from '../../foundation/types/screenRecord';
import { followControlScreenList } from '../page/controlScreenList';
import { useScreenStore } from '../stores/screenStore';
import {
  getEnabledDeviceScreens,
  moveScreenAcrossGroup,
  moveScreenInList,
  readOrderedScreens,
  restoreScreenOrder,
} from './screenOrder';

/** Lists screens whose ids are these letters. Capitals are super screens. */
const list = (ids: string) =>
  useScreenStore.setState({ screenList: [...ids].map((id) => ({ id, isSuperScreen: id < 'a' }) as ScreenListItem) });
const joinIds = (screens: readonly { id: string }[]) => screens.map(({ id }) => id).join('');
const shown = () => joinIds(readOrderedScreens());

// Both places need clearing, since a move writes the order to the store and to page storage.
afterEach(() => {
  pageStorage.removeItem('screen_order');
  useScreenStore.setState(useScreenStore.getInitialState());
});

// A place outside the group is clamped: 9 puts a behind c, and -1 puts Y before X. The unknown z
// changes nothing.
test.for([
  ['a', 1, 'bacXY'],
  ['c', 0, 'cabXY'],
  ['a', 9, 'bcaXY'],
  ['Y', -1, 'abcYX'],
  ['z', 0, 'abcXY'],
] as const)('moving %s to place %i of its group gives %s, also after a reload', ([id, atIndex, order]) => {
  list('abcXY');
  moveScreenInList({ id, atIndex });
  // With no order left in the store, the result has to come from page storage.
  useScreenStore.setState({ screenOrderData: undefined });
  restoreScreenOrder();
  expect(shown()).toBe(order);
});

// Places count among the other listed rows. For c these are d and e, so place 1 is before e, and
// place 2, past the end, is behind e.
test.for([
  ['e', 1, 'abcedXY'],
  ['c', 1, 'abdceXY'],
  ['c', 2, 'abdecXY'],
  ['d', 0, 'abdceXY'],
] as const)('on a page that lists only c, d and e, moving %s to place %i gives %s', ([id, atIndex, order]) => {
  list('abcdeXY');
  moveScreenInList({ id, atIndex, listed: ['c', 'd', 'e'] });
  expect(shown()).toBe(order);
});

// The groups swap only if the dragged screen is alone in its group and the target is at an edge of
// the other. In abcX the target b is in the middle, and in abXY the dragged a is not alone.
test.for([
  ['abX', 'X', 'a', 'Xab'],
  ['abX', 'X', 'b', 'Xab'],
  ['abcX', 'X', 'b', 'abcX'],
  ['aXY', 'a', 'Y', 'XYa'],
  ['abXY', 'a', 'X', 'abXY'],
  ['ab', 'a', 'b', 'ab'],
] as const)('of %s, %s dropped on %s gives %s, also after a reload', ([ids, id, onto, order]) => {
  list(ids);
  moveScreenAcrossGroup(id, onto);
  restoreScreenOrder();
  expect(shown()).toBe(order);
});

test('the enabled screens of a device come in the order of the list', () => {
  list('abc');
  moveScreenInList({ id: 'c', atIndex: 0 });
  const groups = ['a', 'b', 'c'].map((guid) => {
    const screenInfo = { guid, enable: Number(guid !== 'b') };
    return { guid, deviceList: ['A', 'B'].map((sn) => ({ sn, screenInfo })) } as unknown as NormalScreenGroup;
  });
  expect(getEnabledDeviceScreens(groups, 'B').map(({ sn, guid }) => sn + guid)).toEqual(['Bc', 'Ba']);
  expect(getEnabledDeviceScreens(groups, 'C')).toEqual([]);
});

// The second pass stores n, m, b, a, so b still precedes a when the first project returns. The new
// c has no place and follows them.
test('ordering one project leaves the order of another, and a new screen comes last in its group', () => {
  for (const ids of ['abX', 'mn']) {
    list(ids);
    moveScreenInList({ id: ids.charAt(0), atIndex: 1 });
  }
  list('cabX');
  expect(shown()).toBe('bacX');
});

test.for(['{', 'null', '{"normalOrder":7}'])('the stored order %s is no order', (stored) => {
  pageStorage.setItem('screen_order', stored);
  restoreScreenOrder();
  list('abX');
  expect(shown()).toBe('abX');
});

// On orlanpro three neighbours are shown, shifted inwards at the ends, so h gives fgh. Clicking a
// view keeps the same three.
test.for([
  ['pc', 'e', '', 'e'],
  ['orlanpro', 'e', '', 'def'],
  ['orlanpro', 'a', '', 'abc'],
  ['orlanpro', 'h', '', 'fgh'],
  ['orlanpro', 'e', 'f', 'def'],
  ['orlanpro', 'e', 'd', 'def'],
])('on %s, choosing %s in the list and clicking the view "%s" shows %s', ([runtime, listed, clicked, views]) => {
  ConfigManage.getInstance().setConfig({ runtime });
  const readViews = () => joinIds(useScreenStore.getState().controlScreenList);
  const stop = followControlScreenList();
  list('abcdefgh');
  useScreenStore.setState({ selectedId: listed });
  if (clicked) useScreenStore.setState({ selectedId: clicked, selectedType: 'canvasSelect' });
  expect(readViews()).toBe(views);
  list('');
  expect(readViews()).toBe('');
  stop();
});
