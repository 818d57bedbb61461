// A macro as the operator edits it: a card for each command, with the function of a key that the command belongs to.
import { produce } from 'immer';
import { type ConsoleFunctionType, ConsoleKeyCode } from '../../foundation/enums/desk';
import { KeyOperationKind } from '../../foundation/enums/deskConfig';
import { CommandCategory } from '../../foundation/enums/keyArea';
import { randomUuid } from '../../foundation/ids/random';
import type { FormatMessage, MessageId } from '../../foundation/messages/lookup';
import type { CustomConfig, CustomFunc, KeyEventAction } from '../../foundation/types/deskConfig';
import type { FunctionItem } from '../areas/functionGroups';
import { KEY_COMMAND_NAMES } from '../keys/commandNames';
import { getKeyDefinitionsForModel } from '../keys/definitions';
import { findKeyConfig } from '../keys/paging';
import { isForControls } from './dropRules';
import { addKeyConfig, type DrawnKey, findKeyFunc } from './keyEdits';
import { formatCommand } from './keyEventFormat';

export interface MacroCard {
  command: number;
  /** The pause before the command, in milliseconds. */
  delayTime: number;
  /**
   * The function of a key that has the command. This and the fields below are missing where no key of this model has
   * it.
   */
  keyMode?: ConsoleKeyCode;
  functionType?: ConsoleFunctionType;
  title?: MessageId;
  /** The commands that can take the place of this one. */
  eventCmdList: readonly KeyEventAction[];
}

export const MACRO_PRESS_TIME_MS = 300;

export const findMacro = (key: DrawnKey, config: CustomConfig | undefined): CustomFunc | undefined => {
  const funcId = findKeyConfig(key, config)?.funcId;
  return funcId === undefined ? undefined : config?.customFuncs?.find((macro) => macro.funcId === funcId);
};

/** Gives the macro of a key as cards. */
export const buildOperations = (key: DrawnKey, config: CustomConfig | undefined): MacroCard[] =>
  (findMacro(key, config)?.cmdList ?? []).map(({ command, delayTime }) => ({
    ...describeCommand(command, config),
    command,
    delayTime,
  }));

function describeCommand(command: number, config: CustomConfig | undefined): Omit<MacroCard, 'command' | 'delayTime'> {
  const definitions = getKeyDefinitionsForModel(config?.deviceModel);
  const isOffered = (mode: ConsoleKeyCode) => definitions.get(mode)?.areaType === CommandCategory.custom;
  const keyFunc = config?.keyFuncList?.find(
    ({ keyMode, eventCmdList }) => isOffered(keyMode) && eventCmdList.some((action) => action.command === command),
  );
  return keyFunc ? describeMode(keyFunc.keyMode, config) : { eventCmdList: [] };
}

function describeMode(keyMode: ConsoleKeyCode, config: CustomConfig | undefined) {
  const { functionType, title } = getKeyDefinitionsForModel(config?.deviceModel).get(keyMode) ?? {};
  const eventCmdList = findKeyFunc({ keyMode }, config)?.eventCmdList ?? [];
  return { keyMode, functionType, title: title || undefined, eventCmdList };
}

/**
 * Adds the first command of a function at the end. A function without commands, or one of knobs and faders, adds
 * nothing.
 */
export function addCard(
  cards: readonly MacroCard[],
  item: Pick<FunctionItem, 'keyMode' | 'functionType'>,
  config: CustomConfig | undefined,
): readonly MacroCard[] {
  if (isForControls(item)) return cards;
  const card = describeMode(item.keyMode, config);
  const [first] = card.eventCmdList;
  return first ? [...cards, { ...card, command: first.command, delayTime: 0 }] : cards;
}

/** Puts a card before another one. */
export const moveCard = (cards: readonly MacroCard[], to: number, from: number): readonly MacroCard[] =>
  placeCard(cards, from < to ? to - 1 : to, from);

export function placeCard(cards: readonly MacroCard[], place: number, from: number): readonly MacroCard[] {
  const card = cards[from];
  return card && place !== from && place in cards ? cards.toSpliced(from, 1).toSpliced(place, 0, card) : cards;
}

export const deleteCard = (cards: readonly MacroCard[], place: number): readonly MacroCard[] =>
  cards.toSpliced(place, 1);

export const changeCard = (
  cards: readonly MacroCard[],
  place: number,
  change: Partial<Pick<MacroCard, 'command' | 'delayTime'>>,
): readonly MacroCard[] => cards.map((card, at) => (at === place ? { ...card, ...change } : card));

/** Names a command. One that no key of this model has is told by its number. */
export function getOperationLabel(
  { command, functionType, title, eventCmdList }: MacroCard,
  formatMessage: FormatMessage,
): string {
  if (!title) return formatCommand(command, formatMessage);
  const commandId = eventCmdList.length > 1 ? KEY_COMMAND_NAMES[command] : undefined;
  const ids = [functionType as MessageId | undefined, title, commandId];
  return ids.flatMap((id) => (id ? formatMessage({ id }) : [])).join('/');
}

/** Stores the macro with its key. A key that had none yet becomes one that runs a macro. */
export const saveOperations = (config: CustomConfig, key: DrawnKey, cards: readonly MacroCard[]): CustomConfig =>
  produce(config, (draft) => {
    const cmdList = cards.map(({ command, delayTime }) => ({ command, delayTime }));
    const entry = findKeyConfig(key, draft);
    const funcId = (entry?.isMulKey && entry.funcId) || randomUuid();
    const asMacroKey = { funcId, keyMode: ConsoleKeyCode.multipleOperations, isMulKey: true };
    if (entry) Object.assign(entry, asMacroKey);
    else addKeyConfig(key, draft, { ...asMacroKey, open: true });

    draft.customFuncs ??= [];
    const macro = draft.customFuncs.find((one) => one.funcId === funcId);
    if (macro) macro.cmdList = cmdList;
    else {
      const trigger = { operation: KeyOperationKind.shortPress, pressTime: MACRO_PRESS_TIME_MS };
      draft.customFuncs.push({ funcId, ...trigger, cmdList });
    }
  });
