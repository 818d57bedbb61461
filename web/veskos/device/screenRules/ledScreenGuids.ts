import { ScreenType } from '../../foundation/enums/screen';
import { readDeviceBaseInfo } from '../../foundation/stores/readDeviceSections';
import { getBackupPairSns, isPairedWith } from '../project/backupPairs';

interface ScreenShare {
  sn: string;
  screenInfo?: { guid: string; screenIdObj: { type: ScreenType } };
}

/** A screen with its share on each device. Each share has a guid of its own. */
interface ScreenGroup {
  deviceList?: readonly ScreenShare[];
}

type Groups = readonly ScreenGroup[] | undefined;

const isLed = ({ screenInfo }: ScreenShare) => screenInfo?.screenIdObj.type === ScreenType.LED;

const listGuids = (groups: Groups, counts: (shares: readonly ScreenShare[]) => boolean): string[] =>
  (groups ?? []).flatMap(({ deviceList = [] }) =>
    counts(deviceList) ? deviceList.flatMap(({ screenInfo }) => screenInfo?.guid ?? []) : [],
  );

/** Lists the guids of the LED screens in which a device has a share, and those of the other devices in them too. */
export const getLedScreenGuidsOfDevice = (sn: string | undefined, groups: Groups): string[] =>
  sn ? listGuids(groups, (shares) => shares.some((share) => share.sn === sn && isLed(share))) : [];

/** Does the same, but a screen also counts when only the other device of a backup pair has a share in it. */
export const getLedScreenGuidsInvolvingDevice = (sn: string | undefined, groups: Groups): string[] =>
  sn ? listGuids(groups, (shares) => shares.some(isLed) && screenInvolvesDevice(shares, sn)) : [];

const screenInvolvesDevice = (shares: readonly ScreenShare[], sn: string) =>
  shares.some((share) => {
    const device = readDeviceBaseInfo(share.sn);
    return share.sn === sn || (device !== undefined && isPairedWith(device, sn));
  });

interface BackupQuestion<Screen> {
  /** Whether the backup is made for one device and not for the whole project. */
  isSinglePack: boolean;
  normalScreenList: readonly Screen[];
  engineDeviceSn: string | undefined;
  /** Whether the pair must not change now, so that the other device does not count. */
  backupCreateUiFrozen: boolean;
}

/** Picks the screens that a new backup concerns. */
export function filterScreensForBackupCreate<Screen extends ScreenGroup>(
  question: BackupQuestion<Screen>,
): readonly Screen[] {
  const { isSinglePack, normalScreenList, engineDeviceSn: sn, backupCreateUiFrozen } = question;
  if (!isSinglePack || !sn) return normalScreenList;
  const allowedSns = [sn, ...(backupCreateUiFrozen ? [] : getBackupPairSns(sn))];
  return normalScreenList.filter(({ deviceList = [] }) => deviceList.some((share) => allowedSns.includes(share.sn)));
}
