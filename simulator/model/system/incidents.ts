import * as v from 'valibot';
import { incident } from '../incident';
import { runSourceBackup } from './runSourceBackup';

export const SYSTEM_INCIDENTS = {
  /** The layers use all that the device has, so that no backup can take over, or leave some of it again. */
  backupResources: incident(v.object({ areLacking: v.boolean() }), (step, device, { areLacking }) => {
    device.lacksBackupResources = areLacking;
    runSourceBackup(step, device);
  }),
};
