import { create } from 'zustand';
import type { MessageId } from '../../foundation/messages/lookup';

/** The tabs of the maintenance page, which are texts too. */
export const MAINTENANCE_TABS = ['device-upgrade-equipment', 'box-maintenance'] as const satisfies readonly MessageId[];

export type MaintenanceTab = (typeof MAINTENANCE_TABS)[number];

interface DeviceUpgradePage {
  activeTab: MaintenanceTab;
  /** The keys of the ticked rows. */
  selectedDevcie: ReadonlySet<string>;
}

const NONE: ReadonlySet<string> = new Set();

/** The tab and the ticked rows of the maintenance page. The tab outlasts the page. */
export const useDeviceUpgradePageStore = create<DeviceUpgradePage>(() => ({
  activeTab: 'device-upgrade-equipment',
  selectedDevcie: NONE,
}));

export const setActiveTab = (activeTab: MaintenanceTab) => useDeviceUpgradePageStore.setState({ activeTab });

export const setSelectedDevice = (selectedDevcie = NONE) => useDeviceUpgradePageStore.setState({ selectedDevcie });

/** Takes the ticks off these rows. Others may have been ticked since an operation on them began. */
export const untickRows = (rows: readonly { key: string }[]) =>
  useDeviceUpgradePageStore.setState(({ selectedDevcie }) => ({
    selectedDevcie: new Set([...selectedDevcie].filter((ticked) => !rows.some(({ key }) => key === ticked))),
  }));
