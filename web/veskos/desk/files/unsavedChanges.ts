// The question that comes before anything that would lose changes of the open configuration.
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
  // Values that were only just set are still on their way into the working copy, and count too.
  flushTrailingCalls();
  return hasEdits(CustomConfigStore.getState());
}

/**
 * Ends the editing. With unsaved changes that waits until the operator has saved them or given them up. While a lever
 * is checked, nothing is left.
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

/**
 * Saves the changes and then leaves. The default configuration cannot be changed, so its changes become a new one.
 * After a refusal the operator stays.
 */
export async function leaveWithSaving(): Promise<void> {
  const isFixed =
    CustomConfigStore.getState().config?.isDefault &&
    useConsoleConfigStore.getState().consoleType !== ConsoleType.orlanmini;
  const isSaved = await (isFixed ? saveAsAnotherConfig() : saveConfig());
  if (isSaved) goOn();
  else stayInEditor();
}
