// The habit in use: on which keys of the desk the objects of the project lie.

import { isEqual } from '../../../common/isEqual';
import { newestOnly } from '../../../common/newestOnly';
import { repeatChange } from '../../api/changes/repeatChange';
import type { RequestOptions } from '../../api/client/send';
import { type Failure, isSuccess } from '../../api/client/serviceReply';
import { fetchHabit, fetchHabitList, fetchHabitPositions, setActiveHabit } from '../../api/endpoints/stationRequests';
import { Retry } from '../../device/core/Retry';
import { deviceReportBus } from '../../device/reports/reportBus';
import { ConfigUseState } from '../../foundation/enums/deskConfig';
import { ReplyCode } from '../../foundation/enums/replyCodes';
import { logger } from '../../foundation/logging/logger';
import type { Habit, KeyPositionBinding } from '../../foundation/types/deskConfig';
import type { PageReport } from '../../foundation/types/pageReport';
import type { ActiveHabitConfig, EngineCommonData } from '../../worker/modelTypes';
import { useBizModelStore } from '../stores/bizModelStore';
import { useConsoleConfigStore } from '../stores/consoleConfigStore';
import { CustomConfigStore } from '../stores/customConfigStore';
import { getDeskAddressee, rememberDesk } from './deskAddressee';
import { isAboutOwnDesk } from './isAboutOwnDesk';

type Project = Pick<EngineCommonData, 'identify'> | undefined;
type Header = PageReport['protocolHeader'];

export interface LoadedHabit {
  /** All habits of the configuration. */
  habits: Habit[];
  /** The habit in use, `null` when none can be used, and nothing when the service knows no more of it than its id. */
  habit: ActiveHabitConfig | null | undefined;
}

const getProject = (): Project => useBizModelStore.getState().engineData;

const loads = newestOnly(rememberDesk);
/**
 * The habits that this page is putting in use, to which the service reports that too. Each desk numbers its own, so the
 * desk counts as well.
 * @owner request
 */
const activations = new Set<{ habitId: number; desk: RequestOptions | undefined }>();
/** The habit that is on its way to take the place of the active one. @owner request */
let awaitedHabitId: number | undefined;
/** Counts what has changed of the habit in use. A load that began before may have read what was there until then. */
let changeCount = 0;
/** The load of a configuration's habits that has not ended. A single habit must not take its place. @owner request */
let loadOfAll: { isCurrent(): boolean; begin(): Promise<void> } | undefined;
const retry = new Retry();

/**
 * Begins a load and gives the test whether its result still counts: no later one has begun, and project and desk are
 * the same.
 */
function beginLoad(): () => boolean {
  const isNewest = loads.begin();
  const identify = getProject()?.identify;
  return () => isNewest() && getProject()?.identify === identify;
}

/**
 * Loads the habit in use of a configuration, and sends the worker a fresh start with it. A failure changes nothing, and
 * the habit is loaded again after a pause: the keys of the configuration before would do something else.
 */
export async function loadActiveHabitConfig({
  configID,
  headers = getDeskAddressee(),
  engineData = getProject(),
}: {
  configID: number;
  headers?: RequestOptions;
  engineData?: Project;
}): Promise<void> {
  const isCurrent = beginLoad();
  const begin = () => loadActiveHabitConfig({ configID, headers, engineData });
  loadOfAll = { isCurrent, begin };
  const loaded = await fetchActiveHabit(configID, String(engineData?.identify ?? ''), headers);
  if (!isCurrent()) return;
  if ('code' in loaded) {
    logger.error('切换设备获取使用习惯失败:', loaded);
    retry.later(() => isCurrent() && begin());
    return;
  }
  loadOfAll = undefined;
  retry.succeed();
  storeLoadedHabit(loaded);
  if (loaded.habit) deviceReportBus.emit('habit-loaded', undefined);
}

/** Reads the habit in use, and once more when it changes meanwhile, as by another console. */
export async function fetchActiveHabit(
  configId: number,
  projectId: string,
  headers: RequestOptions | undefined,
): Promise<LoadedHabit | Failure> {
  const countBefore = changeCount;
  const list = await fetchHabitList({ configId }, headers);
  if (!isSuccess(list)) return list;
  const habits = list.data?.usingHabits ?? [];
  const used = habits.find(({ state }) => state === ConfigUseState.used);
  const chosen = used ?? habits.find(({ defaultHabit }) => defaultHabit);
  if (!chosen?.id) return { habits, habit: null };
  const activation = { habitId: chosen.id, desk: headers };
  if (!used) {
    activations.add(activation);
    const failure = await repeatChange(() => setActiveHabit({ configId, habitId: chosen.id }, headers), {
      // The operator may have chosen another one meanwhile.
      isStillMeant: () => changeCount === countBefore,
    });
    if (failure && (failure.isInDoubt || failure.code === ReplyCode.busy)) {
      activations.delete(activation);
      return failure;
    }
  }
  const habit = await fetchHabitDetails(chosen.id, projectId, headers);
  // From now on, a report of this habit means that somebody else has put it in use again.
  activations.delete(activation);
  if (habit && 'code' in habit) return habit;
  return changeCount === countBefore ? { habits, habit } : fetchActiveHabit(configId, projectId, headers);
}

