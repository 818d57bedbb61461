import { type ComponentType, useEffect, useState } from 'react';
import { useDeviceListStore } from '../../api/stores/deviceListStore';
import { resetDeviceMaintain } from '../../api/stores/deviceMaintain';
import type { MessageId } from '../../foundation/messages/lookup';
import { PanelRadioTabs } from '../../foundation/ui/PanelRadioTabs';
import { CabinetMaintenance } from './CabinetMaintenance';
import './maintain.css';

const TABS: readonly { id: MessageId; Content: ComponentType }[] = [
  { id: 'box-maintenance', Content: CabinetMaintenance },
];

/** The page on which devices and cabinets are updated and looked after. */
export function DeviceMaintenancePage() {
  const [index, setIndex] = useState(0);
  useEffect(() => {
    useDeviceListStore.getState().setSelectedDeviceSN([]);
    return resetDeviceMaintain;
  }, []);
  const Content = TABS[index]?.Content;
  return (
    <div className="maintenance-page">
      {TABS.length > 1 && (
        <PanelRadioTabs tabArray={TABS.map(({ id }) => id)} clickedIndex={index} onClick={setIndex} />
      )}
      {Content && <Content />}
    </div>
  );
}
