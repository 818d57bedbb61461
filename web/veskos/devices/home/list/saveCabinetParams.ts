import { repeatChange } from '../../../api/changes/repeatChange';
import { type Failure, failedReply } from '../../../api/client/serviceReply';
import { putCabinetSolid } from '../../../api/endpoints/cabinets';
import { useDeviceListStore } from '../../../api/stores/deviceListStore';
import { getDeviceConnectionInfo } from '../../../device/core/accessToken';
import { ScreenType } from '../../../foundation/enums/screen';
import { readDeviceScreenList } from '../../../foundation/stores/readDeviceSections';

/** Has the cabinets of all the device's screens keep their parameters over a power cut. */
export async function saveCabinetParams(sn: string): Promise<Failure | undefined> {
  const target = getDeviceConnectionInfo({ sn });
  if (!target) return failedReply('no such device');
  const screenIds = readDeviceScreenList(sn)
    .filter(({ screenIdObj }) => screenIdObj.type !== ScreenType.MVR)
    .map(({ screenId }) => screenId);
  const wasUnsaved = useDeviceListStore.getState().needHardenSns.has(sn);
  // The note is removed before the request. What is changed while that is under way may not be saved with it, and notes
  // the device again.
  noteUnsaved(sn, false);
  const failure = await repeatChange(() => putCabinetSolid({ type: 1, screenIds }, target));
  if (failure && wasUnsaved) noteUnsaved(sn, true);
  return failure;
}

function noteUnsaved(sn: string, isUnsaved: boolean): void {
  const { needHardenSns, setNeedHardenSns } = useDeviceListStore.getState();
  const others = [...needHardenSns].filter((one) => one !== sn);
  setNeedHardenSns(new Set(isUnsaved ? [...others, sn] : others));
}
