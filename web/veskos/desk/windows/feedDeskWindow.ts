import { OrlanMiniControlModel } from '../../api/stores/miniControlStore';
import { ConfigManage } from '../../foundation/config/runtimeConfig';
import { ConsoleModelTag, VirtualConsoleTag } from '../../foundation/enums/messages';
import { currentRouteAtom } from '../../foundation/stores/currentRoute';
import { watchFields } from '../../foundation/stores/storeFields';
import { stopAll } from '../../foundation/utils/stopAll';
import { beforeNextPaint, takeChangedFields } from '../mirror/sendChanges';
import { useBizModelStore } from '../stores/bizModelStore';
import { useConsoleConfigStore } from '../stores/consoleConfigStore';
import { readModelByTag } from '../stores/modelTags';
import { crossWindowMessenger, listenToVirtual } from './windowMessengers';

/**
 * Sends the desk's window the project's lists, and what its knobs and faders move, while it is open. It loads no device
 * by itself. Gives the function that ends it.
 */
export function feedDeskWindow(): () => void {
  const { sendMessageToVirtual } = crossWindowMessenger;
  let stopFeeding: (() => void) | undefined;

  function feed(): () => void {
    // A hardware console has the desk itself, and no window for it.
    if (!ConfigManage.getInstance().getExpandCfg().IsNormalScreen) return () => {};
    const sent = {};
    const { request, flush, cancel } = beforeNextPaint(() => {
      const data = takeChangedFields(sent, readModelByTag(useBizModelStore.getState()));
      if (data) void sendMessageToVirtual({ tag: ConsoleModelTag.fullDataTag, data });
    });
    function sendConsoleType(): void {
      const { consoleType } = useConsoleConfigStore.getState();
      if (consoleType) void sendMessageToVirtual({ tag: VirtualConsoleTag.consoleType, data: consoleType });
    }
    function sendMiniBindings(): void {
      const data = OrlanMiniControlModel.getState().miniBindingConfigMap;
      void sendMessageToVirtual({ tag: VirtualConsoleTag.miniBindingConfigMapTag, data });
    }
    const sendRoute = (data: string) => void sendMessageToVirtual({ tag: VirtualConsoleTag.routeData, data });

    request();
    flush();
    sendConsoleType();
    sendMiniBindings();
    sendRoute(currentRouteAtom.get());
    return stopAll(
      cancel,
      useBizModelStore.subscribe(request),
      watchFields(useConsoleConfigStore, ['consoleType'], sendConsoleType),
      watchFields(OrlanMiniControlModel, ['miniBindingConfigMap'], sendMiniBindings),
      currentRouteAtom.subscribe(sendRoute),
    );
  }

  function stop(): void {
    stopFeeding?.();
    stopFeeding = undefined;
  }
  return stopAll(
    stop,
    listenToVirtual({
      [VirtualConsoleTag.virtualConsoleReady]() {
        stop();
        stopFeeding = feed();
      },
      [VirtualConsoleTag.virtualConsoleClose]: stop,
    }),
  );
}
