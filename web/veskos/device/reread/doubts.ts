// A doubt marks a section of a device's data that may be out of date. Reports do not tell in which order they were
// made, so one that answers no command of this console may be late. It is shown at once, and the sections that it touches
// stay in doubt until they have been read from the device. A switch reads them first.
import { DeviceReportTag as Tag } from '../../foundation/enums/reportTags';
import { DeviceStoreKey as Key } from '../../foundation/stores/deviceStoreKey';

/** The sections that change during a show. They are read again once in a while, even when nothing is known of them. */
export const SHOW_SECTIONS = [Key.screenList, Key.layerList, Key.presetList, Key.screenResources];

/**
 * The sections that reports about each topic may change. The first byte of a report's tag names its topic. Takes and
 * mosaics are reported among the screens, and change layers and presets as well.
 */
const SECTIONS_BY_TOPIC = new Map<number, readonly Key[]>([
  [Tag.interfaceTag >> 16, [Key.interfaceList]],
  [Tag.screenListTag >> 16, SHOW_SECTIONS],
  [Tag.layerListTag >> 16, [Key.layerList, Key.screenResources]],
  [Tag.scenePlayTag >> 16, SHOW_SECTIONS],
  [Tag.presetCreateTag >> 16, [Key.presetList]],
]);

/** The single tags that do not follow the rule for their topic. */
const SECTIONS_BY_TAG = new Map<number, readonly Key[]>([
  [Tag.BLOCK_STATUS_TAG, [Key.baseInfo]],
  // This report contains the device's record. It needs no doubt, because the record is read again anyway while it says
  // that the device is busy or offline.
  [Tag.deviceBaseInfoTag, []],
]);

export const listTouchedSections = (tag: number) => SECTIONS_BY_TAG.get(tag) ?? SECTIONS_BY_TOPIC.get(tag >> 16);

/**
 * By serial number and section, the number of the newest doubt. Doubts are numbered, so that a new doubt can be told
 * from the one that a reading is about to clear.
 */
const doubts = new Map<string, Map<Key, number>>();
let count = 0;

export function noteDoubt(sn: string, keys: readonly Key[]): void {
  const own = doubts.get(sn) ?? new Map<Key, number>();
  doubts.set(sn, own);
  for (const key of keys) own.set(key, ++count);
}

export const isInDoubt = (sn: string, key: Key) => doubts.get(sn)?.has(key) ?? false;

/**
 * Prepares the end of a doubt. Call this before the request for the section leaves, and call the returned function once
 * the reply is stored. A doubt that was noted in between stays, because the reply may be older than its report.
 */
export function beginClearing(sn: string, key: Key): () => void {
  const asked = doubts.get(sn)?.get(key);
  return () => {
    if (doubts.get(sn)?.get(key) === asked) doubts.get(sn)?.delete(key);
  };
}

export const forgetDoubts = () => doubts.clear();
