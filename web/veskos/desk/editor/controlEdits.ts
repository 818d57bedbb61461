// The changes of a configuration when a function comes onto a knob or fader or goes from it.
import { produce } from 'immer';
import type { ControlKind } from '../../foundation/enums/desk';
import type { CustomConfig } from '../../foundation/types/deskConfig';
import type { DeskLever } from '../../foundation/types/deskKeys';
import type { FunctionItem } from '../areas/functionGroups';
import { computeConflictIds } from './controlConflicts';
import { findCustomBind } from './deskControls';

/** Gives a control one more function. A control that the configuration does not know stays as it is. */
export const bindControl = (
  config: CustomConfig,
  { id, midiPreCondition }: FunctionItem,
  { index }: DeskLever,
  kind: ControlKind,
): CustomConfig =>
  produce(config, (draft) => {
    const bind = findCustomBind(index, kind, draft);
    if (!bind || midiPreCondition === undefined) return;
    const conflictIds = computeConflictIds(bind, midiPreCondition, id);
    bind.bindEventList.push({ event: id, midiPreCondition, conflictIds });
  });

/** Takes all functions from a control. */
export const unbindControl = (config: CustomConfig, { index }: DeskLever, kind: ControlKind): CustomConfig =>
  produce(config, (draft) => {
    const bind = findCustomBind(index, kind, draft);
    if (bind) bind.bindEventList = [];
  });
