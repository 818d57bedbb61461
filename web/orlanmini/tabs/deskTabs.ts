import type { DeskTab } from './deskTab';
import { DeviceInfoTab } from './deviceInfo/DeviceInfoTab';
import { MaintenanceTab } from './maintenance/MaintenanceTab';
import { SourcesTab } from './sources/SourcesTab';
import { SwitcherTab } from './switcher/SwitcherTab';
import { TBarTab } from './tbar/TBarTab';

/** The tabs for a small desk, in their order. */
export const DESK_TABS: readonly DeskTab[] = [
  { key: 'deviceInfo', titleId: 'mini-setting-tab-device-info', Content: DeviceInfoTab, keepsEntries: true },
  { key: 'switcher', titleId: 'mini-setting-tab-switcher', Content: SwitcherTab, keepsEntries: true },
  { key: 'sources', titleId: 'mini-setting-tab-sources', Content: SourcesTab },
  { key: 'tbar', titleId: 'mini-setting-tab-tbar', Content: TBarTab },
  { key: 'maintenance', titleId: 'mini-setting-tab-maintenance', Content: MaintenanceTab },
];
