import { ScreenType } from '../../foundation/enums/screen';
import type { MessageId } from '../../foundation/messages/lookup';
import type { NormalScreenGroup } from '../../foundation/types/screen';
import type { ScreenRecord } from '../../foundation/types/screenRecord';
import type { ScreenState } from '../stores/screenStore';
import type { ScreenShare } from './screenSetting';

type Groups = Pick<ScreenState, 'normalScreenList' | 'superScreenList'>;
type Screen = Pick<ScreenRecord, 'guid' | 'isSuperScreen' | 'snList'>;

/** Why a setting means nothing on a screen: it has no outputs. An LED screen has cabinets in their place. */
export const findOutputsObstacle = ({ type, mosaic }: ScreenShare): MessageId | undefined =>
  type !== ScreenType.LED && mosaic.outputs.length === 0 ? 'screen-empty-not-add-output' : undefined;

/** Why the picture as a whole cannot be changed. A device in eye saver mode sets it by itself. */
export const findPictureObstacle = (share: ScreenShare): MessageId | undefined =>
  findOutputsObstacle(share) ??
  (share.type !== ScreenType.LED && share.imageQuality.eyeCare ? 'screen-eye-care-on' : undefined);

/** Lists what each device has of a screen, be there outputs or not. */
export const listShares = ({ deviceList }: Pick<NormalScreenGroup, 'deviceList'>): ScreenShare[] =>
  deviceList.map(({ sn, screenInfo }) => ({ ...screenInfo, sn }));

/**
 * Lists what each device has of a screen, as far as it has outputs there. A super screen has the shares of its members.
 */
export function listMemberShares({ normalScreenList, superScreenList }: Groups, screen: Screen): ScreenShare[] {
  const findDevices = (guid: string) => normalScreenList.find((group) => group.guid === guid)?.deviceList ?? [];
  const members = superScreenList.find(({ guid }) => guid === screen.guid)?.normalScreenList ?? [];
  const deviceList = screen.isSuperScreen
    ? members.flatMap(({ guid }) => findDevices(guid))
    : findDevices(screen.guid).filter(({ sn }) => screen.snList.includes(sn));
  return listShares({ deviceList }).filter((share) => !findOutputsObstacle(share));
}
