import { useEffect, useState } from 'react';
import { useDeviceListStore } from '../../api/stores/deviceListStore';
import { logger } from '../../foundation/logging/logger';
import { getCurrentProjectId } from '../../foundation/stores/readDeviceSections';

/** The entry in the browser's storage with the developer switches of all projects. */
const STORAGE_KEY = 'optSwitch';

/** The event that tells the panels of this window. Those of other windows hear of a change from the storage itself. */
const CHANGE_EVENT = 'optSwitchChange';

function readSwitches(): Record<string, unknown> {
  const text = localStorage.getItem(STORAGE_KEY);
  if (!text) return {};
  try {
    const switches: unknown = JSON.parse(text);
    return typeof switches === 'object' && switches ? { ...switches } : {};
  } catch (error) {
    logger.error('解析 optSwitch 失败', error);
    return {};
  }
}

function readOptSwitch(): boolean {
  const projectId = getCurrentProjectId();
  return projectId ? Boolean(readSwitches()[projectId]) : false;
}

/** Says whether the current project shows settings for developers. */
export function useOptSwitch() {
  const [isDeveloperMode, setIsDeveloperMode] = useState(readOptSwitch);
  // The devices are followed because another project has others.
  const devices = useDeviceListStore(({ deviceList }) => deviceList);
  useEffect(() => setIsDeveloperMode(readOptSwitch()), [devices]);
  useEffect(() => {
    const readAgain = () => setIsDeveloperMode(readOptSwitch());
    const onStorage = ({ key }: StorageEvent) => key === STORAGE_KEY && readAgain();
    window.addEventListener(CHANGE_EVENT, readAgain);
    window.addEventListener('storage', onStorage);
    return () => {
      window.removeEventListener(CHANGE_EVENT, readAgain);
      window.removeEventListener('storage', onStorage);
    };
  }, []);
  return { isDeveloperMode, setIsDeveloperMode };
}

/**
 * Switches the developer mode of the current project, for all panels and windows. Without a project nothing happens.
 */
export function toggleDeveloperMode(): void {
  const projectId = getCurrentProjectId();
  if (!projectId) return;
  const switches = readSwitches();
  localStorage.setItem(STORAGE_KEY, JSON.stringify({ ...switches, [projectId]: !switches[projectId] }));
  window.dispatchEvent(new Event(CHANGE_EVENT));
}
