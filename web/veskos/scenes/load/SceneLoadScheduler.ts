import { RegionFlag } from '../../foundation/enums/deviceData';
import { DeviceReportTag } from '../../foundation/enums/reportTags';
import { tagSequence } from '../../foundation/ids/tagSequence';
import { trackBusiness } from '../../foundation/logging/businessTracker';
import { businessLogger, logger } from '../../foundation/logging/logger';
import { createAtom } from '../../foundation/stores/atom';
import { useEditorStore } from '../../layers/layerEditorStore';
import { SceneLoadIntent } from './SceneLoadIntent';

/** The longest time for which a load holds cut and take, whatever its devices say. */
export const PGM_OCCUPANCY_TIMEOUT_MS = 35_000;

/** Which preset is loaded, and where. */
export interface PresetLoad {
  serial: number;
  region: RegionFlag;
  guids: readonly string[];
  /** Whether the layers that the preset does not hold stay. */
  isRelative: boolean;
}

export interface SceneLoadTask extends PresetLoad {
  /** Loads the preset. `isStale` turns true once a task waits that takes its place. */
  run(isStale: () => boolean): Promise<void>;
  /** Is called once, when the task has run or was dropped. */
  onEnd(): void;
}

/**
 * Whether the newer load takes the place of the older one, as when the operator leafs through the presets. One for other
 * screens does not, nor one that adds its layers to the older look.
 */
export const takesPlaceOf = (newer: PresetLoad, older: PresetLoad): boolean =>
  newer.region === older.region &&
  (newer.serial === older.serial || (!newer.isRelative && newer.guids.some((guid) => older.guids.includes(guid))));

/** The running task and the waiting one. */
export const sceneLoadTasksAtom = createAtom<{ active?: SceneLoadTask; pending?: SceneLoadTask }>('scene-loads', {});

/** A device does one load at a time. So one runs, and of those that come meanwhile the newest waits. */
export class SceneLoadScheduler {
  latestIntent: SceneLoadIntent | undefined;
  /** The screens that the last load has chosen in place of the operator, if it has. */
  ownChoice: readonly string[] | undefined;
  private pgmReleaseTimer: ReturnType<typeof setTimeout> | undefined;
  private endTracking = () => {};

  /** On an idle queue the task begins before this returns. */
  enqueueTask(task: SceneLoadTask): void {
    const { active, pending } = sceneLoadTasksAtom.get();
    if (pending) {
      const replacedByTask = { serial: task.serial, region: task.region };
      businessLogger.info('[perf][preset] drop-pending-task', {
        ...{ serial: pending.serial, region: pending.region, reason: '等待任务被更新任务替换', replacedByTask },
      });
    }
    this.dropPendingTask();
    if (active) sceneLoadTasksAtom.set({ active, pending: task });
    else void this.consume(task);
  }

  dropPendingTask(): void {
    const { active, pending } = sceneLoadTasksAtom.get();
    if (!pending) return;
    sceneLoadTasksAtom.set({ active });
    pending.onEnd();
  }

  startLocalIntent(snList: readonly string[], region: RegionFlag): SceneLoadIntent {
    // A load reports a take as well. It shares the counter of the takes, so the reports of the two cannot be mixed up.
    const { selectScreenslist } = useEditorStore.getState().screenEditSelectEdit;
    const intent = new SceneLoadIntent(tagSequence.next(DeviceReportTag.screenTakeTag), snList, selectScreenslist);
    this.latestIntent = intent;
    this.ownChoice = undefined;
    this.pgmReleaseTimer = setTimeout(() => {
      intent.trace('pgm-occupancy-timeout-release');
      this.abortLocalIntent();
    }, PGM_OCCUPANCY_TIMEOUT_MS);
    useEditorStore.setState({ isPgmSceneLoading: region === RegionFlag.PGM });
    this.endTracking = trackBusiness('preset load');
    intent.trace('collector-ready');
    return intent;
  }

  /**
   * Gives up the running load, and drops the waiting one. Nobody can tell how it has ended, so nothing follows it by
   * itself.
   */
  abortLocalIntent(): void {
    this.dropPendingTask();
    this.latestIntent?.abort();
  }

  private finishLocalIntent(): void {
    const intent = this.latestIntent;
    if (!intent) return;
    intent.trace(intent.isAborted ? 'local-intent-abort' : 'local-intent-finish');
    clearTimeout(this.pgmReleaseTimer);
    this.latestIntent = undefined;
    useEditorStore.setState({ isPgmSceneLoading: false });
    this.endTracking();
  }

  private async consume(task: SceneLoadTask): Promise<void> {
    sceneLoadTasksAtom.set({ active: task });
    try {
      await task.run(() => {
        const { pending } = sceneLoadTasksAtom.get();
        return pending !== undefined && takesPlaceOf(pending, task);
      });
    } catch (error) {
      logger.error('[perf][preset] scheduler-task-run-error', error);
    }
    this.finishLocalIntent();
    const { pending } = sceneLoadTasksAtom.get();
    if (pending) void this.consume(pending);
    else sceneLoadTasksAtom.set({});
    task.onEnd();
  }
}

export const sceneLoadScheduler = new SceneLoadScheduler();
