/*
 * Exercises the functions that shape desk objects for the keys, pick bindings by area, read stored
 * key looks, title source keys and tell a desk's own reports from others. Each test passes literal
 * data straight in and compares what comes back, so nothing is mocked and the order of the tests
 * does not matter.
 */
import { expect, test } from 'vitest';
import { ConsoleType } from '../../foundation/enums/deskConfig';
import { CommandCategory } from '../../foundation/enums/keyArea';
import { LayerSourceTabLabel as Tab } from '../../foundation/enums/source';
import { formatterFor } from '../../foundation/messages/lookup';
import type { KeyPositionBinding } from '../../foundation/types/deskConfig';
import { filterKeyPositions, toPresetKeyItems, toSignalTypes } from './businessItems';
import { isOwnDeskReport } from './isOwnDeskReport';
import { parseKeyStyles } from './keyStyles';
import { sourceKindTitle } from './sourceKindTitle';

/**
 * Both stand in one path below, where just the first gives way to the new folder, because the
 * pattern has no global flag.
 */
const FOLDERS = ['0f8fad5b-d9cb-469f-a165-70867728950e', '7c9e6679-7425-40de-944b-e07fc1f90ae7'];

test('a preset names each of its devices once', () => {
  const sceneInfoList = ['A', 'B', 'A'].map((sn) => ({ sn }));
  expect(toPresetKeyItems([{ serial: 7, name: 'Opening', sceneInfoList }])).toMatchObject([
    { id: '7', snList: ['A', 'B'] },
  ]);
});

test('the bindings of sources are those of the tab and of the device', () => {
  const bind = (businessDetailType: number, originId: string) =>
    ({ businessType: CommandCategory.input, businessDetailType, originId }) as KeyPositionBinding;
  const bindings = [bind(2, 'A'), bind(2, 'B'), bind(8, 'A'), bind(3, 'A')];
  // Types 2 and 8 count for the input tab and 3 does not, while the second binding drops out by
  // its device, B.
  expect(filterKeyPositions(CommandCategory.input, bindings, Tab.InputSource, 'A')).toEqual([bindings[0], bindings[2]]);
  expect(filterKeyPositions(CommandCategory.custom, bindings, Tab.InputSource, 'A')).toEqual([]);
  expect([toSignalTypes([]), toSignalTypes([Tab.TextOSD]), toSignalTypes([Tab.Gallery])]).toEqual([[3], [3], [305]]);
});

test('the pictures of a key are looked for where this installation keeps them', () => {
  const [first, second] = FOLDERS;
  const text = JSON.stringify({ backgroundImage: `/files/${first}/${second}/a.png` });
  // In a plain replacement string, $& would insert the matched folder, and unescaped quotes would
  // break the JSON text.
  expect(parseKeyStyles(text, 'own "$&" one')).toEqual({ backgroundImage: `/files/own "$&" one/${second}/a.png` });
  expect(parseKeyStyles(text, undefined)).toEqual(JSON.parse(text));
  expect(parseKeyStyles(text.toUpperCase(), 'own')).toEqual(JSON.parse(text.toUpperCase()));
  for (const unreadable of [undefined, '', '{', 'null', '[1]']) expect(parseKeyStyles(unreadable, 'own')).toEqual({});
});

test('a source key names its tab in capitals', () => {
  const title = (tab?: Tab) => sourceKindTitle(tab, formatterFor('en-US'));
  expect([title(), title(Tab.Screen), title(Tab.LogoPicture)]).toEqual(['INPUT', 'SCREEN', 'LOGO']);
});

test.for([
  [ConsoleType.orlanpro, 'MINI', false],
  [ConsoleType.orlanpro, 'A', true],
  [ConsoleType.orlanpro, undefined, true],
  [ConsoleType.orlanmini, 'MINI', true],
  [ConsoleType.orlanmini, undefined, false],
] as const)('to a desk of the type %s a report of %s is its own: %s', ([type, sn, isOwn]) => {
  // The last argument lists the bound small consoles: a large desk turns down their reports but
  // takes those of A or without a serial number.
  expect(isOwnDeskReport(type, { protocolHeader: { sn } }, 'MINI', ['MINI'])).toBe(isOwn);
});
