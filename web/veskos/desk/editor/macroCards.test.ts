/*
 * Checks how macro cards are made, reordered, stored with a key and read back, on the default
 * layout of one console model. Functions become cards, the cards are saved into a configuration as
 * bare commands with delays, and reading them back has to find the functions again. The edits
 * return new values, so the tests can share one configuration without an order among them. The
 * last table covers the wording of key events instead.
 */
import { expect, test } from 'vitest';
import { createDefaultLayout } from '../../../../simulator/model/desk/defaultLayouts';
import { FuncCommandCode as Func } from '../../foundation/enums/commands';
import { ConsoleFunctionType as Group, ConsoleKeyCode as Key } from '../../foundation/enums/desk';
import { ConsoleDeviceModel, KeyOperationKind as Kind } from '../../foundation/enums/deskConfig';
import { formatterFor } from '../../foundation/messages/lookup';
import type { CustomConfig } from '../../foundation/types/deskConfig';
import { bindKey } from './keyEdits';
import { formateAction, formateData, formateEventTime } from './keyEventFormat';
import * as macros from './macroCards';

const formatMessage = formatterFor('en-US');
const KEY = { key: 73, areaFixId: 10, pageIndex: 0, keyIndex: 1 };
const deviceModel = ConsoleDeviceModel.skelda;
const config = { ...createDefaultLayout(deviceModel), deviceModel, customFuncs: [] } as unknown as CustomConfig;
/**
 * Feeds the cards of one call into the next. A function that addCard turns down would just be
 * missing from the result, without an error.
 */
const take = (...modes: Key[]) =>
  modes.reduce<readonly macros.MacroCard[]>((cards, keyMode) => macros.addCard(cards, { keyMode }, config), []);

test('a macro is kept with its key, also the commands that no key of the model has', () => {
  const label = (card: macros.MacroCard) => macros.getOperationLabel(card, formatMessage);
  const cards = macros.changeCard(take(Key.frz, Key.ftb, Key.del), 1, { delayTime: 500 });
  // The third part names the command itself, which happens only where the function has more than
  // one.
  expect(cards.map(label)).toEqual(['System Functions/FRZ', 'System Functions/FTB', 'System Functions/DEL/Delete one']);

  // No function of the model has this command, so its card has no title and its label falls back
  // to the number.
  const unknown = { command: 4711, delayTime: 0, eventCmdList: [] };
  const saved = macros.saveOperations(config, KEY, [...cards, unknown]);
  expect(macros.findMacro(KEY, saved)).toMatchObject({ operation: Kind.shortPress, pressTime: 300 });
  // Only command and delay are stored. Equality here means that the function, title and
  // alternatives were found again from the command alone.
  expect(macros.buildOperations(KEY, saved)).toEqual([...cards, unknown]);
  expect(label(unknown)).toBe('4711');

  // The key already runs a macro, so its funcId is used again and the list is replaced. A fresh id
  // would leave two macros in customFuncs.
  const changed = macros.saveOperations(saved, KEY, cards.slice(1));
  expect(changed.customFuncs).toEqual([
    expect.objectContaining({
      funcId: macros.findMacro(KEY, saved)?.funcId,
      cmdList: [
        { command: Func.screenFTB, delayTime: 500 },
        { command: Func.switchDel, delayTime: 0 },
      ],
    }),
  ]);
  // Binding an ordinary function takes the macro away with it, so none stays behind without a key.
  expect(bindKey(changed, { keyMode: Key.swap }, KEY).customFuncs).toEqual([]);
});

test('a function of a knob adds nothing to a macro, though a function of keys has the same code', () => {
  const [locksTBar] = take(Key.lockTbar);
  expect(locksTBar).toMatchObject({ keyMode: Key.lockTbar });
  // Only the functionType differs from the call above, so the code alone can't decide.
  const ofKnob = { keyMode: Key.lockTbar, functionType: Group.inputParamAdjustment };
  expect(macros.addCard([], ofKnob, config)).toEqual([]);
});

test('a key that the configuration does not name yet gets its entry with the macro', () => {
  const onNextPage = { ...KEY, pageIndex: 1 };
  const saved = macros.saveOperations(config, onNextPage, take(Key.frz));
  const entry = saved.areaList.find(({ areaFixId }) => areaFixId === 10)?.keyList.at(-1);
  expect(entry).toMatchObject({
    keyCode: 73,
    pageIndex: 1,
    keyMode: Key.multipleOperations,
    isMulKey: true,
    open: true,
  });
});

// Each row gives to, then from. Moving 0 to 3 takes out "a", which shifts "d" to place 2, so the
// card goes in there: "bcad". Moving 0 to 1 comes out as place 0, where the card already is, and
// nothing changes.
test.each([
  [3, 0, 'bcad'],
  [0, 3, 'dabc'],
  [1, 0, 'abcd'],
  [2, 2, 'abcd'],
])('a card that is dropped on place %i from %i comes just before that one', (to, from, expected) => {
  const cards = [...'abcd'].map((name) => ({ command: name.charCodeAt(0), delayTime: 0, eventCmdList: [] }));
  const order = macros.moveCard(cards, to, from).map(({ command }) => String.fromCharCode(command));
  expect(order.join('')).toBe(expected);
});

// A long press of 0 ms and a key-down show no time. The last row is stored as a key-down but told
// as a long press, because its command decides that.
test.each([
  [{ command: Func.take, operation: Kind.longPress, pressTime: 800 }, Kind.longPress, '=800ms'],
  [{ command: Func.take, operation: Kind.shortPress, pressTime: 300 }, Kind.shortPress, '<300ms'],
  [{ command: Func.take, operation: Kind.longPress, pressTime: 0 }, Kind.longPress, ''],
  [{ command: Func.take, operation: Kind.keyDown, pressTime: 300 }, Kind.keyDown, ''],
  [{ command: Func.layerEffectTimeQuickAddStart, operation: Kind.keyDown, pressTime: 300 }, Kind.longPress, '≥300ms'],
])('%o is told as operation %i, "%s"', (action, operation, time) => {
  expect([formateAction(action), formateEventTime(action)]).toEqual([operation, time]);
  // Three actions go in and one comes out: the repeated one is told once, and the one with the end
  // command is dropped.
  expect(formateData([action, action, { ...action, command: Func.layerEffectTimeQuickMinusEnd }])).toEqual([action]);
});
