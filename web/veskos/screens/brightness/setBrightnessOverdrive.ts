import { tellRefusal } from '../../api/changes/tellRefusal';
import { isSuccess } from '../../api/client/serviceReply';
import { postCabinetBrightnessOverdrive } from '../../api/endpoints/cabinets';
import { rereadSection } from '../../device/reread/rereadSection';
import type { OnOff } from '../../foundation/enums/screen';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import type { ScreenRecord } from '../../foundation/types/screenRecord';

/**
 * Switches the brightness overdrive of all cabinets of a screen. No report tells of it, so the cabinets are read again.
 */
export async function setBrightnessOverdrive(
  { guid, sn, snList }: Pick<ScreenRecord, 'guid' | 'sn' | 'snList'>,
  enable: OnOff,
): Promise<void> {
  const reply = await postCabinetBrightnessOverdrive({ enable, guidList: [guid], list: [] });
  if (!isSuccess(reply)) return tellRefusal(sn, reply);
  await Promise.all(snList.map((member) => rereadSection(member, DeviceStoreKey.cabinetList, true)));
}
