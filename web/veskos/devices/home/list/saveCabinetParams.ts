import { type Failure, failedReply, isSuccess } from '../../../api/client/serviceReply';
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
  const before = useDeviceListStore.getState().needHardenSns;
  const reply = await putCabinetSolid({ type: 1, screenIds }, target);
  if (!isSuccess(reply)) return reply;
  const { needHardenSns, setNeedHardenSns } = useDeviceListStore.getState();
  // What was changed while the request was under way may not have been saved with it.
  if (needHardenSns === before) setNeedHardenSns(new Set([...needHardenSns].filter((one) => one !== sn)));
  return undefined;
}
