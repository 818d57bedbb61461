// The rules that all settings on devices share, whether they belong to interfaces, to screens or to the device itself.

import { hasPart } from '../../../common/isEqual';
import type { GestureRecord, Pace, Repetition, SettingRules, Tracked } from '../../../kit/form/setting';
import { toast } from '../../../kit/toast/toast';
import { SETTLED_MS } from '../../api/changes/confirmChange';
import { repeatChange } from '../../api/changes/repeatChange';
import { tellRefusal } from '../../api/changes/tellRefusal';
import { type ChangeReply, cancelledReply, type Failure } from '../../api/client/serviceReply';
import { isDeviceOnline } from '../../api/stores/devicePageState';
import { ownedBy } from '../../api/stores/owners';
import { serviceConnectionAtom } from '../../api/stores/serviceConnection';
import { lasting, termOf } from '../../api/stores/terms';
import { DeviceBusinessState } from '../../foundation/enums/device';
import type { DeviceReportTag } from '../../foundation/enums/reportTags';
import { colon } from '../../foundation/messages/colon';
import { formatMessage, type MessageId } from '../../foundation/messages/lookup';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { readDeviceBaseInfo } from '../../foundation/stores/readDeviceSections';
import type { DeviceRecord } from '../../foundation/types/device';
import { stopAll } from '../../foundation/utils/stopAll';
import { within } from '../../foundation/utils/within';
import { useEditorStore } from '../../layers/layerEditorStore';
import { findObstacle, isForbidden, type Work } from '../capabilities/obstacles';
import { deviceManager } from '../core/DeviceManager';
import { readAgain } from '../reports/readReport';
import { holdRereadsUntil, isLoadingPreset, untilLoaded } from '../reread/drawnAhead';
import { noteMissedReports } from '../reread/missedReports';
import { readMissed, readPastStore } from '../reread/rereadSection';

export interface DeviceSettingOptions<Thing> {
  /** The tag of the report that answers the request. */
  tag?: DeviceReportTag;
  /** The kind of work that a change is. By default it is that of a setting. */
  work?: Work;
  findObstacle?(thing: Thing): MessageId | undefined;
  pace?: Pace;
  /**
   * Whether presets hold the value. While one replaces it, the newest value waits, and is then changed on top of what has
   * come.
   */
  isInPresets?: boolean;
}

export interface DeviceRefusal {
  sn: string;
  reply: Failure;
  /** The text for a refusal that has a special meaning. */
  reason?: string;
}

function readAll(things: readonly { sn: string }[], keys: readonly DeviceStoreKey[]): void {
  for (const sn of new Set(things.map((thing) => thing.sn))) for (const key of keys) readAgain(sn, key);
}

/**
 * Gives the rules that do not depend on where the value lies. `source` is the part of a device's data that holds it, or
 * all parts that do, or reads it where that is no part of what is loaded from every device.
 */
export function deviceRules<Thing extends { sn: string }, Value>(
  { findObstacle: findOwnObstacle, pace, isInPresets, work = 'setting' }: DeviceSettingOptions<Thing>,
  source: DeviceStoreKey | readonly DeviceStoreKey[] | ((things: readonly Thing[]) => unknown),
): Pick<
  SettingRules<Thing, Value, DeviceRefusal>,
  | 'findObstacle'
  | 'isAway'
  | 'watch'
  | 'askUnseen'
  | 'askReplaced'
  | 'tellRefusal'
  | 'tellWait'
  | 'tellGone'
  | 'tellLeftOut'
  | 'readBack'
  | 'follow'
  | 'pace'
