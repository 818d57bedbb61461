import { getConsoleType } from '../../desk/resolveConsoleType';
import { useConsoleConfigStore } from '../../desk/stores/consoleConfigStore';
import { ConfigManage, cfg } from '../../foundation/config/runtimeConfig';
import { showChildPage } from '../childPage/showChildPage';
import { KeyScreen } from './KeyScreen';

/**
 * The page of the keyboard view, which shows the desk on a screen of its own. It is an application by itself, so it
 * knows the main page only by what the service tells of the keys.
 */
void showChildPage({
  titleId: 'virtual-console',
  start: () => useConsoleConfigStore.setState({ consoleType: getConsoleType({ ...cfg, ...ConfigManage.getCfg() }) }),
  Content: KeyScreen,
  hasBar: false,
});
