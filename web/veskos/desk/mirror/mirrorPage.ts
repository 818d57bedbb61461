import { ConsoleStatusTag, DataChangeCommandTag } from '../../foundation/enums/messages';
import { currentRouteAtom } from '../../foundation/stores/currentRoute';
import { stopAll } from '../../foundation/utils/stopAll';
import type { ConsoleWorkerBridge } from '../../worker/ConsoleWorkerBridge';
import { useConsoleConfigStore } from '../stores/consoleConfigStore';

/** Sends the route and the desk's configuration. They change seldom, so each goes at once. */
export function mirrorPage(bridge: ConsoleWorkerBridge): () => void {
  const sendRoute = (route: string) => bridge.sendDataChangeCommand(DataChangeCommandTag.setIsClearConsoleData, route);
  sendRoute(currentRouteAtom.get());
  // What the page knows is sent at the start, because this worker may have taken the place of a dead one.
  const known = useConsoleConfigStore.getState();
  if (known.consoleType) bridge.sendBizData(ConsoleStatusTag.consoleType, known.consoleType);
  if (known.activeConfigMidiInfo) {
    bridge.sendBizData(ConsoleStatusTag.activeConfigMidiInfo, known.activeConfigMidiInfo);
  }

  return stopAll(
    currentRouteAtom.subscribe(sendRoute),
    useConsoleConfigStore.subscribe(({ consoleType, activeConfigMidiInfo, activeHabitConfig }, before) => {
      if (consoleType !== before.consoleType) bridge.sendBizData(ConsoleStatusTag.consoleType, consoleType);
      if (activeConfigMidiInfo !== before.activeConfigMidiInfo) {
        bridge.sendBizData(ConsoleStatusTag.activeConfigMidiInfo, activeConfigMidiInfo);
      }
      if (activeHabitConfig !== before.activeHabitConfig) {
        bridge.sendBizData(ConsoleStatusTag.activeHabitConfig, activeHabitConfig);
      }
    }),
  );
}
