import { FoldingSection } from '../../../kit/form/SettingSection';
import type { ConsoleFunctionType as Type } from '../../foundation/enums/desk';
import { ConsoleType } from '../../foundation/enums/deskConfig';
import { FunctionList } from '../panel/FunctionList';
import { useConsoleConfigStore } from '../stores/consoleConfigStore';
import type { ListedFunctions } from './functionBindings';
import { useConfigFunctionLists } from './useConfigFunctionLists';

interface GroupEdits {
  onClear(type: Type, items: readonly { id: number | string }[]): void;
  onClearAll?(type: Type): void;
  onRebind(type: Type): void;
  rebindTextId?: 'clear-confirm';
}

/** The list of all functions that can be laid on the keys, knobs and faders of the desk. */
export function ConfigFunctionPanel() {
  const isMini = useConsoleConfigStore(({ consoleType }) => consoleType === ConsoleType.orlanmini);
  const lists = useConfigFunctionLists();
  const ofKeys: GroupEdits = {
    onClear: lists.onKeyFuncBindClear,
    // The small console has no factory keys to go back to, so there the last button only clears.
    onClearAll: isMini ? undefined : lists.onKeyFuncBindClearAll,
    onRebind: isMini ? lists.onKeyFuncBindClearAll : lists.onKeyFuncAreaRebind,
    rebindTextId: isMini ? 'clear-confirm' : undefined,
  };
  const ofControls: GroupEdits = {
    onClear: lists.onParamAdjustClear,
    onClearAll: lists.onParamAdjustClearAll,
    onRebind: lists.onParamAdjustRebind,
  };
  return (
    <div className="config-functions">
      {lists.customKeyFuncList.map((group) => (
        <Group key={group.type} group={group} {...ofKeys} />
      ))}
      {lists.customBinds.map((group) => (
        <Group key={group.type} group={group} {...ofControls} />
      ))}
    </div>
  );
}

/** The list waits for a refusal of each answer, which a change of the working copy never gives. */
const toAct =
  <Args extends unknown[]>(edit: (...args: Args) => void) =>
  (...args: Args): undefined => {
    edit(...args);
  };

const Group = ({ group, onClear, onClearAll, onRebind, rebindTextId }: GroupEdits & { group: ListedFunctions }) => (
  <FoldingSection titleId={group.name}>
    <FunctionList
      group={group}
      onClear={toAct(onClear)}
      onClearAll={onClearAll && toAct(onClearAll)}
      onRebind={toAct(onRebind)}
      rebindTextId={rebindTextId}
    />
  </FoldingSection>
);
