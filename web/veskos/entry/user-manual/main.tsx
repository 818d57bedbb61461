import { followStoredLook } from '../childPage/followStoredLook';
import { showChildPage } from '../childPage/showChildPage';
import { UserManual } from './UserManual';

/** The window of the user manual. */
void showChildPage({
  titleId: 'common-nav-user-manual',
  getActions: (bridge) => ({
    minimize: bridge.userManualMinimizeWindow,
    maximize: bridge.userManualMaximizeWindow,
    restore: bridge.userManualWindowRestore,
    close: bridge.userManualCloseWindow,
  }),
  start: followStoredLook,
  Content: UserManual,
});
