import { useEffect, useMemo } from 'react';
import { SettingSection } from '../../../kit/form/SettingSection';
import { DEFAULT_NODE_ID } from '../../foundation/config/pageKeys';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { useDeviceSection } from '../../foundation/stores/useDeviceSection';
import { antiStaticSection, findAntiStatic, useAntiStaticStore } from './antiStatic';
import { ClockSection } from './ClockSection';
import { GenlockSection } from './GenlockSection';
import { LayerModeSection } from './LayerModeSection';
import { fanSection, hdrSection, loadNodeSettings, preferenceSection } from './nodeSettings';
import { PowerSection } from './PowerSection';
import './deviceSettings.css';

/** The settings of a device as a whole, each only where the device has it. */
export function DeviceSettings({ sn }: { sn: string }) {
  const device = useDeviceSection(sn, DeviceStoreKey.baseInfo);
  const settings = useDeviceSection(sn, DeviceStoreKey.nodeSettings);
  const isDescribed = Boolean(useDeviceSection(sn, DeviceStoreKey.xml));
  const antiStatic = useAntiStaticStore(({ antiStaticConfigs }) => antiStaticConfigs);
  useEffect(() => {
    if (isDescribed) void loadNodeSettings(sn);
  }, [sn, isDescribed]);

  const nodeId = device?.nodeId ?? DEFAULT_NODE_ID;
  const devices = useMemo(() => (device ? [device] : []), [device]);
  const nodes = useMemo(() => (settings ? [{ ...settings, sn }] : []), [settings, sn]);
  const protections = useMemo(() => [findAntiStatic(sn, nodeId) ?? []].flat(), [antiStatic, sn, nodeId]);
  return (
    <section className="device-settings">
      <GenlockSection sn={sn} />
      <ClockSection sn={sn} />
      <SettingSection section={hdrSection} things={devices} />
      <LayerModeSection sn={sn} />
      <SettingSection section={fanSection} things={nodes} />
      <SettingSection section={preferenceSection} things={nodes} />
      <SettingSection section={antiStaticSection} things={protections} />
      <PowerSection sn={sn} />
    </section>
  );
}
