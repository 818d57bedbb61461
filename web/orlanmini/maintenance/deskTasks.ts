import { create } from 'zustand';
import { POLLING_DONE, pollWithInterval } from '../../common/pollWithInterval';
import { sendOnce } from '../../veskos/api/changes/confirmChange';
import { type Failure, isSuccess } from '../../veskos/api/client/serviceReply';
import { DeviceBusinessState, DeviceOnlineState } from '../../veskos/foundation/enums/device';
import { DeviceReportTag } from '../../veskos/foundation/enums/reportTags';
import { DeviceOperateResult, FactoryResetStatus } from '../../veskos/foundation/enums/tasks';
import type { UpgradeProgressItem } from '../../veskos/foundation/types/deviceMaintenance';
import { askDeviceToken } from '../client/consolePage';
import { request } from '../client/request';
import { onReport } from '../link/serviceLink';
import { findNewest, type SmallDesk } from '../stores/miniPageStore';
import { resetOptionsForMode } from './resetOptions';

export type DeskTaskKind = 'upgrade' | 'reset';

/** Something long that a small desk does, or the outcome of the last one. */
export interface DeskTask {
  kind: DeskTaskKind;
  result: DeviceOperateResult;
  /** How far the task is, in per cent. A reset does not tell. */
  rate?: number;
  /** Whether the desk does not answer, as while it restarts. */
  isAway?: boolean;
}

type Progress = Pick<DeskTask, 'result' | 'rate'>;

const { UPGRADING, SUCCESS, ERROR } = DeviceOperateResult;

const POLL_MS = 1000;
const LONGEST_TASK_S: Readonly<Record<DeskTaskKind, number>> = { upgrade: 900, reset: 240 };

/** The tasks by serial number. They go on whichever desk and tab the page shows. */
export const useDeskTasks = create<Readonly<Record<string, DeskTask | undefined>>>(() => ({}));

export const isRunning = (task: DeskTask | undefined) => task?.result === UPGRADING;

/** Calls the handler for each report of how far the upgrade of a small desk is. Gives the function that ends it. */
const onUpgradeProgress = (sn: string, handler: (progress: Progress) => void) =>
  onReport<{ list?: UpgradeProgressItem[] }>(DeviceReportTag.upgradeProgressTag, ({ protocolHeader, protocolData }) => {
    const [item] = protocolData?.list ?? [];
    if (protocolHeader?.sn === sn && item?.result) handler({ result: item.result, rate: item.rate });
  });

/** The functions that end the following of each desk's newest task. */
const followers = new Map<string, () => void>();

/**
 * Shows an upgrade while its package is still on the way, which may take minutes. Otherwise the operator could come back
 * to the desk and begin another task. Gives the function that takes this back.
 */
function showAhead({ sn }: SmallDesk): () => void {
  const before = useDeskTasks.getState()[sn];
  // What somebody else has begun goes on, whatever becomes of this.
  if (isRunning(before)) return () => {};
  followers.get(sn)?.();
  useDeskTasks.setState({ [sn]: { kind: 'upgrade', result: UPGRADING } });
  return () => useDeskTasks.setState({ [sn]: before });
}

/** Upgrades a small desk with a package that lies on this computer. */
export async function upgradeDesk(desk: SmallDesk, packPath: string): Promise<Failure | undefined> {
  const { sn, ip, port } = desk;
  const body = new FormData();
  body.append('deviceConfigList', JSON.stringify([{ sn, ip, port }]));
  body.append('packPath', packPath);
  const takeBack = showAhead(desk);
  // The console logs in first, because the device service works with its login.
  await askDeviceToken(sn).catch(() => '');
  // The answer comes only when the desk has the package. By then the upgrade may already have failed.
  let progress: Progress | undefined;
  const stopListening = onUpgradeProgress(sn, (newest) => {
    progress = newest;
  });
  const failure = await sendOnce(request('POST vexhub/device/upgrade', { body }));
  stopListening();
  if (failure) {
    takeBack();
    // Another computer may have been faster, and its task is now followed instead.
    void resumeTask(findNewest(desk));
    return failure;
  }
  followTask(desk, 'upgrade', progress);
  return undefined;
}

export async function resetDesk(desk: SmallDesk, mode: number): Promise<Failure | undefined> {
  const body = { nodeId: desk.nodeId, options: resetOptionsForMode(mode) };
  const failure = await sendOnce(request('POST node/factory-reset', { device: desk, body }));
  if (failure && !(failure.isUnanswered && (await isResetting(findNewest(desk))))) return failure;
  followTask(desk, 'reset');
  return undefined;
}

