import { type ComponentType, useEffect } from 'react';
import { useDeviceListStore } from '../../api/stores/deviceListStore';
import { resetDeviceMaintain } from '../../api/stores/deviceMaintain';
import {
  MAINTENANCE_TABS,
  type MaintenanceTab,
  setActiveTab,
  setSelectedDevice,
  useDeviceUpgradePageStore,
} from '../../api/stores/deviceUpgrade';
import { PanelRadioTabs } from '../../foundation/ui/PanelRadioTabs';
import { exitFormat } from './boxMaintainPresenter';
import { CabinetMaintenance } from './CabinetMaintenance';
import { DeviceMaintenance } from './equipment/DeviceMaintenance';
import './maintain.css';

const CONTENTS: Readonly<Record<MaintenanceTab, ComponentType>> = {
  'device-upgrade-equipment': DeviceMaintenance,
  'box-maintenance': CabinetMaintenance,
};

/** The page on which devices and cabinets are updated and looked after. */
export function DeviceMaintenancePage() {
  const activeTab = useDeviceUpgradePageStore((page) => page.activeTab);
  const hasCabinets = useDeviceListStore(({ deviceList }) => deviceList.some(maintainTabDeviceTest));
  const shown = hasCabinets ? activeTab : 'device-upgrade-equipment';
  useEffect(() => {
    useDeviceListStore.getState().setSelectedDeviceSN([]);
    return () => {
      setSelectedDevice();
      resetDeviceMaintain();
      // The format painter is switched off with the page, as its source may have other settings by the time the
      // operator comes back.
      exitFormat();
    };
  }, []);
  const Content = CONTENTS[shown];
  return (
    <div className="maintenance-page">
      {hasCabinets && (
        <PanelRadioTabs
          tabArray={MAINTENANCE_TABS}
          clickedIndex={MAINTENANCE_TABS.indexOf(shown)}
          onClick={(index) => setActiveTab(MAINTENANCE_TABS[index] ?? 'device-upgrade-equipment')}
        />
      )}
      <Content />
    </div>
  );
}

/** Says which tabs there are. The cabinets have one only where a device sends to any. */
const maintainTabDeviceTest = ({ senderCapacityInfo }: { senderCapacityInfo?: object }) => Boolean(senderCapacityInfo);
