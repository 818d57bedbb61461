import { showChildPage } from '../childPage/showChildPage';

const isSettingsView = location.href.includes('companionTag=companionSetting');

/** The window of the companion program's manager, in one of its two views. */
void showChildPage({
  titleId: isSettingsView ? 'companion-console' : 'companion-manage',
  // Without options each note acts on the window that it comes from.
  getActions: (bridge) => ({
    minimize: bridge.companionMinimizeWindow,
    maximize: bridge.companionMaximizeWindow,
    restore: bridge.companionWindowRestore,
    close: bridge.companionCloseWindow,
  }),
});
