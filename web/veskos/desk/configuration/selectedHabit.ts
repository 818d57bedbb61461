// The habit that the configuration page shows. It need not be the one in use.
import { newestOnly } from '../../../common/newestOnly';
import { toast } from '../../../kit/toast/toast';
import { describeRefusal } from '../../api/changes/tellRefusal';
import { failedReply } from '../../api/client/serviceReply';
import { logger } from '../../foundation/logging/logger';
import { watchFields } from '../../foundation/stores/storeFields';
import { useBizModelStore } from '../stores/bizModelStore';
import { useConsoleConfigStore } from '../stores/consoleConfigStore';
import { CustomConfigStore } from '../stores/customConfigStore';
import { fetchHabitDetails, loadActiveHabitConfig } from './activeHabit';
import { getDeskAddressee } from './deskAddressee';

const getProjectId = () => String(useBizModelStore.getState().engineData?.identify ?? '');

/** The load of the habit that is chosen. @owner request */
let loading = Promise.resolve();

/** Chooses a habit and loads it. The one that is chosen already is not loaded again, but may still be on its way. */
export async function selectHabitConfig(habitId: number): Promise<void> {
  const { consoleType, selectUsedConfigId } = useConsoleConfigStore.getState();
  CustomConfigStore.setState({ selectedConfigId: undefined, isConfiguring: false });
  logger.info('setSelectedHabitConfig111', { consoleType, selectUsedConfigId, habitId });
  if (habitId !== selectUsedConfigId) {
    useConsoleConfigStore.setState({ selectUsedConfigId: habitId });
    loading = loadSelectedHabit(habitId);
  }
  await loading;
}

const loads = newestOnly();

async function loadSelectedHabit(habitId: number): Promise<void> {
  // The same id may be chosen again for another project, or for a small console that has a habit of this id too.
  const isNewest = loads.begin();
  const { consoleType, orlanminiSelectedSn: orlanminiSn } = useConsoleConfigStore.getState();
  if (!consoleType) return;
  const habit = await fetchHabitDetails(habitId, getProjectId(), getDeskAddressee());
  if (!isNewest() || useConsoleConfigStore.getState().selectUsedConfigId !== habitId) return;
  if (!habit || 'code' in habit) {
    toast.error(describeRefusal(habit ?? failedReply('the keys cannot be read')));
    // The choice is cleared, so that choosing the habit again loads it again.
    useConsoleConfigStore.setState({ selectedHabitConfig: undefined, selectUsedConfigId: undefined });
    return;
  }
  const selectedHabitConfig = { ...habit, consoleType, orlanminiSn };
  useConsoleConfigStore.setState({ selectedHabitConfig });
  logger.info('setSelectedHabitConfig', selectedHabitConfig);
}

/**
 * Keeps the habits current for the page of the configurations, at first and with each project: the places of the
 * objects on the keys are kept for each. While the page was closed, nobody followed them. Gives the function that ends
 * it.
 */
export function followHabits(): () => void {
  void refreshActiveHabit();
  return watchFields(useBizModelStore, ['engineData'], () => void refreshActiveHabit());
}

/**
 * Keeps only the habit that is shown current, for a page that is told of the one in use anyway. Gives the function that
 * ends it.
 */
export const followShownHabit = (): (() => void) =>
  watchFields(useBizModelStore, ['engineData'], () => void reloadShownHabit());

/** Reads again the habits of the configuration in use, and the one that is shown, as after a change of the project. */
export async function refreshActiveHabit(): Promise<void> {
  const { activeConfig } = useConsoleConfigStore.getState();
  if (!activeConfig || !getProjectId()) return;
  logger.info('获取当前应用的配置');
  await loadActiveHabitConfig({ configID: activeConfig.configID });
  await reloadShownHabit(useConsoleConfigStore.getState().activeHabitConfig?.id);
}

/** Loads the chosen habit again, or this one where none is chosen. */
async function reloadShownHabit(otherwise?: number): Promise<void> {
  const { selectUsedConfigId: habitId = otherwise } = useConsoleConfigStore.getState();
  if (CustomConfigStore.getState().isConfiguring || habitId === undefined || !getProjectId()) return;
  useConsoleConfigStore.setState({ selectUsedConfigId: undefined });
  await selectHabitConfig(habitId);
}
