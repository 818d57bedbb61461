// Finds functions of one knob or fader that would count in the same place of the console.
import { ControlKind } from '../../foundation/enums/desk';
import type { BindEvent, CustomBind } from '../../foundation/types/deskConfig';
import type { FunctionItem } from '../areas/functionGroups';
import { controlNumber } from './deskControls';

const KINDS = { [ControlKind.knob]: 'knokMidiList', [ControlKind.pushRod]: 'pushMidiList' } as const;

const roundDown = (place: number, step: number) => place - (place % step);

/**
 * Whether the place of an existing function covers that of a new one, or the other way round. The places are those of
 * `UiContextArea`, where the tens lie within the hundreds, and the units within the tens.
 */
export function preconditionsOverlap(existing: number, added: number): boolean {
  const around = [roundDown(added, 10), roundDown(added, 100)];
  const isPanel = added % 10 === 0;
  const isPage = Math.floor(added / 10) % 10 === 0;
  return (
    around.includes(existing) ||
    (isPanel && around.includes(roundDown(existing, 10))) ||
    (isPage && around.includes(roundDown(existing, 100)))
  );
}

/** Finds the functions of a control with which another one conflicts. */
export const computeConflictIds = (
  { bindEventList }: Pick<CustomBind, 'bindEventList'>,
  midiPreCondition: number,
  event: BindEvent['event'],
): BindEvent['event'][] =>
  bindEventList
    .filter((other) => other.event !== event)
    .filter((other) => {
      const existing = other.midiPreCondition;
      return existing === midiPreCondition || preconditionsOverlap(existing, midiPreCondition);
    })
    .map((other) => other.event);

/** Finds the controls that have this function already, for the same place. */
export const findBindsWithEvent = (
  { id, midiPreCondition }: Pick<FunctionItem, 'id' | 'midiPreCondition'>,
  customBinds: readonly CustomBind[] = [],
): CustomBind[] =>
  customBinds.filter(({ bindEventList }) =>
    bindEventList.some((one) => Number(one.event) === id && one.midiPreCondition === midiPreCondition),
  );

const hasConflict = ({ conflictIds = [] }: BindEvent) => conflictIds.length > 0;

/** Forgets the conflicts that are over. The list stays the same while there are none. */
export function refreshConflicts(customBinds: CustomBind[]): CustomBind[] {
  if (!customBinds.some(({ bindEventList }) => bindEventList.some(hasConflict))) return customBinds;
  return customBinds.map((bind) => ({
    ...bind,
    bindEventList: bind.bindEventList.map((one) =>
      hasConflict(one) ? { ...one, conflictIds: computeConflictIds(bind, one.midiPreCondition, one.event) } : one,
    ),
  }));
}

/** Lists the numbers of the controls with conflicts, as the operator knows them. */
export function listConflicts(customBinds: CustomBind[] = []): { knokMidiList: string; pushMidiList: string } {
  const numbers = { knokMidiList: [] as number[], pushMidiList: [] as number[] };
  for (const { midiType, midiIndex, bindEventList } of refreshConflicts(customBinds)) {
    if (midiType !== ControlKind.key && bindEventList.some(hasConflict))
      numbers[KINDS[midiType]].push(controlNumber(midiIndex, midiType));
  }
  const join = (list: number[]) => list.sort((a, b) => a - b).join(',');
  return { knokMidiList: join(numbers.knokMidiList), pushMidiList: join(numbers.pushMidiList) };
}

/** Gives the controls as the service gets them. The conflicts are only for the editor. */
export const stripConflictIds = (customBinds: readonly CustomBind[] = []): CustomBind[] =>
  customBinds.map((bind) => ({
    ...bind,
    bindEventList: bind.bindEventList.map(({ conflictIds: _ofEditor, ...one }) => one),
  }));
