import { CompanionWindow, isSettingsView } from '../../desk/companion/CompanionWindow';
import { offerExportedButtons } from '../../desk/companion/exportButtons';
import { followCompanion } from '../../desk/companion/followCompanion';
import { keepPresence } from '../../desk/windows/windowPresence';
import { followStoredLook } from '../childPage/followStoredLook';
import { showChildPage } from '../childPage/showChildPage';

/** The companion's window, in one of its two views. */
void showChildPage({
  titleId: isSettingsView() ? 'companion-console' : 'companion-manage',
  // The shell takes a call without options for the window that it comes from.
  getActions: (bridge) => ({
    minimize: bridge.companionMinimizeWindow,
    maximize: bridge.companionMaximizeWindow,
    restore: bridge.companionWindowRestore,
    close: bridge.companionCloseWindow,
  }),
  start() {
    followStoredLook();
    offerExportedButtons();
    if (isSettingsView()) keepPresence('companion-setting');
    else followCompanion();
  },
  Content: CompanionWindow,
});
