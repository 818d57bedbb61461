import { useEffect, useMemo } from 'react';
import { SectionRows } from '../../../kit/form/SectionRows';
import { FoldingSection, SettingSection } from '../../../kit/form/SettingSection';
import { isDeviceOnline } from '../../api/stores/devicePageState';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { useDeviceSection } from '../../foundation/stores/useDeviceSection';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { ClockSection } from './ClockSection';
import { GenlockSection } from './GenlockSection';
import { LayerModeRow } from './LayerModeRow';
import { antiStaticSection, fanSection, followNodeSettings, hdrSection, preferenceSection } from './nodeSettings';
import { PowerSection } from './PowerSection';
import './deviceSettings.css';

/** The tab with the settings of a device as a whole. Each is there only where the device has it. */
export function DeviceSettings({ sn }: { sn: string }) {
  const formatMessage = useFormatMessage();
  const device = useDeviceSection(sn, DeviceStoreKey.baseInfo);
  const settings = useDeviceSection(sn, DeviceStoreKey.nodeSettings);
  const isDescribed = Boolean(useDeviceSection(sn, DeviceStoreKey.xml));
  const isOnline = isDeviceOnline(device ?? {});
  useEffect(() => (isDescribed && isOnline ? followNodeSettings(sn) : undefined), [sn, isDescribed, isOnline]);

  const devices = useMemo(() => (device ? [device] : []), [device]);
  const nodes = useMemo(() => (settings ? [{ ...settings, sn }] : []), [settings, sn]);
  const fanMode = settings?.fanMode;
  return (
    <section className="device-settings">
      <div className="group">
        <GenlockSection sn={sn} />
        <ClockSection sn={sn} />
      </div>
      <div className="group">
        <FoldingSection titleId="common-nav-device">
          <SectionRows section={hdrSection} things={devices} />
          <LayerModeRow sn={sn} />
          <SectionRows section={fanSection} things={nodes} />
          {fanMode && <p className="quiet hint">{formatMessage({ id: `device-fanMode-mode-${fanMode}-desc` })}</p>}
          <SectionRows section={preferenceSection} things={nodes} />
          {settings?.preference !== undefined && (
            <p className="quiet hint">{formatMessage({ id: 'device-preference-desc' })}</p>
          )}
        </FoldingSection>
        {settings?.antiStatic && <SettingSection section={antiStaticSection} things={nodes} />}
        <PowerSection sn={sn} />
      </div>
    </section>
  );
}
