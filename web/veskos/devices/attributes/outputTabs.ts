import type { ComponentType } from 'react';
import type { DeviceInterface } from '../../device/settings/interfaceSetting';
import { DeviceAttributeTab } from '../../foundation/enums/interface';
import { StreamTab } from '../../inputs/streams/StreamTab';
import { St2110SettingsPanel } from '../streams/St2110SettingsPanel';
import { OutputInfoSettingPanel } from './OutputInfoSettingPanel';

interface OutputTab {
  tab: DeviceAttributeTab;
  Content: ComponentType<{ record: DeviceInterface }>;
  /** Without it every output has the tab. */
  isOffered?(record: DeviceInterface): boolean;
}

const isOfStream = ({ streamInfo }: DeviceInterface) => streamInfo !== undefined;

/** The settings of an output. */
export const OUTPUT_TABS: readonly OutputTab[] = [
  { tab: DeviceAttributeTab.base, Content: OutputInfoSettingPanel },
  { tab: DeviceAttributeTab.video, Content: StreamTab, isOffered: isOfStream },
  { tab: DeviceAttributeTab.fiber, Content: St2110SettingsPanel, isOffered: isOfStream },
];
