/*
 * Pins down the table of key functions by its size, order and groups, then the selection made from
 * it for a model, and last the icon that depends on the brand. The counts are literal, so adding
 * or removing a function means changing them here too.
 */
import { expect, test } from 'vitest';
import { ConsoleKeyCode as Key } from '../../foundation/enums/desk';
import { ConsoleDeviceModel, ConsoleType } from '../../foundation/enums/deskConfig';
import { applyCtrlKeyIcon, getKeyDefinitionsForModel, keyDefinitionTable } from './definitions';

test('the table has every function once, in ascending order, and its groups as they are first met', () => {
  const modes = [...keyDefinitionTable.keys()];
  // Five keys that show objects and 82 functions.
  expect(modes).toHaveLength(87);
  expect(modes).toEqual(modes.toSorted((a, b) => a - b));
  expect([...keyDefinitionTable.values()].filter(({ unsupportChange }) => unsupportChange)).toHaveLength(47);
  expect([...new Set([...keyDefinitionTable.values()].map(({ functionType }) => functionType))]).toEqual([
    ...['screen', 'layer', 'input', 'preset', 'device', 'system-functions', 'layer-edit', 'console-tab-PTZ'],
    ...['time-edit', 'number', 'cue-edit', 'dorazi-control'],
  ]);
});

test('the small console offers its own functions, and every other model all', () => {
  const modes = [...getKeyDefinitionsForModel(ConsoleDeviceModel.orlanmini).keys()];
  // The model's list names 26 functions, and the five object keys pass the filter without being
  // named in it.
  expect(modes).toHaveLength(31);
  expect([modes[5], modes.at(-1)]).toEqual([Key.ftb, Key.SELLAYOUT8]);
  // No model, an empty list and a value without an entry all lead to the full table.
  for (const model of [undefined, ConsoleDeviceModel.skelda, 1 as ConsoleDeviceModel]) {
    expect(getKeyDefinitionsForModel(model).size).toBe(87);
  }
});

test('the SHIFT key shows the sign of its brand', () => {
  const showOn = (consoleType: ConsoleType) => {
    const key = { keyMode: Key.ctrl, icon: keyDefinitionTable.get(Key.ctrl)?.icon };
    applyCtrlKeyIcon(key, consoleType);
    return key.icon;
  };
  expect(showOn(ConsoleType.skeldapro)).toBe('icon-Ctrl_brix');
  expect(showOn(ConsoleType.orlanpro)).toBe('icon-Ctrl_Tintaro');
});
