import { useEffect, useEffectEvent, useMemo } from 'react';
import { sortInterfacesForDisplay } from '../../device/cards/displayOrder';
import { getSentOutputId } from '../../device/connectors/getSentOutputId';
import { OUTPUT_CATEGORIES } from '../../device/connectors/outputCategories';
import { useEmptyText } from '../../device/hooks/useEmptyText';
import { DeviceTreeClickEvent, InterfaceCategory } from '../../foundation/enums/interface';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { useAtomValue } from '../../foundation/stores/useAtomValue';
import { useDeviceSection } from '../../foundation/stores/useDeviceSection';
import { findScreenOfOutput } from '../../screens/model/findScreenOfOutput';
import { useScreenStore } from '../../screens/stores/screenStore';
import { isSameClick, lastDeviceClickAtom } from '../attributes/deviceClick';
import { InterfaceCard, InterfaceCardTab } from './InterfaceCard';
import { readGroupNames } from './readGroupNames';
import './interfaceCards.css';

const CATEGORIES: Readonly<Record<InterfaceCardTab, readonly InterfaceCategory[]>> = {
  [InterfaceCardTab.Input]: [InterfaceCategory.Input],
  [InterfaceCardTab.Output]: OUTPUT_CATEGORIES,
};

/** The tab with all inputs or all outputs of a device and their pictures. A click opens the settings of one. */
export function InterfaceCards({ sn, tab }: { sn: string; tab: InterfaceCardTab }) {
  const describeEmpty = useEmptyText([sn]);
  const interfaces = useDeviceSection(sn, DeviceStoreKey.interfaceList) ?? [];
  const clicked = useAtomValue(lastDeviceClickAtom);
  const description = useDeviceSection(sn, DeviceStoreKey.xml);
  const screens = useScreenStore(({ allScreen }) => allScreen);
  const cards = useDeviceSection(sn, DeviceStoreKey.subcardList);
  const groupNameOf = useMemo(() => cards && readGroupNames(sn), [sn, cards]);
  const shown = sortInterfacesForDisplay(
    interfaces.filter(({ auxiliaryInfo }) => CATEGORIES[tab].includes(auxiliaryInfo.connectorInfo.interfaceType)),
    description,
  );
  const closeOthers = useEffectEvent(() => {
    const isHere = shown.some(({ interfaceId }) => interfaceId === clicked?.payload.interfaceId);
    if (clicked?.payload.sn === sn && !isHere) lastDeviceClickAtom.set(undefined);
  });
  // What was chosen on another tab is not here, and its settings would stand beside the wrong connectors.
  useEffect(() => closeOthers(), []);
  if (shown.length === 0) return <p className="no-rows">{describeEmpty('device-home-no-interfaces')}</p>;
  return (
    <ul className="interface-cards" data-tab={tab}>
      {shown.map((record) => {
        const click = { type: DeviceTreeClickEvent.clickInterface, payload: { sn, interfaceId: record.interfaceId } };
        return (
          <InterfaceCard
            key={record.interfaceId}
            sn={sn}
            record={record}
            tab={tab}
            groupName={groupNameOf?.(record)}
            screenName={findScreenOfOutput(screens, sn, getSentOutputId(record))?.name}
            isActive={isSameClick(clicked, click)}
            onClick={() => lastDeviceClickAtom.set(click)}
          />
        );
      })}
    </ul>
  );
}
