import { ControlKind, KnobPushRodIndex } from '../../../web/veskos/foundation/enums/desk';
import { LeverDirection } from '../../../web/veskos/foundation/enums/deskConfig';
import type { LeverPosition, MidiBindAttribute } from '../../../web/veskos/foundation/types/deskConfig';
import { refuse } from '../Refusal';
import type { Desk, Lever } from './sections';

export const TBAR = 0;

/** The reading of a lever's sensor at the end of its travel. */
const FULL_TRAVEL = 1000;

export const getLever = ({ levers }: Desk, index: number): Lever => levers[index] ?? refuse(`no lever ${index}`);

/** Finds the lever of a binding. Levers are counted on from the knobs, and the T-bar shares the last knob's number. */
export const findLever = ({ levers }: Desk, { type, index }: Omit<MidiBindAttribute, 'unique'>): Lever | undefined =>
  type === ControlKind.pushRod ? levers[index - KnobPushRodIndex.pushRod1 + 1] : undefined;

/** The direction of the next movement. At the end of its travel the T-bar turns round. */
export function getNextDirection({ percent, direction }: Lever): LeverDirection {
  if (percent < 100) return direction;
  return direction === LeverDirection.up ? LeverDirection.down : LeverDirection.up;
}

const countFrom = (direction: LeverDirection, percent: number) =>
  direction === LeverDirection.up ? percent : 100 - percent;

/** How high the T-bar stands. */
export const toTbarPercent = ({ direction, percent }: Lever) => countFrom(direction, percent);

/** How far the T-bar has travelled when it is moved to that height. */
export const toTbarTravel = (tbar: Lever, heightPercent: number) => countFrom(getNextDirection(tbar), heightPercent);

/** Where the desk believes the lever to be. */
export const readPercent = ({ percent, readsShortBy = 0 }: Lever): number =>
  Math.round((percent * (100 - readsShortBy)) / 100);

export function toLeverPosition(lever: Lever): LeverPosition {
  const { index, direction } = lever;
  const percent = readPercent(lever);
  const mapValue = Math.round((percent * FULL_TRAVEL) / 100);
  return { index, mapValue, minValue: 0, maxValue: FULL_TRAVEL, direction, percent };
}