/** Whether a desk has begun its reset, which may take it away before it can answer. */
const isResetting = async (desk: SmallDesk) =>
  desk.online === DeviceOnlineState.offline || (await READERS.reset(desk))?.result === UPGRADING;

/** The task that belongs to each listed state of a desk. */
const KINDS: Readonly<Partial<Record<DeviceBusinessState, DeskTaskKind>>> = {
  [DeviceBusinessState.underUpgrade]: 'upgrade',
  [DeviceBusinessState.theDeviceIsBeingRestoredToFactoryDefaults]: 'reset',
};

/** Takes up a task that was already running when the page was opened. */
export async function resumeTask(desk: SmallDesk): Promise<void> {
  const readTask = () => useDeskTasks.getState()[desk.sn];
  const kind = desk.status === undefined ? undefined : KINDS[desk.status];
  if (!kind || isRunning(readTask())) return;
  // Once a task has ended, the desk itself is asked, because it may still be listed with the state that it had then.
  if (readTask() && (await READERS[kind](desk))?.result !== UPGRADING) return;
  if (!isRunning(readTask())) followTask(desk, kind);
}

/** Ask a desk how its task is doing. They give nothing while it does not answer. */
const READERS: Readonly<Record<DeskTaskKind, (desk: SmallDesk) => Promise<Progress | undefined>>> = {
  async upgrade(device) {
    const reply = await request('GET node/upgrade/progress', { device, query: { nodeId: device.nodeId } });
    return isSuccess(reply) ? reply.data.list[0] : undefined;
  },
  /** A desk only tells that its reset keeps it busy, and not how far that is. */
  async reset(device) {
    const reply = await request('GET node/summary', { device, query: { nodeId: device.nodeId } });
    if (!isSuccess(reply)) return undefined;
    return { result: reply.data.status === DeviceBusinessState.businessFree ? SUCCESS : UPGRADING };
  },
};

/**
 * Follows a task to its end, from what the desk has reported of it so far. The desk reports on it, but neither while it
 * restarts nor over a broken link, so it is also asked.
 */
function followTask(desk: SmallDesk, kind: DeskTaskKind, reported?: Progress): void {
  const { sn } = desk;
  // Whether the task has begun. Until then the desk still tells the outcome of the last one.
  let hasBegun = false;
  let isAsking = false;
  let secondsLeft = LONGEST_TASK_S[kind];
  // An answer about the last task may still come once the next one has begun.
  let isOver = false;
  followers.get(sn)?.();
  followers.set(sn, () => {
    isOver = true;
  });
  const show = (task: Omit<DeskTask, 'kind'>) => useDeskTasks.setState({ [sn]: { kind, ...task } });
  const hasEnded = () => isOver || !isRunning(useDeskTasks.getState()[sn]);
  show(reported ?? { result: UPGRADING });

  const stopListening =
    kind === 'upgrade'
      ? onUpgradeProgress(sn, (progress) => {
          if (hasEnded()) return;
          hasBegun = true;
          show(progress);
        })
      : onReport<{ status?: FactoryResetStatus }>(DeviceReportTag.factoryResetProgressTag, (report) => {
          if (report.protocolHeader?.sn !== sn || hasEnded()) return;
          const status = report.protocolData?.status;
          if (status === FactoryResetStatus.failed) show({ result: ERROR });
          // The desk may still restart now, so it has to say itself when it is free.
          if (status === FactoryResetStatus.success) hasBegun = true;
        });

  async function ask(): Promise<void> {
    secondsLeft -= 1;
    if (secondsLeft <= 0 && !hasEnded()) show({ result: ERROR, isAway: true });
    if (hasEnded()) {
      stopListening();
      throw POLLING_DONE;
    }
    if (isAsking) return;
    isAsking = true;
    // The record is read again, since a reset may give the desk another address.
    const now = findNewest(desk);
    const progress = await READERS[kind](now);
    isAsking = false;
    if (hasEnded()) return;
    // One lost answer does not mean that an upgrade has begun: the desk may be busy with taking the package. A reset
    // begins at once, and often with a restart.
    const isAtWork = progress ? progress.result === UPGRADING : kind === 'reset';
    if (isAtWork || now.version !== desk.version) hasBegun = true;
    if (!progress) show({ ...useDeskTasks.getState()[sn], result: UPGRADING, isAway: true });
    else if (hasBegun && progress.result !== DeviceOperateResult.none) show(progress);
  }
  pollWithInterval(ask, POLL_MS);
}
