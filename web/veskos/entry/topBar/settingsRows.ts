import type { ComponentType } from 'react';
import type { CompanionWindowType } from '../../../../core/back/companionWindow';
import type { KitIconName } from '../../../kit/controls/iconFont';
import { useScreenResourceStateStore } from '../../api/stores/screenResourceState';
import { companionConsoleChoice, openCompanionWindow } from '../../desk/companion/companionConsole';
import { accessibilitySupportAtom, toggleHideVirtualKeyboard } from '../../desk/hardware/accessibilitySupport';
import { openOrlanMiniWindow } from '../../desk/windows/openOrlanMiniWindow';
import { ROUTES } from '../../foundation/config/routes';
import { CONSOLE_RUNTIMES, type RuntimeGroup } from '../../foundation/config/runtimeGroups';
import { OnOff } from '../../foundation/enums/screen';
import type { MessageId } from '../../foundation/messages/lookup';
import { screenViewStateAtom, setScreenViewState } from '../../screens/model/screenView';
import { dialogOnDemand } from '../onDemand';

/** Something that is on or off. Its row has a check mark while it is on. */
interface Choice {
  isOn(): boolean;
  subscribe(onChange: () => void): () => void;
  toggle(): void;
}

/** A row leads to a page, opens a dialog or a window, or switches a choice. */
export interface SettingsRow {
  key: string;
  labelId: MessageId;
  icon: KitIconName;
  route?: string;
  Dialog?: ComponentType<{ onClose(): void }>;
  choice?: Choice;
  /** Opens a window. */
  open?(): void;
  /** Whether the page is about the desk. A computer shows such a page in the desk's window. */
  inDeskWindow?: true;
  /** Whether the row needs an entered device. */
  needsDevice?: true;
  /** The consoles on which the row is offered. Without it, that is everywhere. */
  runtimes?: RuntimeGroup;
}

const MANAGER: CompanionWindowType.COMPANION_MANAGER = 'companionManager' as CompanionWindowType.COMPANION_MANAGER;

const screenResources: Choice = {
  isOn: () => useScreenResourceStateStore.getState().screenResouceState === OnOff.on,
  subscribe: useScreenResourceStateStore.subscribe,
  toggle: () =>
    useScreenResourceStateStore.getState().setScreenResouceState(screenResources.isOn() ? OnOff.off : OnOff.on),
};

const viewFollowsChoice: Choice = {
  isOn: () => screenViewStateAtom.get() === OnOff.on,
  subscribe: screenViewStateAtom.subscribe,
  toggle: () => setScreenViewState(viewFollowsChoice.isOn() ? OnOff.off : OnOff.on),
};

const hidesKeyboard: Choice = {
  isOn: () => !accessibilitySupportAtom.get(),
  subscribe: accessibilitySupportAtom.subscribe,
  toggle: toggleHideVirtualKeyboard,
};

/** The rows of the settings menu, in its order: first the pages, then what opens beside the page, and last the switches. */
export const SETTINGS_ROWS: readonly SettingsRow[] = [
  { key: 'uniformControl', labelId: 'common-work-mode', icon: 'settings-uniform', route: ROUTES.uniformControl },
  { key: 'linkSetting', labelId: 'nav-setting-link-setting', icon: 'settings-link', route: ROUTES.linkSetting },
  { key: 'maintain', labelId: 'maintain-nav', icon: 'nav-maintain', route: ROUTES.deviceUpgrade },
  {
    key: 'preferences',
    labelId: 'preference-settings',
    icon: 'settings-preferences',
    route: `${ROUTES.device}/general`,
    needsDevice: true,
  },
  {
    key: 'peripherals',
    labelId: 'common-nav-external-setting',
    icon: 'nav-peripherals',
    route: ROUTES.externalSetting,
    runtimes: CONSOLE_RUNTIMES,
  },
  {
    key: 'consoleSettings',
    labelId: 'common-nav-panel-setting',
    icon: 'nav-console-settings',
    route: ROUTES.deviceSetting,
    runtimes: CONSOLE_RUNTIMES,
  },
  {
    key: 'deskConfig',
    labelId: 'config-mode-setting',
    icon: 'settings-desk',
    route: ROUTES.deskConfig,
    inDeskWindow: true,
  },
  {
    key: 'companionManage',
    labelId: 'companion-manage',
    icon: 'settings-companion',
    open: () => openCompanionWindow({ isCompanionTag: MANAGER }),
  },
  {
    key: 'orlanMini',
    labelId: 'orlan-mini',
    icon: 'settings-small-desk',
    open: () => void openOrlanMiniWindow(),
    runtimes: ['pc'],
  },
  {
    key: 'inputView',
    labelId: 'common-source-show-title',
    icon: 'settings-input-view',
    Dialog: dialogOnDemand(async () => (await import('../../inputs/live/InputViewSettings')).InputViewDialog),
  },
  {
    key: 'companionConsole',
    labelId: 'companion-console',
    icon: 'nav-companion-console',
    choice: companionConsoleChoice,
  },
  {
    key: 'screenResources',
    labelId: 'common-screen-resource-show',
    icon: 'settings-resources',
    choice: screenResources,
  },
  { key: 'screenView', labelId: 'common-screen-view-follow', icon: 'settings-screen-view', choice: viewFollowsChoice },
  {
    key: 'hideKeyboard',
    labelId: 'hide-virtual-keyboard',
    icon: 'settings-keyboard',
    choice: hidesKeyboard,
    runtimes: CONSOLE_RUNTIMES,
  },
];
