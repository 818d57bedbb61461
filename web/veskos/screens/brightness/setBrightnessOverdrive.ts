import { changeOrTell } from '../../api/changes/changeOrTell';
import { findRefuser } from '../../api/changes/tellRefusal';
import { postCabinetBrightnessOverdrive } from '../../api/endpoints/cabinets';
import { readAgain } from '../../device/reports/readReport';
import { isUnseen, noteMissedReports } from '../../device/reread/missedReports';
import { rereadSection } from '../../device/reread/rereadSection';
import type { OnOff } from '../../foundation/enums/screen';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import type { ScreenRecord } from '../../foundation/types/screenRecord';

/**
 * Switches the brightness overdrive of all cabinets of a screen. No report tells of it, so the cabinets are read again.
 * That is done after a refusal too, since some of the devices may have taken the change.
 */
export async function setBrightnessOverdrive(
  { guid, snList }: Pick<ScreenRecord, 'guid' | 'snList'>,
  enable: OnOff,
): Promise<void> {
  await changeOrTell(findRefuser(snList), () => postCabinetBrightnessOverdrive({ enable, guidList: [guid], list: [] }));
  await Promise.all(snList.map(readCabinets));
}

/** Reads the cabinets of a device now, or later if it does not answer. */
async function readCabinets(sn: string): Promise<void> {
  noteMissedReports(sn, [DeviceStoreKey.cabinetList]);
  await rereadSection(sn, DeviceStoreKey.cabinetList, true);
  if (isUnseen(sn, DeviceStoreKey.cabinetList)) readAgain(sn, DeviceStoreKey.cabinetList);
}
