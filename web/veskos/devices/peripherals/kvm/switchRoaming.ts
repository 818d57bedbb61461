/*
 * Sends a toggle request that names no target state, with a check that the kept roaming value has
 * changed.
 */
import { changeAndRead } from '../../../api/changes/confirmChange';
import { tellUnder } from '../../../api/changes/tellRefusal';
import { putMediaMediaOnOff } from '../../../api/endpoints/videoStation';
import { keptRoaming } from '../../../device/reports/serviceData';

/** Switches the mouse's roaming among the computers to its other state. */
export async function switchRoaming(): Promise<void> {
  // Read before the request, as the check needs the old value.
  const before = keptRoaming.get();
  const failure = await changeAndRead(putMediaMediaOnOff(), keptRoaming.read, () => keptRoaming.get() !== before);
  if (failure) tellUnder('kvm-setting-label')(failure);
}
