import { type ComponentType, useMemo } from 'react';
import type { WallSchedule } from '../useWallSchedule';
import { BrightnessTableSettings } from './BrightnessStrategyTablePanel';
import { LightProbePanel } from './LightProbePanel';
import { RelayConfigurationPanel } from './RelayConfigurationPanel';

export type PlanSettingKey = 'lightProbe' | 'relay';

interface PlanSettingPanel {
  key: string;
  component: ComponentType<{ wall: WallSchedule }>;
  show: true;
}

const PANELS: Record<string, PlanSettingPanel[]> = {
  lightProbe: [
    { key: 'lightProbe', component: LightProbePanel, show: true },
    { key: 'brightnessStrategyTable', component: BrightnessTableSettings, show: true },
  ],
  relay: [{ key: 'relayConfiguration', component: RelayConfigurationPanel, show: true }],
};

/** The panels of the settings that are open. */
export const usePlanSettingPanels = (activeKey: PlanSettingKey | undefined): readonly PlanSettingPanel[] =>
  useMemo(() => PANELS[activeKey ?? ''] ?? [], [activeKey]);
