import { leaveWindow } from '../../foundation/instances/leaveWindow';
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
    close: () => leaveWindow(bridge.closeWindow),
  }),
  start: () => startDeskWindow(deskRouter),
  Content: DeskWindow,
});