/**
 * Reads a habit with the positions of the objects. Without the positions, the default habit would hand out every key
 * anew, so their loss is a failure too.
 */
export async function fetchHabitDetails(
  habitId: number,
  projectId: string,
  headers: RequestOptions | undefined,
): Promise<ActiveHabitConfig | Failure | undefined> {
  const reply = await fetchHabit({ habitId }, headers);
  if (!isSuccess(reply)) return reply;
  const habit = reply.data?.find(({ id }) => id === habitId);
  if (!habit) return undefined;
  const positions = await fetchHabitPositions({ habitId, projectId }, headers);
  return isSuccess(positions) ? { ...habit, keyPositions: positions.data ?? [] } : positions;
}

export function storeLoadedHabit({ habits, habit }: LoadedHabit): void {
  useConsoleConfigStore.setState({
    usedConfigList: habits.map(({ id, name, state, defaultHabit }) => ({
      configID: id,
      configName: name,
      state,
      isDefault: defaultHabit,
    })),
  });
  if (habit) applyActiveHabitDetails(habit, habit.keyPositions);
  else if (habit === undefined) useConsoleConfigStore.setState({ activeHabitConfig: undefined });
}

/**
 * Shows a habit that was loaded as the one in use. The habit that the settings pages show is replaced when it belongs
 * to another desk.
 */
export function applyActiveHabitDetails(
  habit: Omit<ActiveHabitConfig, 'keyPositions'>,
  keyPositions: KeyPositionBinding[] = [],
): void {
  const active = { ...habit, keyPositions };
  const { selectedHabitConfig: selected, consoleType, orlanminiSelectedSn } = useConsoleConfigStore.getState();
  useConsoleConfigStore.setState({ activeHabitConfig: active });
  if (!selected || (selected.consoleType === consoleType && selected.orlanminiSn === orlanminiSelectedSn)) return;
  const selectedHabitConfig = { ...active, consoleType, orlanminiSn: orlanminiSelectedSn };
  logger.info('setSelectedHabitConfig', selectedHabitConfig);
  useConsoleConfigStore.setState({ selectedHabitConfig });
  if (CustomConfigStore.getState().selectedConfigId === undefined) {
    useConsoleConfigStore.setState({ selectUsedConfigId: habit.id });
  }
}

/** Takes in that another habit of the desk's configuration has been put in use. */
export async function handleActiveHabitChange(
  habitId: number,
  header: Header,
  engineData: Project = getProject(),
): Promise<void> {
  const desk = getDeskAddressee();
  const isByThisPage = [...activations].some((one) => one.habitId === habitId && isEqual(one.desk, desk));
  if (isByThisPage || !isAboutOwnDesk(header)) return;
  changeCount++;
  const { activeHabitConfig: active, usedConfigList } = useConsoleConfigStore.getState();
  if (!active?.id || !engineData?.identify) return;
  if (habitId === (awaitedHabitId ?? active.id)) return;
  useConsoleConfigStore.setState({
    usedConfigList: usedConfigList.map((entry) => ({
      ...entry,
      state: entry.configID === habitId ? ConfigUseState.used : ConfigUseState.unuse,
    })),
  });
  await loadHabitById({ habitId }, engineData);
}

export async function loadHabitById(
  { habitId }: { habitId: number },
  engineData: Project = getProject(),
): Promise<void> {
  if (loadOfAll?.isCurrent()) return loadOfAll.begin();
  const isCurrent = beginLoad();
  awaitedHabitId = habitId;
  const habit = await fetchHabitDetails(habitId, String(engineData?.identify ?? ''), getDeskAddressee());
  if (habit && 'code' in habit && isCurrent()) {
    // The habit is loaded again after a pause. Without it the desk would go on with the old keys, and the worker would
    // store them again.
    retry.later(() => (isCurrent() ? loadHabitById({ habitId }, engineData) : forget(habitId)));
    return;
  }
  forget(habitId);
  if (!isCurrent() || (habit && 'code' in habit)) return;
  retry.succeed();
  useConsoleConfigStore.setState({ activeHabitConfig: habit });
}

/** Gives up waiting for a habit that was to take the place of the active one. */
function forget(habitId: number): void {
  if (awaitedHabitId === habitId) awaitedHabitId = undefined;
}

/** Reads again where the objects lie, after a change that the desk's own pages have made. */
export async function refreshActiveHabitPositions(habitId: number, projectId: string | number): Promise<void> {
  changeCount++;
  if (useConsoleConfigStore.getState().activeHabitConfig?.id !== habitId) return;
  // The change may come from a project that has been left since, and whose keys are not those of the open one.
  if (String(getProject()?.identify) === String(projectId)) await loadHabitById({ habitId });
}
