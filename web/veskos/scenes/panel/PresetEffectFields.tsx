import { useCallback } from 'react';
import { describeRefusal } from '../../api/changes/tellRefusal';
import { useDeviceListStore } from '../../api/stores/deviceListStore';
import { useServiceReading } from '../../device/hooks/useServiceReading';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { useDeviceSection } from '../../foundation/stores/useDeviceSection';
import type { SwitchEffect } from '../../foundation/types/preset';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { RetryAlert } from '../../foundation/ui/RetryAlert';
import { getPresetSwitchEffect, listEffectDevices, updateSwitchEffect } from '../load/presetEffect';
import { SwitchEffectFields } from '../switching/SwitchEffectFields';

/**
 * The effect with which presets are loaded, for projects that have one for all. It is that of the first device that
 * is online, and is read when this is shown. A change goes to all devices.
 */
export function PresetEffectFields() {
  const formatMessage = useFormatMessage();
  const devices = useDeviceListStore(({ deviceList }) => deviceList);
  const [sn = devices[0]?.sn, ...others] = listEffectDevices(devices);
  const effect = useDeviceSection(sn, DeviceStoreKey.sceneEffectInfo);
  const read = useCallback(async () => (sn ? getPresetSwitchEffect(sn) : undefined), [sn]);
  const { failure, readAgain } = useServiceReading(read);
  if (failure) return <RetryAlert title={describeRefusal(failure)} onRetry={() => void readAgain()} />;
  if (!sn || !effect) return formatMessage({ id: 'loading' });
  const change = (fields: Partial<SwitchEffect>) => updateSwitchEffect([sn, ...others], { ...effect, ...fields });
  return <SwitchEffectFields effect={effect} onChange={change} />;
}
