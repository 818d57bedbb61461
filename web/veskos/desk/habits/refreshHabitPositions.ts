import { newestOnly } from '../../../common/newestOnly';
import { isSuccess } from '../../api/client/serviceReply';
import { fetchHabitPositions } from '../../api/endpoints/stationRequests';
import { Retry } from '../../device/core/Retry';
import { deviceReportBus } from '../../device/reports/reportBus';
import { ConsoleType } from '../../foundation/enums/deskConfig';
import { VirtualConsoleTag } from '../../foundation/enums/messages';
import { refreshActiveHabitPositions } from '../configuration/activeHabit';
import { getDeskAddressee, rememberDesk } from '../configuration/deskAddressee';
import { isDeskWindow } from '../keyboard/switchSources';
import { useBizModelStore } from '../stores/bizModelStore';
import { useConsoleConfigStore } from '../stores/consoleConfigStore';
import { crossWindowMessenger } from '../windows/windowMessengers';

const refreshes = newestOnly(rememberDesk);
const retry = new Retry();

/** Gives the small console whose habits are shown, unless they are those of another desk. */
export function getShownMini(): string | undefined {
  const { consoleType, orlanminiSelectedSn } = useConsoleConfigStore.getState();
  return consoleType === ConsoleType.orlanmini ? orlanminiSelectedSn : undefined;
}

/**
 * Reads again on which keys the objects lie, after a change of a habit. If it is the one in use, the live desk follows:
 * the main page would otherwise put the old positions back. The habits of a small console have numbers of their own, so
 * `miniSn` names the console.
 */
export async function refreshHabitPositions(habitId: number, projectId: string, miniSn?: string): Promise<void> {
  if (isDeskWindow()) {
    const data = { habitId, projectId, miniSn };
    void crossWindowMessenger.sendMessageToVesko({ tag: VirtualConsoleTag.habitPositionsTag, data });
  } else if (miniSn) deviceReportBus.emit('mini-habit', miniSn);
  // Another desk may have been chosen since the change was made.
  if (miniSn !== getShownMini()) return;
  const isNewest = refreshes.begin();
  const [reply] = await Promise.all([
    fetchHabitPositions({ habitId, projectId }, getDeskAddressee()),
    refreshActiveHabitPositions(habitId, projectId),
  ]);
  const { selectedHabitConfig: shown } = useConsoleConfigStore.getState();
  // Another project or small console may have been chosen since, with a habit of the same id.
  const isSameProject = String(useBizModelStore.getState().engineData?.identify) === projectId;
  if (!isNewest() || shown?.id !== habitId || !isSameProject) return;
  if (!isSuccess(reply)) {
    // Without another try, the keys would go on showing what lay there before the change.
    const isShown = () => useConsoleConfigStore.getState().selectedHabitConfig === shown;
    retry.later(() => isNewest() && isShown() && refreshHabitPositions(habitId, projectId, miniSn));
    return;
  }
  retry.succeed();
  useConsoleConfigStore.setState({ selectedHabitConfig: { ...shown, keyPositions: reply.data ?? [] } });
}
