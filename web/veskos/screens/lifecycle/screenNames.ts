import { useDeviceListStore } from '../../api/stores/deviceListStore';
import { nextUniqueName, normalizeName } from '../../device/texts/names';
import { DeviceSeriesType } from '../../foundation/enums/device';
import { formatMessage, type MessageId } from '../../foundation/messages/lookup';
import { type ScreenKind, useScreenStore } from '../stores/screenStore';

export const kindOf = ({ isSuperScreen }: { isSuperScreen: boolean }): ScreenKind =>
  isSuperScreen ? 'superScreen' : 'screen';

/** Gives the texts for super screens, which one series of devices calls screen groups. */
export function getSuperScreenTextIds(): { name: MessageId; create: MessageId } {
  const isKetlaDevice = useDeviceListStore.getState().deviceList[0]?.seriesType === DeviceSeriesType.Ketla;
  return isKetlaDevice
    ? { name: 'ketla-screen-super', create: 'kelv-screen-super-create' }
    : { name: 'screen-super', create: 'screen-super-create' };
}

/** Lists the screens that must not have the same name. Screens and super screens each have their own names. */
export const listNamesakes = (kind: ScreenKind, ownGuid?: string) =>
  useScreenStore.getState().screenList.filter((screen) => kindOf(screen) === kind && screen.id !== ownGuid);

export function defaultScreenName(kind: ScreenKind): string {
  const id = kind === 'screen' ? 'screen-name' : getSuperScreenTextIds().name;
  return nextUniqueName(listNamesakes(kind), 'name', formatMessage({ id }), ' ');
}

export function findNameFlaw(name: string, others: readonly { name: string }[]): MessageId | undefined {
  if (!name.trim()) return 'confit-name-empty-error';
  return others.some((other) => normalizeName(other.name) === normalizeName(name))
    ? 'common-name-repeat-msg'
    : undefined;
}
