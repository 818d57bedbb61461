import { useCallback } from 'react';
import { listRefusals } from '../../api/changes/tellRefusal';
import { useDeviceListStore } from '../../api/stores/deviceListStore';
import { useDeviceStoresByKey } from '../../device/hooks/useDeviceStoresByKey';
import { useIsLoading } from '../../device/hooks/useIsLoading';
import { useServiceReading } from '../../device/hooks/useServiceReading';
import { rereadSection } from '../../device/reread/rereadSection';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { RetryAlert } from '../../foundation/ui/RetryAlert';
import { listEffectDevices, updateSwitchEffect } from '../load/presetEffect';
import { SwitchEffectFields } from '../switching/SwitchEffectFields';

/**
 * The effect with which presets are loaded, for projects that have one for all. It is read from every device that is
 * online when this is shown. A change goes to all of them.
 */
export function PresetEffectFields() {
  const formatMessage = useFormatMessage();
  const devices = useDeviceListStore(({ deviceList }) => deviceList);
  // Only its description, which comes later, tells whether a device has such an effect.
  const isLoading = useIsLoading(devices.map(({ sn }) => sn));
  const snList = listEffectDevices(devices);
  const snText = snList.join(' ');
  const [sections] = useDeviceStoresByKey(snList, DeviceStoreKey.sceneEffectInfo);
  const read = useCallback(async () => {
    const snList = snText ? snText.split(' ') : [];
    const refusals = await listRefusals(snList, (sn) => rereadSection(sn, DeviceStoreKey.sceneEffectInfo, true));
    return typeof refusals === 'string' ? refusals : undefined;
  }, [snText]);
  const { failure, readAgain } = useServiceReading(read);
  if (failure) return <RetryAlert title={failure} onRetry={() => void readAgain()} />;
  const [effect, ...others] = sections.flatMap(({ data }) => data ?? []);
  if (isLoading || !effect || others.length + 1 < snList.length) return formatMessage({ id: 'loading' });
  const isMixed = {
    type: others.some(({ type }) => type !== effect.type),
    time: others.some(({ time }) => time !== effect.time),
  };
  return (
    <SwitchEffectFields effect={effect} isMixed={isMixed} onChange={(change) => updateSwitchEffect(snList, change)} />
  );
}
