import { definePanelController } from '../../veskos/foundation/panels/panelController';
import { useController } from '../../veskos/foundation/panels/useController';
import type { NetworkSettings, NetworkVerifyState } from './networkRules';

interface NetworkFormOperations {
  /** Shows the settings with which a device leaves the factory. */
  resetForm(): void;
  getFormData(): NetworkSettings;
  /** Changes some of the shown settings. */
  setFromData(values: Partial<NetworkSettings>): void;
  setVerifyData(flags: Partial<NetworkVerifyState>): void;
  getVerifyData(): NetworkVerifyState;
  /** Marks the form as edited or not. Only an edited form can be applied. */
  setIsEdit(isEdited: boolean): void;
}

/** Lets the owner of a network form drive it from outside. */
export const NetworkSettingsController = definePanelController<NetworkFormOperations>(
  'resetForm',
  'getFormData',
  'setFromData',
  'setVerifyData',
  'getVerifyData',
  'setIsEdit',
);

export type NetworkSettingsController = InstanceType<typeof NetworkSettingsController>;

export const useNetworkSettingsController = (given?: NetworkSettingsController): NetworkSettingsController =>
  useController(NetworkSettingsController, given);
