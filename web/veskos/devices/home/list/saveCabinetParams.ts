import { type Failure, failedReply, isSuccess } from '../../../api/client/serviceReply';
import { putCabinetSolid } from '../../../api/endpoints/cabinets';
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
  const reply = await putCabinetSolid({ type: 1, screenIds }, target);
  return isSuccess(reply) ? undefined : reply;
}
