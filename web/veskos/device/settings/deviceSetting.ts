import { isRecord } from '../../../common/isRecord';
import { createSetting } from '../../../kit/form/createSetting';
import type { Edit, Setting } from '../../../kit/form/setting';
import type { ChangeReply } from '../../api/client/serviceReply';
import type { DeviceSections } from '../../foundation/stores/deviceSections';
import type { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import type { OnDevice } from '../../foundation/types/deviceKey';
import { deviceManager } from '../core/DeviceManager';
import { numberRequest } from '../reports/reportBus';
import { type DeviceSettingOptions, deviceRules, findRefusal, trackOn } from './deviceRules';

/** A section of a device's data, such as its own record, together with its serial number. */
export type DeviceSection<Key extends DeviceStoreKey> = OnDevice<DeviceSections[Key]>;

interface Options<Key extends DeviceStoreKey, Value> extends DeviceSettingOptions<DeviceSection<Key>> {
  send(value: NonNullable<Value>, device: { sn: string; seq: number }): Promise<ChangeReply>;
  check?(sn: string, value: Value): Promise<boolean>;
  /**
   * Reads the section where it is no part of what is loaded from every device. No report tells of it, so that is done
   * before each change of a record too, whose other fields the request carries. Gives false when the device does not tell
   * the field.
   */
  load?(sn: string, field: string): Promise<boolean>;
}

/** Gives the device's section as the thing of a setting. Gives nothing before it is loaded. */
export function findDeviceSection<Key extends DeviceStoreKey>(sn: string, key: Key): DeviceSection<Key> | undefined {
  const data = deviceManager.getDeviceStoreByKey(sn, key);
  return data ? ({ ...(data as object), sn } as DeviceSection<Key>) : undefined;
}

/** Makes the setting for one field in a section of a device's data, such as the genlock. Each device gets a request. */
export function deviceSetting<Key extends DeviceStoreKey, Field extends keyof DeviceSections[Key] & string>(
  key: Key,
  field: Field,
  { send, check, load, ...options }: Options<Key, DeviceSections[Key][Field]>,
): Setting<DeviceSection<Key>, DeviceSections[Key][Field]> {
  type Value = DeviceSections[Key][Field];
  const nameOf = ({ sn }: DeviceSection<Key>): string => sn;

  const readValue = (thing: DeviceSection<Key>) => (thing as DeviceSections[Key])[field];
  const loadAll = load && ((things: readonly { sn: string }[]) => Promise.all(things.map(({ sn }) => load(sn, field))));

  function draw(edits: readonly Edit<DeviceSection<Key>, Value>[]): void {
    for (const { thing, value } of edits)
      deviceManager.changeDeviceSection(thing.sn, key, (old) => old && { ...old, [field]: value });
  }

  return createSetting({
    ...deviceRules<DeviceSection<Key>, Value>(options, loadAll ?? key),
    ...(loadAll && {
      askUnseen: (_sn, things) =>
        things.some((thing) => isRecord(readValue(thing)))
          ? loadAll(things).then((areKnown) => areKnown.every(Boolean))
          : undefined,
    }),
    read: readValue,
    nameOf,
    receiverOf: nameOf,
    track: ({ sn }) => trackOn(sn, { key: sn, find: () => findDeviceSection(sn, key) }),
    draw,
    check: check && (async (sn, [edit]) => edit !== undefined && check(sn, edit.value)),
    async send(sn, edits, repetition) {
      const value = edits[0]?.value ?? undefined;
      if (value === undefined) return undefined;
      const seq = numberRequest(options.tag, () => draw(edits));
      const outcome = { key, parts: [{ sn, part: { [field]: value } }] };
      return findRefusal(sn, () => send(value, { sn, seq }), repetition, undefined, outcome);
    },
  });
}
