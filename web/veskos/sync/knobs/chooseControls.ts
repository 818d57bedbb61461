import type { ConsoleFunctionType, UiContextArea } from '../../foundation/enums/desk';
import type { CustomBind, CustomConfig, MidiBindAttribute } from '../../foundation/types/deskConfig';
import { MIDI_FUNCTION_TABLE } from '../binding/midiFunctions';

/** The default configuration names no events. Each control gets the functions that lie on it by default. */
export const loadDefaultBindEvents = <Config extends Pick<CustomConfig, 'customBinds'>>(config: Config): Config => ({
  ...config,
  customBinds: config.customBinds.map((bind) => ({
    ...bind,
    bindEventList: Object.entries(MIDI_FUNCTION_TABLE)
      .filter(([, { defaultBindMidiIndex }]) => defaultBindMidiIndex === bind.midiIndex)
      .map(([event, { midiPreCondition }]) => ({ event: Number(event), midiPreCondition })),
  })),
});

interface Wish {
  binds: readonly { unique: string }[];
  /** Where the operator is. */
  preConditions: readonly UiContextArea[];
  type: ConsoleFunctionType | undefined;
}

/**
 * Gives each value the control on which the configuration has its function. The first to ask for a control gets it. The
 * default configuration also has a control for each value that is no function, such as the gamma of a screen: the next
 * one that has no function here, so that a value never changes its control while others come and go.
 */
export function chooseControls(
  wish: Wish,
  config?: Pick<CustomConfig, 'isDefault' | 'customBinds'>,
): MidiBindAttribute[] {
  const offered = Object.entries(MIDI_FUNCTION_TABLE).filter(([, { functionType }]) => functionType === wish.type);
  const functions = new Map(offered.map(([event, { unique }]) => [Number(event), unique]));
  const known = new Set(functions.values());
  const listUniques = ({ bindEventList }: CustomBind) =>
    bindEventList
      .filter(({ midiPreCondition }) => wish.preConditions.includes(midiPreCondition))
      .flatMap(({ event }) => functions.get(Number(event)) ?? []);

  const free = new Set(config?.customBinds.filter(({ open }) => open));
  const spare = config?.isDefault ? [...free].filter((bind) => listUniques(bind).length === 0) : [];
  return wish.binds.flatMap(({ unique }) => {
    const bind = known.has(unique) ? [...free].find((one) => listUniques(one).includes(unique)) : spare.shift();
    if (!bind) return [];
    free.delete(bind);
    return { unique, type: bind.midiType, index: bind.midiIndex };
  });
}
