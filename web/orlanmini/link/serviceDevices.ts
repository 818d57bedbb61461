import { ModelId } from '../../veskos/foundation/enums/device';
import type { FormatPageMessage } from '../messages/lookup';
import { type BaseDevice, useMiniPageStore } from '../stores/miniPageStore';

/** A device in the service's report of those that have come or gone. */
export interface MiniDeviceEntry {
  SN?: string;
  modelId: ModelId;
  online: boolean;
  deviceName?: string;
  ip?: string;
}

const isSmallDesk = ({ modelId }: MiniDeviceEntry) => modelId === ModelId.OrlanMini;

/**
 * Notes which devices have left, so that a small desk whose switcher is gone can still say which one it works. A device
 * keeps the name that it had at first.
 */
export function markOfflineMiniDevices(entries: readonly MiniDeviceEntry[], formatMessage: FormatPageMessage): void {
  const { offlineDevices, deviceBaseList } = useMiniPageStore.getState();
  const marks = { ...offlineDevices };
  for (const entry of entries) {
    const { SN, online } = entry;
    if (!SN || isSmallDesk(entry)) continue;
    if (online) delete marks[SN];
    else if (!marks[SN]) {
      const known = deviceBaseList.find(({ sn }) => sn === SN);
      marks[SN] = {
        deviceName: entry.deviceName || known?.deviceName || formatMessage({ id: 'device-default-name-system' }),
        ip: entry.ip || known?.ip || '',
      };
    }
  }
  useMiniPageStore.setState({ offlineDevices: marks });
}

/** Takes the devices that are there into the page's list, and those that have left out of it. */
export function syncServiceDeviceList(entries: readonly MiniDeviceEntry[]): void {
  const others = entries.filter((entry) => !isSmallDesk(entry));
  if (others.length === 0) return;
  const list = new Map(useMiniPageStore.getState().deviceBaseList.map((device) => [device.sn, device]));
  for (const { SN, online, modelId, deviceName, ip } of others) {
    if (!SN) continue;
    const known = list.get(SN);
    const now: BaseDevice = {
      sn: SN,
      modelId,
      deviceName: deviceName || known?.deviceName || SN,
      ip: ip || known?.ip || '',
    };
    if (online) list.set(SN, now);
    else list.delete(SN);
  }
  useMiniPageStore.setState({ deviceBaseList: [...list.values()] });
}
