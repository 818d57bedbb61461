// What the function tab of a knob or fader changes in the configuration that is edited.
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

/** Says whether the functions of a control are in force. */
export const toggleOpen = (config: CustomConfig, control: Control, isOpen: boolean): CustomConfig =>
  changeBind(config, control, (bind) => {
    bind.open = isOpen;
  });

/** Changes one function of a control. The marks of its others go, since they may be about how it was before. */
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
    // Without any, a change that is taken back leaves nothing to save.
    if (conflictIds.length > 0) changed.conflictIds = conflictIds;
  });

export const onRemoveCustomBind = (config: CustomConfig, control: Control, position: number): CustomConfig =>
  changeBind(config, control, ({ bindEventList }) => {
    bindEventList.splice(position, 1);
    if (bindEventList.length === 1) delete bindEventList[0]?.conflictIds;
  });

/** Only the default configuration has something to go back to. In any other the control becomes free. */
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
