import { useEffect, useState } from 'react';
import { useStore } from 'zustand';
import { useServiceReading } from '../../../device/hooks/useServiceReading';
import { createKvmPresetStore } from './kvmPresetStore';

/** Gives the KVM presets for as long as a panel is open. One of them is always in use. */
export function useKvmPresetList() {
  const [presets] = useState(createKvmPresetStore);
  const { kvmPresetList } = useStore(presets.store);
  const reading = useServiceReading(presets.getKvm);
  useEffect(() => presets.activateOne(), [kvmPresetList, presets]);
  return { kvmPresetList, presets, ...reading };
}