> {
  const sections = typeof source === 'function' ? [] : [source].flat();
  const replaced = isInPresets ? sections.slice(0, 1) : [];
  return {
    pace,
    tellWait,
    tellGone: (things) => void toast.error(formatMessage({ id: 'change-target-gone' }, { name: namesOf(things) })),
    tellLeftOut,
    isAway: ({ sn }) => isForbidden(work, readDeviceBaseInfo(sn) ?? {}),
    watch: watchDevices,
    findObstacle: (thing) => findDeviceObstacle(work, thing.sn) ?? findOwnObstacle?.(thing),
    askUnseen: (_receiver, things) => askDevices(things, sections),
    askReplaced: (things) => (isInPresets ? askLoaded(things, replaced) : undefined),
    tellRefusal: (_receiver, { sn, reply, reason }) => tellRefusal(sn, reply, reason),
    readBack(_receiver, things) {
      // The gesture ends only after this, and until then a reading leaves what it has drawn.
      if (typeof source === 'function') setTimeout(() => source(things));
      else readAll(things, sections);
    },
    follow({ changes, settled }: GestureRecord<Thing, Value>) {
      const things = changes.flatMap(({ find }) => find() ?? []);
      holdRereadsUntil(
        things.map(({ sn }) => sn),
        settled,
      );
      // The end of a fade replaces what was changed during it, though the report of that has the older number.
      void settled.then(() =>
        readAll(
          things.filter(({ sn }) => isLoadingPreset(sn)),
          replaced,
        ),
      );
      return undefined;
    },
  };
}

/**
 * Reads what the page may lack the newest of, as `askUnseen` does for settings. It is for all devices whose records a
 * request carries. The store has the values by then, and the change is made on top of them.
 */
export function askDevices(
  devices: readonly { sn: string }[],
  keys: readonly DeviceStoreKey[],
): Promise<boolean> | undefined {
  const snList = [...new Set(devices.map(({ sn }) => sn))];
  const readings = snList.flatMap((sn) => keys.flatMap((key) => readMissed(sn, key) ?? []));
  if (readings.length === 0) return undefined;
  return Promise.all(readings).then((areKnown) => areKnown.every(Boolean));
}

/** For how long a change waits for a preset that replaces the settings. */
const LONGEST_LOAD_MS = 5000;

/**
 * Reads what a load has brought, once that is over, since its reports may come late. Gives nothing where the page has all
 * that loads have replaced, and false when it takes too long or the device does not answer.
 */
function askLoaded(things: readonly { sn: string }[], keys: readonly DeviceStoreKey[]): Promise<boolean> | undefined {
  const snList = [...new Set(things.map(({ sn }) => sn))];
  const load = untilLoaded(snList);
  if (!load) return askDevices(things, keys);
  const read = async () => {
    await load;
    for (const sn of snList) noteMissedReports(sn, keys);
    const isKnown = (await askDevices(things, keys)) ?? true;
    // The next preset may have begun to load.
    return isKnown && ((await askLoaded(things, keys)) ?? true);
  };
  return within(LONGEST_LOAD_MS, read()).then(Boolean);
}

const namesOf = (things: readonly { sn: string }[]) =>
  [...new Set(things.map(({ sn }) => readDeviceBaseInfo(sn)?.deviceName ?? sn))].join(', ');

/** The devices that are known to have missed changes. One that stays away all evening is named once. */
const behind = ownedBy('project', new Set<string>());

/**
 * Names those of these devices that a change has left out, since they are away. They come back with what they had, and the
 * operator hears of that too.
 */
export function tellLeftOut(things: readonly { sn: string }[]): void {
  const takesNone = (sn: string) => findObstacle('setting', readDevices([sn])) !== undefined;
  const news = things.filter(({ sn }) => !behind.has(sn) && takesNone(sn));
  if (news.length === 0) return;
  toast.warning(formatMessage({ id: 'change-not-followed' }, { name: namesOf(news) }));
  for (const { sn } of news) {
    behind.add(sn);
    const isSame = lasting(sn);
    const stop = watchDevices([{ sn }], () => {
      if (isSame() && takesNone(sn)) return;
      stop();
      if (behind.delete(sn) && isSame())
        toast.alarm(formatMessage({ id: 'device-back-behind' }, { name: namesOf([{ sn }]) }));
    });
  }
}

/** Names the devices for which a change waits, or has waited in vain. */
export function tellWait(things: readonly { sn: string }[], isGivenUp: boolean): void {
  const name = namesOf(things);
  if (isGivenUp) toast.error(formatMessage({ id: 'change-not-sent' }, { name }));
  else toast.info(formatMessage({ id: 'switching-answer-due' }, { name }));
}

