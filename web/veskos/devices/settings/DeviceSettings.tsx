import { useEffect, useMemo } from 'react';
import { FieldRows } from '../../../kit/form/FieldRows';
import { SectionRows } from '../../../kit/form/SectionRows';
import { FoldingSection, SettingSection } from '../../../kit/form/SettingSection';
import { useSection } from '../../../kit/form/useSection';
import { givesData } from '../../device/core/DeviceManager';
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
  const description = useDeviceSection(sn, DeviceStoreKey.xml);
  const isDescribed = Boolean(description);
  const isReachable = givesData(device);
  useEffect(() => (isDescribed && isReachable ? followNodeSettings(sn) : undefined), [sn, isDescribed, isReachable]);

  const devices = useMemo(() => (device ? [device] : []), [device]);
  const nodes = useMemo(() => (settings ? [{ ...settings, sn }] : []), [settings, sn]);
  const { fanMode, preference } = settings ?? {};
  const hdr = useSection(hdrSection, devices);
  const hasLayerModes = description?.supports('Features.Device.LayerModes');
  return (
    <section className="device-settings">
      <div className="group">
        <GenlockSection sn={sn} />
        <ClockSection sn={sn} />
      </div>
      <div className="group">
        {(hdr.rows.length > 0 || hasLayerModes || fanMode !== undefined || preference !== undefined) && (
          <FoldingSection titleId="common-nav-device">
            <FieldRows rows={hdr.rows} />
            {hasLayerModes && <LayerModeRow sn={sn} />}
            <SectionRows section={fanSection} things={nodes} />
            {fanMode && <p className="quiet hint">{formatMessage({ id: `device-fanMode-mode-${fanMode}-desc` })}</p>}
            <SectionRows section={preferenceSection} things={nodes} />
            {preference !== undefined && (
              <p className="quiet hint">{formatMessage({ id: 'device-preference-desc' })}</p>
            )}
          </FoldingSection>
        )}
        {settings?.antiStatic && <SettingSection section={antiStaticSection} things={nodes} />}
        <PowerSection sn={sn} />
      </div>
    </section>
  );
}
