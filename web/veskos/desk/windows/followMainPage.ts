import { OrlanMiniControlModel } from '../../api/stores/miniControlStore';
import { ROUTES } from '../../foundation/config/routes';
import { ConsoleModelTag, VirtualConsoleTag } from '../../foundation/enums/messages';
import { currentRouteAtom } from '../../foundation/stores/currentRoute';
import { useBizModelStore } from '../stores/bizModelStore';
import { useConsoleConfigStore } from '../stores/consoleConfigStore';
import { listenToVesko } from './windowMessengers';

/** Has the desk's window take what the main page sends into its own stores. Gives the function that ends it. */
export const followMainPage = (): (() => void) =>
  listenToVesko({
    [ConsoleModelTag.fullDataTag]: (data) =>
      useBizModelStore.getState().setter({ tag: ConsoleModelTag.fullDataTag, data }),
    async [ConsoleModelTag.xmlCacheTag]({ projectSns }) {
      const { adoptDescriptions } = await import('./adoptDescriptions');
      await adoptDescriptions(projectSns);
      useBizModelStore.getState().bumpXmlCacheVersion();
    },
    [VirtualConsoleTag.consoleType](consoleType) {
      // The window chooses the model itself while desks are laid out in it.
      if (useBizModelStore.getState().currentVirtualRoute !== ROUTES.deskConfig) {
        useConsoleConfigStore.setState({ consoleType });
      }
    },
    [VirtualConsoleTag.miniBindingConfigMapTag]: (miniBindingConfigMap) =>
      OrlanMiniControlModel.setState({ miniBindingConfigMap }),
    [VirtualConsoleTag.routeData]: (route) => currentRouteAtom.set(route),
  });