/** Follows a thing until its device ends. What another project has under the same id is then not taken for it. */
export const trackOn = <Thing>(sn: string, { key, find }: Tracked<Thing>): Tracked<Thing> => {
  const isSame = lasting(sn);
  return { key: `${key} ${termOf(sn)}`, find: () => (isSame() ? find() : undefined), isOver: () => !isSame() };
};

/** Calls back when one of the devices gets another state or another description. */
export function watchDevices(things: readonly { sn: string }[], onChange: () => void): () => void {
  const snList = [...new Set(things.map(({ sn }) => sn))];
  return stopAll(
    ...[DeviceStoreKey.baseInfo, DeviceStoreKey.xml].map((key) =>
      deviceManager.subscribeToDeviceStores(key, snList, onChange, Symbol('setting')),
    ),
    serviceConnectionAtom.subscribe(onChange),
  );
}

/** Whether a device is out of reach, so that it keeps what it has until it is back. */
export const isAway = ({ sn }: { sn: string }): boolean => !isDeviceOnline(readDeviceBaseInfo(sn) ?? {});

/** Finds what keeps the operator from work on these devices now. Nothing as long as one of them can take it. */
export const findDeviceObstacle = (work: Work, ...snList: readonly string[]): MessageId | undefined =>
  serviceConnectionAtom.get().state === 'lost'
    ? 'service-connection-lost'
    : findObstacle(work, readDevices(snList))?.reasonId;

/** Says the same with the name of the device. */
export function describeDeviceObstacle(work: Work, ...snList: readonly string[]): string | undefined {
  const id = findDeviceObstacle(work, ...snList);
  const name = findObstacle(work, readDevices(snList))?.device.deviceName;
  if (!id || !name || id === 'service-connection-lost') return id && formatMessage({ id });
  return `${name}${colon()}${formatMessage({ id })}`;
}

/** A device of which nothing is known forbids nothing. A preview of key frames from this page is not in its record. */
const readDevices = (snList: readonly string[]): readonly Partial<DeviceRecord>[] =>
  snList.map((sn) => {
    const device = readDeviceBaseInfo(sn) ?? {};
    const isPlaying = useEditorStore.getState().keyFrameList.includes(sn);
    return isPlaying ? { ...device, status: DeviceBusinessState.isPreviewKeyFraming } : device;
  });

/** What devices have in a section once a change is made: a part of its record, or of one in its list. */
interface Outcome {
  key: DeviceStoreKey;
  parts: readonly { sn: string; part: object }[];
}

/**
 * Asks devices whether they have made a change that was not answered, and gives the failure if not. They are asked past
 * the stores, which keep what is drawn until the gesture is over. They are asked once only, since takes and later edits
 * wait for this.
 */
export async function askOutcome(
  failure: Failure | undefined,
  { key, parts }: Outcome,
  { wasSilent, isStillMeant }: Repetition,
): Promise<Failure | undefined> {
  // What newer values replace needs no answer: theirs counts for both. A hand that never rests still has to hear of it.
  const isReplaced = () => !wasSilent && !isStillMeant();
  if (!failure?.isInDoubt || isReplaced()) return failure;
  const isOpen = lasting();
  const snList = [...new Set(parts.map(({ sn }) => sn))];
  const held = new Map(await Promise.all(snList.map(async (sn) => [sn, await readPastStore(sn, key)] as const)));
  if (!isOpen()) return cancelledReply();
  if (parts.every(({ sn, part }) => [held.get(sn)].flat().some((record) => hasPart(record, part)))) return undefined;
  // A slow service may still make it, and often no report tells of that.
  if (!isReplaced()) setTimeout(() => isOpen() && readAll(parts, [key]), SETTLED_MS);
  return failure;
}

/**
 * Sends a value, and again as the outbox allows. Gives the device's refusal, or nothing when it has taken the value.
 * `describe` gives the text for a refusal that has a special meaning for this request.
 */
export async function findRefusal(
  sn: string,
  send: () => Promise<ChangeReply>,
  repetition: Repetition,
  describe?: (reply: Failure) => string | undefined,
  outcome?: Outcome,
): Promise<DeviceRefusal | undefined> {
  const failure = await repeatChange(send, repetition);
  const reply = outcome ? await askOutcome(failure, outcome, repetition) : failure;
  return reply && { sn, reply, reason: describe?.(reply) };
}
