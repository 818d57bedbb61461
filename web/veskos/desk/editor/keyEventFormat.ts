// The texts that tell the operator what a key does.
import { FuncCommandCode } from '../../foundation/enums/commands';
import { KeyOperationKind } from '../../foundation/enums/deskConfig';
import type { FormatMessage, MessageId } from '../../foundation/messages/lookup';
import type { KeyEventAction } from '../../foundation/types/deskConfig';
import { KEY_COMMAND_NAMES } from '../keys/commandNames';

/** The name of each operation, and the sign before its press time. Without a sign that time means nothing. */
const OPERATIONS: Record<KeyOperationKind, [name: MessageId, sign: string]> = {
  [KeyOperationKind.keyDown]: ['operation-key-down', ''],
  [KeyOperationKind.keyUp]: ['operation-key-up', ''],
  [KeyOperationKind.shortPress]: ['operation-short-press', '<'],
  [KeyOperationKind.longPress]: ['operation-long-press', '='],
  [KeyOperationKind.doubleClick]: ['operation-double-click', '<'],
};

/** The commands that go on for as long as the key is held, whatever the configuration says. */
const CONTINUOUS_COMMANDS: readonly number[] = [
  FuncCommandCode.layerEffectTimeQuickAddStart,
  FuncCommandCode.layerEffectTimeQuickMinusStart,
];
const CONTINUOUS_SIGN = '≥';

/** The actions that have a name, each command once. */
export const formateData = (actions: readonly KeyEventAction[] = []): KeyEventAction[] =>
  actions.filter(
    ({ command }, place) =>
      KEY_COMMAND_NAMES[command] && actions.findIndex((other) => other.command === command) === place,
  );

/** Gives a name that tells the actions of a list apart. */
export const eventCmdListParam = ({ command, preCondition }: KeyEventAction, place: number): string =>
  [command, preCondition, place].join('_');

export const formateAction = ({ command, operation }: KeyEventAction): KeyOperationKind =>
  CONTINUOUS_COMMANDS.includes(command) ? KeyOperationKind.longPress : operation;

export const formatOperation = (operation: KeyOperationKind, formatMessage: FormatMessage): string => {
  const [id] = OPERATIONS[operation] ?? [];
  return id ? formatMessage({ id }) : '';
};

/** Says how long the key is to be pressed, if that matters. */
export function formateEventTime({ command, operation, pressTime }: KeyEventAction): string {
  const sign = CONTINUOUS_COMMANDS.includes(command) ? CONTINUOUS_SIGN : OPERATIONS[operation]?.[1];
  return pressTime && sign ? `${sign}${pressTime}ms` : '';
}

export const formatCommand = (command: number, formatMessage: FormatMessage): string => {
  const id = KEY_COMMAND_NAMES[command];
  return id ? formatMessage({ id }) : String(command);
};
