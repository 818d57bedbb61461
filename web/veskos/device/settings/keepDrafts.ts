import type { LeftDrafts } from '../../../kit/form/useDraft';
import { ownedBy } from '../../api/stores/owners';

/**
 * Makes the place where a form keeps what was edited for one thing while it shows others. What is edited for a device, or
 * for a thing whose name begins with its serial number, ends with that device.
 */
export const keepDrafts = <Value>(): LeftDrafts<Value> => ownedBy('project', ownedBy('device', new Map()));
