/*
 * Turns a factory reset mode into the list of switches that go with it. A table holds one list for
 * each mode, and the lookup copies the chosen list into a new array, so callers can add or remove
 * entries without changing the table.
 */
import { OnOff } from '../../veskos/foundation/enums/screen';
import { RestoreRetainMode as FactoryResetMode, ResetOptionType } from '../../veskos/foundation/enums/tasks';

export { FactoryResetMode };

export interface ResetOption {
  type: ResetOptionType;
  para: OnOff;
}

const { reboot, ipExclude, edidExclude, picExclude, languageExclude } = ResetOptionType;
const { on, off } = OnOff;

/**
 * Serves both as the entry of `SAVE_IP` and as the fallback for unknown modes, so a change here
 * alters both. It is the one list that switches `reboot` on.
 */
const KEEP_ADDRESS: readonly ResetOption[] = [
  { type: reboot, para: on },
  { type: ipExclude, para: on },
];

const OPTIONS: Readonly<Record<FactoryResetMode, readonly ResetOption[]>> = {
  [FactoryResetMode.SAVE_IP]: KEEP_ADDRESS,
  [FactoryResetMode.CLEAR_ALL]: [
    { type: reboot, para: off },
    { type: ipExclude, para: off },
  ],
  [FactoryResetMode.SAVE_DATA]: [
    { type: reboot, para: off },
    { type: ipExclude, para: on },
    { type: edidExclude, para: on },
    { type: picExclude, para: on },
    { type: languageExclude, para: on },
  ],
};

/** The options of a factory reset, for the mode that says what is kept. An unknown mode keeps the address. */
export const resetOptionsForMode = (mode: number | string): ResetOption[] => [
  ...(OPTIONS[Number(mode) as FactoryResetMode] ?? KEEP_ADDRESS),
];
