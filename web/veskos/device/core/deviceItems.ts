import type { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { currentDeviceManager } from '../../foundation/stores/readDeviceSections';

/** The character between the two parts of a key. No serial number contains it, though some have an underscore. */
const KEY_SEPARATOR = ' ';

/** Makes one text for something that is only unique on its device. */
export const composeDeviceKey = ({ sn, key }: { sn: string; key: number | string }) => `${sn}${KEY_SEPARATOR}${key}`;

export function splitDeviceKey(text: string): { sn: string; key: string } | undefined {
  const at = text.indexOf(KEY_SEPARATOR);
  const [sn, key] = [text.slice(0, at), text.slice(at + 1)];
  return at > 0 && key ? { sn, key } : undefined;
}

/** Gives a section of a device's store. The entries of a list get the serial number, unless they have one. */
export function getDeviceStoreItemsWithSn(sn: string, section: DeviceStoreKey): unknown {
  const items: unknown = currentDeviceManager()?.getDeviceStoreByKey(sn, section);
  return Array.isArray(items) ? items.map((item) => ({ ...item, sn: item.sn ?? sn })) : items;
}
