import { InterfaceCategory, LinkState, SignalState } from '../../../web/veskos/foundation/enums/interface';
import type { InterfaceRecord } from '../../../web/veskos/foundation/types/interface';
import type { Timing } from '../../../web/veskos/foundation/types/timing';
import { getCategory, isInput } from './lookups';
import { noTiming, toThumbTiming } from './timings';

export const SIGNALS = {
  good: { state: SignalState.haveSignal, linkState: LinkState.normalLink },
  none: { state: SignalState.noSignal, linkState: LinkState.noLink },
  overloaded: { state: SignalState.superLoad, linkState: LinkState.superLoadLink },
  unstable: { state: SignalState.astableSignal, linkState: LinkState.astableSignal },
};

export type Signal = keyof typeof SIGNALS;

/** The kinds of connectors that carry sound or commands, and so never have a timing. */
const WITHOUT_PICTURE = [InterfaceCategory.Audio, InterfaceCategory.dante, InterfaceCategory.Communication];

/** Sets what comes in: without a timing, what the EDID asks for. An output sends with nothing plugged in, too. */
export function setSignal(record: InterfaceRecord, signal: Signal, timing = record.presetTiming): void {
  Object.assign(record, SIGNALS[signal]);
  const hasNone = WITHOUT_PICTURE.includes(getCategory(record)) || (signal === 'none' && isInput(record));
  setActualTiming(record, hasNone ? noTiming() : timing);
}

/** Sets the wanted timing. An output sends it at once, and so does a source that is connected. */
export function setPresetTiming(record: InterfaceRecord, timing: Timing): void {
  record.presetTiming = copyTiming(timing);
  record.presetThumbTiming = toThumbTiming(timing);
  if (!isInput(record) || record.state !== SignalState.noSignal) setActualTiming(record, timing);
}

function setActualTiming(record: InterfaceRecord, timing: Timing): void {
  record.actualTiming = copyTiming(timing);
  record.actualThumbTiming = toThumbTiming(timing);
  if (isInput(record)) record.isInterlace = Number(timing.interlaced);
}

const copyTiming = (timing: Timing): Timing => ({
  ...timing,
  horizontal: { ...timing.horizontal },
  vertical: { ...timing.vertical },
});
