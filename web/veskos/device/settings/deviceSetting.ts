import { createSetting } from '../../../kit/form/createSetting';
import type { Setting } from '../../../kit/form/setting';
import type { ChangeReply } from '../../api/client/serviceReply';
import type { DeviceSections } from '../../foundation/stores/deviceSections';
import type { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import type { OnDevice } from '../../foundation/types/deviceKey';
import { deviceManager } from '../core/DeviceManager';
import { nameSection, noteOwnValue } from '../reports/ownEchoes';
import { type DeviceSettingOptions, deviceRules, findRefusal, nextSeq } from './deviceRules';

/** A section of a device's data, such as its own record, together with its serial number. */
export type DeviceSection<Key extends DeviceStoreKey> = OnDevice<DeviceSections[Key]>;

interface Options<Key extends DeviceStoreKey, Value> extends DeviceSettingOptions<DeviceSection<Key>> {
  send(value: Value, seq: number, device: { sn: string }): Promise<ChangeReply>;
  check?(sn: string, value: Value): Promise<boolean>;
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
  { send, check, ...options }: Options<Key, DeviceSections[Key][Field]>,
): Setting<DeviceSection<Key>, DeviceSections[Key][Field]> {
  type Value = DeviceSections[Key][Field];
  const nameOf = ({ sn }: DeviceSection<Key>): string => sn;

  return createSetting({
    ...deviceRules<DeviceSection<Key>, Value>(options, key),
    read: (thing) => (thing as DeviceSections[Key])[field],
    nameOf,
    receiverOf: nameOf,
    track: ({ sn }) => ({ key: sn, find: () => findDeviceSection(sn, key) }),
    draw(edits, isTakenBack) {
      for (const { thing, value } of edits) {
        noteOwnValue(`${nameSection(thing.sn, key)} ${field}`, value, isTakenBack);
        deviceManager.changeDeviceSection(thing.sn, key, (old) => old && { ...old, [field]: value });
      }
    },
    check: check && (async (sn, [edit]) => edit !== undefined && check(sn, edit.value)),
    send: async (sn, [edit]) => edit && findRefusal(sn, send(edit.value, nextSeq(options.tag), { sn })),
  });
}
