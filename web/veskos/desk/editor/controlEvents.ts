// The changes that the function tab of a knob or fader makes in the configuration that is edited.
import { produce } from 'immer';
import type { ControlKind } from '../../foundation/enums/desk';
import type { BindEvent, CustomBind, CustomConfig } from '../../foundation/types/deskConfig';
import { computeConflictIds } from './controlConflicts';
import { findCustomBind } from './deskControls';
import { listDefaultBinds } from './functionBindings';

type Control = Pick<CustomBind, 'midiType' | 'midiIndex'>;

const changeBind = (config: CustomConfig, { midiIndex, midiType }: Control, change: (bind: CustomBind) => void) =>
  produce(config, (draft) => {
    const bind = findCustomBind(midiIndex, midiType, draft);
    if (bind) change(bind);
  });

/** Switches the functions of a control on or off. */
export const toggleOpen = (config: CustomConfig, control: Control, isOpen: boolean): CustomConfig =>
  changeBind(config, control, (bind) => {
    bind.open = isOpen;
  });

/**
 * Changes one function of a control. The other functions lose their marks of a conflict, which may be about how this
 * one was before.
 */
export const updateCustomBindAttr = <Name extends keyof BindEvent>(
  config: CustomConfig,
  control: Control,
  position: number,
  field: Name,
  value: BindEvent[Name],
): CustomConfig =>
  changeBind(config, control, (bind) => {
    for (const event of bind.bindEventList) delete event.conflictIds;
    const changed = bind.bindEventList[position];
    if (!changed) return;
    changed[field] = value;
    const conflictIds = computeConflictIds(bind, changed.midiPreCondition, changed.event);
    // Without conflicts the field is left out. So a change that is taken back leaves nothing to save.
    if (conflictIds.length > 0) changed.conflictIds = conflictIds;
  });

export const onRemoveCustomBind = (config: CustomConfig, control: Control, position: number): CustomConfig =>
  changeBind(config, control, ({ bindEventList }) => {
    bindEventList.splice(position, 1);
    if (bindEventList.length === 1) delete bindEventList[0]?.conflictIds;
  });

/**
 * Resets a function of a control to that of the default configuration. In any other configuration the control becomes
 * free.
 */
export const resetEventAttr = (
  config: CustomConfig,
  control: Control,
  defaultConfig: Pick<CustomConfig, 'customBinds'> | undefined,
): CustomConfig =>
  changeBind(config, control, (bind) => {
    const standard = config.isDefault
      ? findCustomBind(control.midiIndex, control.midiType as ControlKind, {
          customBinds: listDefaultBinds(defaultConfig),
        })
      : undefined;
    bind.bindEventList = standard?.bindEventList ?? [];
    bind.open = standard?.open ?? true;
  });
