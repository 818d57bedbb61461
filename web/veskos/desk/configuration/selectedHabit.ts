// The habit that the configuration page shows. It need not be the one in use.
import { logger } from '../../foundation/logging/logger';
import { useBizModelStore } from '../stores/bizModelStore';
import { useConsoleConfigStore } from '../stores/consoleConfigStore';
import { CustomConfigStore } from '../stores/customConfigStore';
import { fetchHabitDetails, loadActiveHabitConfig } from './activeHabit';
import { getDeskAddressee } from './deskAddressee';

const getProjectId = () => String(useBizModelStore.getState().engineData?.identify ?? '');

/** Chooses a habit and loads it. The one that is chosen already is not loaded again. */
export async function selectHabitConfig(habitId: number): Promise<void> {
  const { consoleType, selectUsedConfigId, orlanminiSelectedSn: orlanminiSn } = useConsoleConfigStore.getState();
  CustomConfigStore.setState({ selectedConfigId: undefined, isConfiguring: false });
  logger.info('setSelectedHabitConfig111', { consoleType, selectUsedConfigId, habitId });
  if (habitId === selectUsedConfigId) return;
  useConsoleConfigStore.setState({ selectUsedConfigId: habitId });
  if (!consoleType) return;

  const habit = await fetchHabitDetails(habitId, getProjectId(), getDeskAddressee());
  if (useConsoleConfigStore.getState().selectUsedConfigId !== habitId) return;
  if (!habit || 'code' in habit) {
    // Chosen again, it is loaded again.
    useConsoleConfigStore.setState({ selectedHabitConfig: undefined, selectUsedConfigId: undefined });
    return;
  }
  const selectedHabitConfig = { ...habit, consoleType, orlanminiSn };
  useConsoleConfigStore.setState({ selectedHabitConfig });
  logger.info('setSelectedHabitConfig', selectedHabitConfig);
}

/** Reads again which habits the configuration in use has, and the one of them that is in use. */
export async function refreshActiveHabit(): Promise<void> {
  const { activeConfig } = useConsoleConfigStore.getState();
  if (!activeConfig || !getProjectId()) return;
  logger.info('获取当前应用的配置');
  await loadActiveHabitConfig({ configID: activeConfig.configID });
  const { activeHabitConfig } = useConsoleConfigStore.getState();
  if (!CustomConfigStore.getState().isConfiguring && activeHabitConfig) await selectHabitConfig(activeHabitConfig.id);
}
