// A header names the request that a report answers, but not its place among the others. So no report can be proven
// fresh: it is shown at once, and what it has touched stays in doubt until the device has been read.
import { DeviceReportTag as Tag } from '../../foundation/enums/reportTags';
import { DeviceStoreKey as Key } from '../../foundation/stores/deviceStoreKey';

export const SHOW_SECTIONS = [Key.screenList, Key.layerList, Key.presetList, Key.screenResources];

/** The first byte of a tag names its topic. Takes and mosaics count as screens, and change the rest as well. */
const SECTIONS_BY_TOPIC = new Map<number, readonly Key[]>([
  [Tag.interfaceTag >> 16, [Key.interfaceList]],
  [Tag.tag071100 >> 16, SHOW_SECTIONS],
  [Tag.tag081100 >> 16, [Key.layerList, Key.screenResources]],
  [Tag.scenePlayTag >> 16, SHOW_SECTIONS],
  [Tag.tag0B0101 >> 16, [Key.presetList]],
]);

const SECTIONS_BY_TAG = new Map<number, readonly Key[]>([
  [Tag.BLOCK_STATUS_TAG, [Key.baseInfo]],
  // Its record is read anyway while it says that the device is busy or gone.
  [Tag.tag050106, []],
]);

export const listTouchedSections = (tag: number) => SECTIONS_BY_TAG.get(tag) ?? SECTIONS_BY_TOPIC.get(tag >> 16);

/** By serial number and section, the count at the last doubt. */
const doubts = new Map<string, Map<Key, number>>();
let count = 0;

export function noteDoubt(sn: string, keys: readonly Key[]): void {
  const own = doubts.get(sn) ?? new Map<Key, number>();
  doubts.set(sn, own);
  for (const key of keys) own.set(key, ++count);
}

export const isInDoubt = (sn: string, key: Key) => doubts.get(sn)?.has(key) ?? false;

/** Call it before the request leaves, and what it gives once the reply is stored. A doubt that came between stays. */
export function beginClearing(sn: string, key: Key): () => void {
  const asked = doubts.get(sn)?.get(key);
  return () => {
    if (doubts.get(sn)?.get(key) === asked) doubts.get(sn)?.delete(key);
  };
}

export const forgetDoubts = () => doubts.clear();
