import { deviceManager } from '../../device/core/DeviceManager';
import { getDeviceClockInfo } from '../../device/core/deviceClock';
import { DeviceStoreKey as Key } from '../../foundation/stores/deviceStoreKey';

/** Between two readings of the light sensors. */
const REFRESH_EVERY_MS = 480_000;
/** No report tells of the plans of another console, nor of a clock that was set. */
const FOLLOW_EVERY_MS = 30_000;
const SECTIONS = [Key.planList, Key.commonPlanAttr, Key.multiCardList, Key.lightSensorList];

/**
 * The first step when the schedule opens: reads all that it shows, and what others may change again and again. Gives what
 * ends it.
 */
export function loadSchedule(listDevices: () => readonly string[]): () => void {
  const read = (sections: readonly Key[]) => {
    for (const sn of listDevices()) {
      void getDeviceClockInfo(sn);
      void deviceManager.reloadSections(sn, sections, 'background');
    }
  };
  read(SECTIONS);
  const timer = setInterval(() => read([Key.planList]), FOLLOW_EVERY_MS);
  return () => clearInterval(timer);
}

/** The second step: has the sensors read again and again. Gives what ends it. */
export function refreshLightSensors(listDevices: () => readonly string[]): () => void {
  const ticks = new Worker(new URL('./lightSensorRefreshWorker.ts', import.meta.url), {
    type: 'module',
    name: 'light sensors',
  });
  ticks.addEventListener('message', () => {
    for (const sn of listDevices()) void deviceManager.reloadSections(sn, [Key.lightSensorList], 'background');
  });
  ticks.postMessage({ type: 'START', interval: REFRESH_EVERY_MS });
  return () => ticks.terminate();
}

export const rereadPlans = (sn: string) => deviceManager.reloadSections(sn, [Key.planList], 'background');
