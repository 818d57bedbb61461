import { deviceManager } from '../../device/core/DeviceManager';
import { getDeviceClockInfo } from '../../device/core/deviceClock';
import { DeviceStoreKey as Key } from '../../foundation/stores/deviceStoreKey';

/**
 * How often the schedule is read again. No report tells of the plans of another console, nor of a clock that was set.
 */
const FOLLOW_EVERY_MS = 30_000;
const SECTIONS = [Key.planList, Key.commonPlanAttr, Key.multiCardList, Key.lightSensorList];

/** Reads all that the schedule shows of these devices. They may have been loaded long ago. */
export function readSchedule(snList: readonly string[]): void {
  for (const sn of snList) {
    void getDeviceClockInfo(sn);
    void deviceManager.reloadSections(sn, SECTIONS, 'background');
  }
}

/** Has the plans read again and again while the schedule is open. Gives the function that ends it. */
export function followPlans(listDevices: () => readonly string[]): () => void {
  const timer = setInterval(() => {
    for (const sn of listDevices()) {
      void getDeviceClockInfo(sn);
      void rereadPlans(sn);
    }
  }, FOLLOW_EVERY_MS);
  return () => clearInterval(timer);
}

/** Has the sensors read again and again while the schedule is open. Gives the function that ends it. */
export function refreshLightSensors(listDevices: () => readonly string[]): () => void {
  const ticks = new Worker(new URL('./lightSensorRefreshWorker.ts', import.meta.url), {
    type: 'module',
    name: 'light sensors',
  });
  ticks.addEventListener('message', () => {
    for (const sn of listDevices()) void deviceManager.reloadSections(sn, [Key.lightSensorList], 'background');
  });
  ticks.postMessage({ type: 'START' });
  return () => ticks.terminate();
}

export const rereadPlans = (sn: string) => deviceManager.reloadSections(sn, [Key.planList], 'background');
