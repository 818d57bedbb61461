// Whatever would lose changes of the open configuration waits behind a question.
import { isEqual } from '../../../common/isEqual';
import { flushTrailingCalls } from '../../../kit/controls/useTrailingCall';
import { refuseDuringCheck } from '../../device/levers/leverCheck';
import { ConfigType, ConsoleType } from '../../foundation/enums/deskConfig';
import { clearDraftConfig } from '../editor/draftStorage';
import { saveAsAnotherConfig, saveConfig } from '../editor/saveConfiguration';
import { useConsoleConfigStore } from '../stores/consoleConfigStore';
import { CustomConfigStore } from '../stores/customConfigStore';

type Editor = Pick<ReturnType<typeof CustomConfigStore.getState>, 'configType' | 'config' | 'draftConfig'>;

export const hasEdits = ({ configType, config, draftConfig }: Editor): boolean =>
  configType === ConfigType.customConfig && draftConfig !== undefined && !isEqual(config, draftConfig);

export function hasUnsavedChanges(): boolean {
  // What the operator has only just set counts too.
  flushTrailingCalls();
  return hasEdits(CustomConfigStore.getState());
}

/**
 * Does at once what ends the editing, or else once the operator has saved the changes or given them up. While a lever is
 * checked, nothing is left.
 */
export function leaveEditor(go: () => unknown): void {
  if (refuseDuringCheck()) return;
  if (hasUnsavedChanges()) CustomConfigStore.setState({ showUnsaveWarningModal: true, userAction: go });
  else go();
}

export const stayInEditor = () => CustomConfigStore.setState({ showUnsaveWarningModal: false, userAction: undefined });

function goOn(): void {
  const { userAction } = CustomConfigStore.getState();
  stayInEditor();
  userAction?.();
}

export function leaveWithoutSaving(): void {
  CustomConfigStore.setState(({ config }) => ({ draftConfig: config }));
  clearDraftConfig();
  goOn();
}

/** The default configuration cannot be changed, and its changes become a new one. After a refusal the operator stays. */
export async function leaveWithSaving(): Promise<void> {
  const isFixed =
    CustomConfigStore.getState().config?.isDefault &&
    useConsoleConfigStore.getState().consoleType !== ConsoleType.orlanmini;
  const isSaved = await (isFixed ? saveAsAnotherConfig() : saveConfig());
  if (isSaved) goOn();
  else stayInEditor();
}
