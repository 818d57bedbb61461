import { SubcardType } from '../../foundation/enums/cards';
import { readDeviceXml } from '../../foundation/stores/readDeviceSections';

/** Whether a device may have sending cards. One that does not say which cards it takes may have them. */
export function hasSenderCardSupport(sn: string): boolean {
  const types = readDeviceXml(sn)?.feature()?.numbers('Subcard.CardType.Enum') ?? [];
  return types.length === 0 || types.includes(SubcardType.Sender);
}
