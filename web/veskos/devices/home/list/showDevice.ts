import { enterDevice } from '../../../device/project/deviceActions';
import { tellOccupationRefusal } from '../../../device/project/tellOccupationRefusal';

/** Enters a device. It is on display even when it refuses to be occupied, so the operator must hear of that. */
export async function showDevice(sn: string): Promise<void> {
  const failure = await enterDevice(sn);
  if (failure) tellOccupationRefusal(sn, failure);
}
