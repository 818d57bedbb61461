// The changes of a configuration when a function comes onto a knob or fader or goes from it.
import { produce } from 'immer';
import type { ControlKind } from '../../foundation/enums/desk';
import type { CustomConfig } from '../../foundation/types/deskConfig';
import type { DeskLever } from '../../foundation/types/deskKeys';
import type { FunctionItem } from '../areas/functionGroups';
import { computeConflictIds } from './controlConflicts';
import { findCustomBind } from './deskControls';

/** Gives a control one more function. The configuration may not have known the control until then. */
export const bindControl = (
  config: CustomConfig,
  { id, midiPreCondition }: FunctionItem,
  { index }: DeskLever,
  kind: ControlKind,
): CustomConfig =>
  produce(config, (draft) => {
    if (midiPreCondition === undefined) return;
    const bind = findCustomBind(index, kind, draft);
    const conflictIds = bind ? computeConflictIds(bind, midiPreCondition, id) : [];
    const event = { event: id, midiPreCondition, conflictIds };
    if (bind) bind.bindEventList.push(event);
    else draft.customBinds.push({ midiType: kind, midiIndex: index, open: true, bindEventList: [event] });
  });

/** Takes all functions from a control. */
export const unbindControl = (config: CustomConfig, { index }: DeskLever, kind: ControlKind): CustomConfig =>
  produce(config, (draft) => {
    const bind = findCustomBind(index, kind, draft);
    if (bind) bind.bindEventList = [];
  });
