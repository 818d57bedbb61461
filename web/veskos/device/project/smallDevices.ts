import { DeviceInspection } from '../../api/stores/taskProgress';
import { ConfigManage } from '../../foundation/config/runtimeConfig';
import { ModelId } from '../../foundation/enums/device';
import { logger } from '../../foundation/logging/logger';

interface ListedEntry {
  SN?: string;
  modelId: number;
}

/** Follows small devices that have come or gone. One that cannot be handled does not hold up the others. */
export async function handleMiniDeviceOnlineOffline<Entry extends ListedEntry>(
  entries: readonly Entry[],
  handleEntry: (entry: Entry) => Promise<void> | void,
): Promise<void> {
  const minis = entries.filter(({ SN, modelId }) => SN && modelId === ModelId.OrlanMini);
  if (minis.length === 0) return;
  DeviceInspection.getInstance().removeInspection(minis.flatMap(({ SN }) => SN ?? []));
  for (const entry of minis) {
    try {
      await handleEntry(entry);
    } catch (error) {
      logger.error('[orlanmini] handle online/offline failed', { sn: entry.SN }, error);
    }
  }
}

interface BindingScope {
  includeSwitcherBinding: boolean;
  includePcBinding: boolean;
}

const SCOPE: BindingScope = { includeSwitcherBinding: false, includePcBinding: true };

const refreshes = new Map<string, Promise<unknown>>();

/**
 * Reads anew which computers the small devices are bound to. A device that is being read already is not read twice. Ends
 * when all have answered, successfully or not.
 */
export async function refreshSmallDevicePcBindings<Device extends { sn?: string }>(
  devices: readonly Device[],
  refresh: (device: Device, scope: BindingScope) => Promise<unknown>,
): Promise<void> {
  if (ConfigManage.getCfg()?.runtime?.toLowerCase() !== 'pc') return;
  await Promise.allSettled(
    devices.flatMap((device) => (device.sn ? joinRefresh(device.sn, () => refresh(device, SCOPE)) : [])),
  );
}

function joinRefresh(sn: string, start: () => Promise<unknown>): Promise<unknown> {
  const running = refreshes.get(sn) ?? start().finally(() => refreshes.delete(sn));
  refreshes.set(sn, running);
  return running;
}
