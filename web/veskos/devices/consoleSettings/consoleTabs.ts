import type { ComponentType } from 'react';
import type { MessageId } from '../../foundation/messages/lookup';
import { DoraziSettingsView } from '../smartScreen/DoraziSettingsView';
import { BasicInfoView } from './basicInfo/BasicInfoView';
import { KeySkinView } from './KeySkinView';
import { LightSettingsView } from './light/LightSettingsView';
import { PtzCameraListView } from './ptz/PtzCameraListView';

export type ConsoleTabKey = 'ptz' | 'dorazi' | 'light' | 'panel' | 'other';

export interface ConsoleTabProps {
  /** Is told whether the tab holds changes that would be lost. */
  setNetworkChange(isChanged: boolean): void;
}

interface ConsoleTab {
  key: ConsoleTabKey;
  labelId: MessageId;
  View: ComponentType<ConsoleTabProps>;
}

/** The tabs of the page. Every console has all of them. A tab leaves out what the console lacks. */
export const DEVICE_CONSOLE_TABS: readonly ConsoleTab[] = [
  { key: 'ptz', labelId: 'console-tab-PTZ', View: PtzCameraListView },
  { key: 'dorazi', labelId: 'console-tab-dorazi', View: DoraziSettingsView },
  { key: 'light', labelId: 'console-tab-light', View: LightSettingsView },
  { key: 'panel', labelId: 'console-tab-panel', View: KeySkinView },
  { key: 'other', labelId: 'console-tab-baseInfo', View: BasicInfoView },
];
