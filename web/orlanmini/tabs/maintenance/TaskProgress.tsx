/*
 * Turns the stored task of a desk into a message: still running, done or failed. The task is read
 * from the shared store by sn, and its result picks the text from a table with one row for each
 * kind of task.
 */
import { Progress } from 'antd';
import { StateMark } from '../../../kit/controls/smallControls';
import { DeviceOperateResult } from '../../../veskos/foundation/enums/tasks';
import { type DeskTaskKind, useDeskTasks } from '../../maintenance/deskTasks';
import { type PageMessageId, useFormatMessage } from '../../messages/lookup';

const { SUCCESS, ERROR } = DeviceOperateResult;

const TEXTS: Readonly<Record<DeskTaskKind, Record<'running' | 'done' | 'failed', PageMessageId>>> = {
  upgrade: { running: 'device-upgrading', done: 'device-upgrade-success', failed: 'device-upgrade-fail' },
  reset: { running: 'device-restoring', done: 'device-restore-success', failed: 'device-restore-fail' },
};

/** Shows how far the newest task of a small desk is, or how it ended. */
export function TaskProgress({ sn, kind }: { sn: string; kind: DeskTaskKind }) {
  const formatMessage = useFormatMessage();
  const task = useDeskTasks((tasks) => tasks[sn]);
  // The store has one entry per sn, so nothing is shown without a task or for one of the other
  // kind. While a reset is stored, the display for upgrades stays empty.
  if (task?.kind !== kind) return null;
  const { result, rate, isAway = false } = task;
  const texts = TEXTS[kind];
  if (result === SUCCESS) return <StateMark tone="good">{formatMessage({ id: texts.done })}</StateMark>;
  if (result === ERROR) {
    return <StateMark tone="error">{formatMessage({ id: isAway ? 'mini-task-silent' : texts.failed })}</StateMark>;
  }
  // With neither end reached, the task counts as running. A rate of 0 still draws the bar, as only
  // a missing rate leaves it out.
  return (
    <div role="status">
      {formatMessage({ id: isAway ? 'device-info-restart-loading' : texts.running })}
      {rate !== undefined && <Progress percent={rate} status="active" />}
    </div>
  );
}
