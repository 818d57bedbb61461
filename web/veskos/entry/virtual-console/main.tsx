import { leaveEditor } from '../../desk/files/unsavedChanges';
import { showChildPage } from '../childPage/showChildPage';
import { DeskWindow, deskRouter } from './DeskWindow';
import { startDeskWindow } from './startDeskWindow';

/** The window of the desk on screen. */
void showChildPage({
  titleId: 'virtual-console',
  getActions: (bridge) => ({
    minimize: bridge.minimizeWindow,
    maximize: bridge.maximizeWindow,
    restore: bridge.virtualWindowRestore,
    close: () => leaveEditor(bridge.closeWindow),
  }),
  start: () => startDeskWindow(deskRouter),
  Content: DeskWindow,
});
