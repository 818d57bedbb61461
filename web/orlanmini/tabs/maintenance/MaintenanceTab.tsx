/*
 * Puts the upgrade and the reset of one desk on a page and bars both together. Whether a task of
 * this desk is running comes from the shared task store, and an effect asks to resume a task
 * whenever the desk changes.
 */
import { useEffect } from 'react';
import { isRunning, resumeTask, useDeskTasks } from '../../maintenance/deskTasks';
import { useFormatMessage } from '../../messages/lookup';
import type { DeskTabProps } from '../deskTab';
import { DeskReset } from './DeskReset';
import { DeskUpgrade } from './DeskUpgrade';
import '../deskSections.css';

/** The tab in which the small desk is updated and reset. */
export function MaintenanceTab({ desk, obstacle }: DeskTabProps) {
  const formatMessage = useFormatMessage();
  const isWorking = useDeskTasks((tasks) => isRunning(tasks[desk.sn]));
  useEffect(() => void resumeTask(desk), [desk]);
  // An obstacle handed in comes before the desk's own task. A running upgrade thus bars the reset
  // as well, and the other way round.
  const barred = obstacle ?? (isWorking ? 'device-is-busy' : undefined);
  return (
    <div className="desk-sections">
      <section>
        <h2>{formatMessage({ id: 'device-upgrade-version' })}</h2>
        <DeskUpgrade desk={desk} obstacle={barred} />
      </section>
      <section>
        <h2>{formatMessage({ id: 'device-info-reset-title' })}</h2>
        <DeskReset desk={desk} obstacle={barred} />
      </section>
    </div>
  );
}
