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

/** Gives each value the control on which the configuration has its function. The first to ask for a control gets it. */
export function chooseControls(wish: Wish, customBinds: readonly CustomBind[] = []): MidiBindAttribute[] {
  const free = new Set(customBinds.filter(({ open }) => open));
  return wish.binds.flatMap(({ unique }) => {
    const bind = [...free].find(({ bindEventList }) =>
      bindEventList.some(({ event, midiPreCondition }) => {
        const offered = MIDI_FUNCTION_TABLE[Number(event)];
        const isHere = wish.preConditions.includes(midiPreCondition) && offered?.functionType === wish.type;
        return isHere && offered?.unique === unique;
      }),
    );
    if (!bind) return [];
    free.delete(bind);
    return { unique, type: bind.midiType, index: bind.midiIndex };
  });
}
