import { useEffect } from 'react';
import { useDeviceListStore } from '../../api/stores/deviceListStore';
import { isDeviceOnline } from '../../api/stores/devicePageState';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { useDeviceSection } from '../../foundation/stores/useDeviceSection';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { getPresetSwitchEffect, updateSwitchEffect } from '../load/presetEffect';
import { SwitchEffectFields } from '../switching/SwitchEffectFields';

/**
 * The effect with which presets are loaded, for projects that have one for all. It is that of the first device that
 * is online, and is read when this is shown.
 */
export function PresetEffectFields() {
  const formatMessage = useFormatMessage();
  const sn = useDeviceListStore(({ deviceList }) => (deviceList.find(isDeviceOnline) ?? deviceList[0])?.sn);
  const effect = useDeviceSection(sn, DeviceStoreKey.sceneEffectInfo);
  useEffect(() => void (sn && getPresetSwitchEffect(sn)), [sn]);
  if (!sn || !effect) return formatMessage({ id: 'loading' });
  return <SwitchEffectFields effect={effect} onChange={(change) => updateSwitchEffect(sn, { ...effect, ...change })} />;
}
