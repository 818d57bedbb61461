import { useDeviceMaintainStore } from '../../api/stores/deviceMaintain';
import { DeviceLogExportProgress } from '../../api/stores/taskProgress';
import { DeviceBusinessState, DeviceOnlineState } from '../../foundation/enums/device';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import type { DeviceRecord } from '../../foundation/types/device';
import { stopAll } from '../../foundation/utils/stopAll';
import { deviceManager, givesData } from '../core/DeviceManager';

/** How long an export may be silent once its device is free again. A device can be free before its last report. */
export const EXPORT_SILENCE_MS = 31_000;

const readTask = (sn: string) => useDeviceMaintainStore.getState().upgradeProgress[sn];

/**
 * Ends the log exports of devices that go offline, and of those that have ended it while reports got lost. Both would
 * else be shown as running for good. Returns a function that stops this.
 */
export function followLogExports(): () => void {
  /** The devices that were seen writing their logs. */
  const writing = new Set<string>();
  const clocks = new Map<string, ReturnType<typeof setTimeout>>();
  const abandon = (sn: string) => DeviceLogExportProgress.getInstance().abandon(sn);

  function awaitEnd(sn: string): void {
    const before = readTask(sn);
    const end = () => (readTask(sn) === before ? abandon(sn) : awaitEnd(sn));
    clocks.set(sn, setTimeout(end, EXPORT_SILENCE_MS));
  }

  function onRecord(sn: string, device: DeviceRecord | undefined): void {
    const isWriting = device?.status === DeviceBusinessState.isInTheCompressedLog;
    if (!device || device.online === DeviceOnlineState.offline) {
      writing.delete(sn);
      clearTimeout(clocks.get(sn));
      abandon(sn);
    } else if (isWriting) {
      writing.add(sn);
      clearTimeout(clocks.get(sn));
    } else if (givesData(device) && writing.delete(sn)) awaitEnd(sn);
  }

  return stopAll(deviceManager.watchSection(DeviceStoreKey.baseInfo, onRecord), () => {
    for (const clock of clocks.values()) clearTimeout(clock);
  });
}
