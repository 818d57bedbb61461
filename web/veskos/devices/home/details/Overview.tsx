import { useEffect } from 'react';
import { lastDeviceClickAtom } from '../../attributes/deviceClick';
import { MapButton } from '../../map/MapButton';
import { DeviceCards } from './DeviceCards';
import { HealthFacts, IdentityFacts, NetworkFacts } from './DeviceFacts';
import { DeviceScreens } from './DeviceScreens';
import { FrontPicture } from './FrontPicture';
import { ScreenControlPanel } from './ScreenControlPanel';

/**
 * The first tab of the device page, with the state of the entered device. The cards come first, as most trouble shows
 * there. Each section follows its own part of the device's data.
 */
export function Overview({ sn }: { sn: string }) {
  // What was chosen before, perhaps long ago, is no part of the overview, and would cover the settings of the device.
  useEffect(() => lastDeviceClickAtom.set(undefined), []);
  return (
    <>
      <DeviceCards sn={sn} />
      <div className="facts">
        <IdentityFacts sn={sn} />
        <NetworkFacts sn={sn} />
        <HealthFacts sn={sn} />
        <FrontPicture sn={sn} />
      </div>
      <MapButton />
      <DeviceScreens sn={sn} />
      <ScreenControlPanel className="tile" />
    </>
  );
}
