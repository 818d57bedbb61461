// A doubt marks a section of a device's data that may be out of date. Reports do not tell in which order they were
// made, so one that answers no command of this console may be late. It is shown at once, and the sections that it
// touches stay in doubt until they have been read from the device. A switch reads them first.
import { ownedBy } from '../../api/stores/owners';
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

/** The number of the newest mark, by device and section. It tells a new mark from the one that a reading will clear. */
type Marks = Map<string, number>;

const doubts: Marks = ownedBy('device', new Map());
/** The sections that may have changed while no report could come, such as during a lost connection. */
const unseen: Marks = ownedBy('device', new Map());
let count = 0;

const nameOf = (sn: string, key: Key) => `${sn} ${key}`;

export function noteDoubt(sn: string, keys: readonly Key[]): void {
  for (const key of keys) doubts.set(nameOf(sn, key), ++count);
}

export function noteMissedReports(sn: string, keys: readonly Key[]): void {
  noteDoubt(sn, keys);
  for (const key of keys) unseen.set(nameOf(sn, key), ++count);
}

export const isInDoubt = (sn: string, key: Key) => doubts.has(nameOf(sn, key));

/** Whether reports about a section may have been missed since it was last read. */
export const isUnseen = (sn: string, key: Key) => unseen.has(nameOf(sn, key));

/**
 * Prepares the end of a doubt. Call this before the request for the section leaves, and call the returned function once
 * the reply is stored. A doubt that was noted in between stays, because the reply may be older than its report.
 */
export function beginClearing(sn: string, key: Key): () => void {
  const name = nameOf(sn, key);
  const asked = [doubts, unseen].map((marks) => [marks, marks.get(name)] as const);
  return () => {
    for (const [marks, number] of asked) if (marks.get(name) === number) marks.delete(name);
  };
}

export function forgetDoubts(): void {
  doubts.clear();
  unseen.clear();
}
