// The rules that all settings on devices share, whether they belong to interfaces, to screens or to the device itself.
import type { GestureRecord, Pace, Repetition, SettingRules, Tracked } from '../../../kit/form/setting';
import { toast } from '../../../kit/toast/toast';
import { repeatChange } from '../../api/changes/repeatChange';
import { tellRefusal } from '../../api/changes/tellRefusal';
import type { ChangeReply, Failure } from '../../api/client/serviceReply';
import { serviceConnectionAtom } from '../../api/stores/serviceConnection';
import { lasting, termOf } from '../../api/stores/terms';
import { DeviceOnlineState } from '../../foundation/enums/device';
import type { DeviceReportTag } from '../../foundation/enums/reportTags';
import { formatMessage, type MessageId } from '../../foundation/messages/lookup';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { readDeviceBaseInfo } from '../../foundation/stores/readDeviceSections';
import { stopAll } from '../../foundation/utils/stopAll';
import { getDeviceStateTip, isDeviceBlocked } from '../capabilities/deviceState';
import { deviceManager } from '../core/DeviceManager';
import { readAgain } from '../reports/readReport';
import { holdRereadsUntil } from '../reread/drawnAhead';
import { readMissed } from '../reread/rereadSection';

export interface DeviceSettingOptions<Thing> {
  /** The tag of the report that answers the request. */
  tag?: DeviceReportTag;
  findObstacle?(thing: Thing): MessageId | undefined;
  pace?: Pace;
}

export interface DeviceRefusal {
  sn: string;
  reply: Failure;
  /** The text for a refusal that has a special meaning. */
  reason?: string;
}

/**
 * Gives the rules that do not depend on where the value lies. `source` is the part of a device's data that holds it, or
 * all parts that do, or reads it where that is no part of what is loaded from every device.
 */
export const deviceRules = <Thing extends { sn: string }, Value>(
  { findObstacle, pace }: DeviceSettingOptions<Thing>,
  source: DeviceStoreKey | readonly DeviceStoreKey[] | ((things: readonly Thing[]) => unknown),
): Pick<
  SettingRules<Thing, Value, DeviceRefusal>,
  'findObstacle' | 'watch' | 'askUnseen' | 'tellRefusal' | 'tellWait' | 'readBack' | 'follow' | 'pace'
> => ({
  ...{ pace, tellWait },
  watch: watchDevices,
  findObstacle: (thing) => findDeviceObstacle(thing.sn) ?? findObstacle?.(thing),
  askUnseen: (_receiver, things) => (typeof source === 'function' ? undefined : askDevices(things, [source].flat())),
  tellRefusal: (_receiver, { sn, reply, reason }) => tellRefusal(sn, reply, reason),
  readBack(_receiver, things) {
    // The gesture ends only after this, and until then a reading leaves what it has drawn.
    if (typeof source === 'function') setTimeout(() => source(things));
    else
      for (const owner of new Set(things.map((thing) => thing.sn)))
        for (const key of [source].flat()) readAgain(owner, key);
  },
  follow({ changes, settled }: GestureRecord<Thing, Value>) {
    const things = changes.flatMap(({ find }) => find() ?? []);
    holdRereadsUntil(
      things.map(({ sn }) => sn),
      settled,
    );
    return undefined;
  },
});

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

/** Names the devices for which a change waits, or has waited in vain. */
export function tellWait(things: readonly { sn: string }[], isGivenUp: boolean): void {
  const names = new Set(things.map(({ sn }) => readDeviceBaseInfo(sn)?.deviceName ?? sn));
  const name = [...names].join(', ');
  if (isGivenUp) toast.error(formatMessage({ id: 'change-not-sent' }, { name }));
  else toast.info(formatMessage({ id: 'switching-answer-due' }, { name }));
}

/** Follows a thing until its device ends. What another project has under the same id is then not taken for it. */
export const trackOn = <Thing>(sn: string, { key, find }: Tracked<Thing>): Tracked<Thing> => {
  const isSame = lasting(sn);
  return { key: `${key} ${termOf(sn)}`, find: () => (isSame() ? find() : undefined) };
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

/** Finds what keeps the operator from changing anything on a device now. */
export function findDeviceObstacle(sn: string): MessageId | undefined {
  const device = readDeviceBaseInfo(sn);
  if (serviceConnectionAtom.get().state === 'lost') return 'service-connection-lost';
  if (device?.online === DeviceOnlineState.offline) return 'del-current-device-msg';
  return isDeviceBlocked(device) ? (getDeviceStateTip(device?.status) ?? 'device-is-busy') : undefined;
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
): Promise<DeviceRefusal | undefined> {
  const reply = await repeatChange(send, repetition);
  return reply && { sn, reply, reason: describe?.(reply) };
}
