/*
 * Checks how changes to the look of a key are merged, stored as JSON text and read back, using one
 * key that has no entry in a simulated default layout.
 */
import { expect, test } from 'vitest';
import { createDefaultLayout } from '../../../../simulator/model/desk/defaultLayouts';
import { ConsoleDeviceModel } from '../../foundation/enums/deskConfig';
import type { CustomConfig } from '../../foundation/types/deskConfig';
import type { KeyStyle } from '../../foundation/types/deskKeys';
import { findKeyConfigOnPage, updateKeyAttr } from './keyEdits';
import { getCommonStyleFields, getStyles, updateStyles } from './keyStyle';

const { areaList } = createDefaultLayout(ConsoleDeviceModel.skelda);
const CONFIG = { configID: 5, areaList } as CustomConfig;
/** A key on the second page of the function keys, of which the configuration knows nothing. */
const KEY = { key: 75, areaFixId: 10, keyIndex: 40, pageIndex: 1, keyMode: undefined };

/**
 * Each change works on the configuration that the one before returned, so their order counts.
 * CONFIG itself stays unchanged for the next test.
 */
const dress = (...changes: KeyStyle[]) =>
  changes.reduce((config: CustomConfig, change) => updateStyles(config, KEY, change), CONFIG);

test('a colour takes the place of a picture, a picture that of a colour, and None leaves neither', () => {
  const read = (...changes: KeyStyle[]) => getStyles(dress({ title: 'Doors' }, ...changes), KEY);
  const [colour, picture] = [{ backgroundColor: '#102030' }, { backgroundImage: 'doors.png' }];
  expect(read(colour, picture)).toEqual({ title: 'Doors', ...picture });
  expect(read(picture, colour)).toEqual({ title: 'Doors', ...colour });
  // The empty text overwrites 'doors.png' in the merge and is then dropped as an empty field.
  expect(read(picture, { backgroundImage: '' })).toEqual({ title: 'Doors' });
});

test('a key that the configuration does not name gets an entry with only its look, unless that stays the same', () => {
  // KEY has no keyMode, so addKeyConfig falls back to unbind, the -1 below.
  expect(findKeyConfigOnPage(KEY, dress({ title: 'Doors' }))).toEqual({
    keyCode: 75,
    keyIndex: 40,
    pageIndex: 1,
    keyMode: -1,
    keyStyles: '{"title":"Doors"}',
  });
  // The look is empty before and after, so updateStyles must return the very same object.
  expect(dress({ backgroundImage: '' })).toBe(CONFIG);
});

test('nothing but the look is kept of what a form holds, and nothing of a text that cannot be read', () => {
  expect(getCommonStyleFields({ title: 'Doors', verticalAlgin: 'top', fontSize: '', isOpen: true })).toEqual({
    title: 'Doors',
    verticalAlgin: 'top',
  });
  // The text is written through updateKeyAttr because updateStyles would store valid JSON.
  expect(getStyles(updateKeyAttr(CONFIG, KEY, { keyStyles: 'Doors' }), KEY)).toEqual({});
});
