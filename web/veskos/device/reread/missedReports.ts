// Sections of a device's data that may have changed while no report could come, such as during a lost connection. They
// are unseen until they have been read from the device. What is pressed for the air waits for that, but not for long.
import { ownedBy } from '../../api/stores/owners';
import { DeviceStoreKey as Key } from '../../foundation/stores/deviceStoreKey';

/** The sections that change during a show. They are read again once in a while, even when nothing is known of them. */
export const SHOW_SECTIONS = [
  ...[Key.screenList, Key.layerList, Key.presetList, Key.screenResources],
  Key.liveBkgSourceList,
];

/** The number of the newest mark, by device and section. It tells a new mark from the one that a reading will clear. */
const unseen: Map<string, number> = ownedBy('device', new Map());
let count = 0;

const nameOf = (sn: string, key: Key) => `${sn} ${key}`;

export function noteMissedReports(sn: string, keys: readonly Key[]): void {
  for (const key of keys) unseen.set(nameOf(sn, key), ++count);
}

/** Whether reports about a section may have been missed since it was last read. */
export const isUnseen = (sn: string, key: Key) => unseen.has(nameOf(sn, key));

/**
 * Prepares the end of such a mark. Call this before the request for the section leaves, and call the returned function
 * once the reply is stored. A mark that was made in between stays, because the reply may be older than what it is about.
 */
export function beginSeeing(sn: string, key: Key): () => void {
  const name = nameOf(sn, key);
  const asked = unseen.get(name);
  return () => {
    if (unseen.get(name) === asked) unseen.delete(name);
  };
}

export const forgetMissedReports = () => unseen.clear();
