import { type ConsoleFunctionType, ConsoleKeyCode, type UiContextArea } from '../../foundation/enums/desk';
import type { ConsoleType } from '../../foundation/enums/deskConfig';
import { CommandCategory } from '../../foundation/enums/keyArea';
import type { FormatMessage, MessageId } from '../../foundation/messages/lookup';
import { applyCtrlKeyIcon, KEY_FUNCTION_OWN_FIELDS } from '../keys/definitions';

/** A function of a key, knob or fader, as its table describes it. */
interface Definition {
  /** A message id. */
  title: string;
  functionType: ConsoleFunctionType;
  icon?: string;
  order?: number;
}

export interface DeskFunction extends Definition {
  /** The code of the function. `keyMode` and `event` are the same number under other names. */
  id: number;
  keyMode: number;
  event: number;
  areaType: CommandCategory;
  /** The name in the language of the page. */
  name: string;
  /** The number of keys, knobs and faders that have the function. */
  bindNumber?: number;
  /**
   * The place in the console where the operator must be for a knob or fader to do this. Functions of keys have none.
   */
  midiPreCondition?: UiContextArea;
}

/**
 * A function that can be laid on a key, knob or fader. The entry that frees a control belongs to no group and no area.
 */
export type FunctionItem = Pick<DeskFunction, 'id' | 'keyMode' | 'name'> & Partial<DeskFunction>;

export interface FunctionGroup {
  name: ConsoleFunctionType;
  type: ConsoleFunctionType;
  areaType: CommandCategory;
  clearBtnDisabled: boolean;
  clearAllBtnDisabled: boolean;
  rebindBtnDisabled: boolean;
  list: DeskFunction[];
}

/** The functions that can be laid on keys, knobs and faders, in groups as they are first met. */
export function buildFunctionGroups(
  entries: Iterable<readonly [string | number, Definition]>,
  formatMessage: FormatMessage,
  consoleType: ConsoleType | undefined,
): FunctionGroup[] {
  const groups = new Map<ConsoleFunctionType, FunctionGroup>();
  for (const [mode, definition] of entries) {
    const { functionType: type } = definition;
    const group = groups.get(type) ?? {
      name: type,
      type,
      areaType: CommandCategory.custom,
      clearBtnDisabled: false,
      clearAllBtnDisabled: false,
      rebindBtnDisabled: false,
      list: [],
    };
    groups.set(type, group);
    group.list.push(toFunction(Number(mode), definition, formatMessage, consoleType));
  }
  for (const { list } of groups.values()) list.sort(byOrder);
  return [...groups.values()];
}

function toFunction(code: number, definition: Definition, formatMessage: FormatMessage, consoleType?: ConsoleType) {
  const { title, functionType, icon } = definition;
  const others = Object.entries(definition).filter(([field]) => !KEY_FUNCTION_OWN_FIELDS.includes(field));
  const entry: DeskFunction = {
    id: code,
    keyMode: code,
    event: code,
    icon,
    areaType: CommandCategory.custom,
    title,
    functionType,
    name: title ? formatMessage({ id: title as MessageId }) : '',
    ...Object.fromEntries(others),
  };
  if (code === ConsoleKeyCode.ctrl) applyCtrlKeyIcon(entry, consoleType);
  return entry;
}

/** Sorts functions. One without an order keeps its place among its like, behind the others. */
const byOrder = (a: DeskFunction, b: DeskFunction) => (a.order ?? Number.MAX_VALUE) - (b.order ?? Number.MAX_VALUE);
