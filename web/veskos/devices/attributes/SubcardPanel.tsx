import { useContext } from 'react';
import { getSubcardDisplayName } from '../../device/cards/cardNames';
import { LocaleContext } from '../../foundation/instances/localeContext';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { useDeviceSection } from '../../foundation/stores/useDeviceSection';
import { AttributePanel } from './AttributePanel';
import type { DeviceTreeClick } from './deviceClick';
import { NothingChosen } from './NothingChosen';

/** The settings of a card. */
export function SubcardPanel({ sn, slotId }: DeviceTreeClick['payload']) {
  const card = useDeviceSection(sn, DeviceStoreKey.subcardList)?.find((one) => one.slotId === slotId);
  const description = useDeviceSection(sn, DeviceStoreKey.xml);
  const { locale } = useContext(LocaleContext);
  if (!card) return <NothingChosen />;
  return <AttributePanel title={getSubcardDisplayName(card, description, locale)}>{null}</AttributePanel>;
}
