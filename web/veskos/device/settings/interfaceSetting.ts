import { createSetting } from '../../../kit/form/createSetting';
import type { Edit, Setting } from '../../../kit/form/setting';
import type { ChangeReply, Failure } from '../../api/client/serviceReply';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { readDeviceInterfaceList } from '../../foundation/stores/readDeviceSections';
import type { OnDevice } from '../../foundation/types/deviceKey';
import type { InterfaceRecord } from '../../foundation/types/interface';
import { composeDeviceKey } from '../core/deviceItems';
import { changeInterfaces } from '../reports/changeInterfaces';
import { changeNamed } from '../reports/listChanges';
import { deviceReportBus, numberRequest } from '../reports/reportBus';
import { noteMissedReports } from '../reread/missedReports';
import { type DeviceSettingOptions, deviceRules, findRefusal, trackOn } from './deviceRules';

export type DeviceInterface = OnDevice<InterfaceRecord>;

/**
 * Where values of connectors lie. The device and its cards have records of their own for them, with the same names. Those
 * of the cards are read together with that of the device.
 */
const HOLDERS = [DeviceStoreKey.interfaceList, DeviceStoreKey.baseInfo];

/** What a request says about one interface: its id, and the field as the interface's record has it. */
export type InterfaceEntry<Field extends keyof InterfaceRecord> = { interfaceId: number } & Pick<
  InterfaceRecord,
  Field
>;

interface InterfaceSettingOptions<Field extends keyof InterfaceRecord> extends DeviceSettingOptions<DeviceInterface> {
  /** Sends one request for all interfaces of a device. */
  send(
    entries: [InterfaceEntry<Field>, ...InterfaceEntry<Field>[]],
    device: { sn: string; seq: number },
  ): Promise<ChangeReply>;
  /** Whether no report tells what others have changed, so that the device is read before each request. */
  isUnreported?: boolean;
  /** Whether the request names a single interface, so that each interface gets its own request. */
  isSingle?: boolean;
  check?(sn: string, entries: InterfaceEntry<Field>[]): Promise<boolean>;
  /** Whether a value takes something off that was shown for a moment. */
  takesOff?(value: InterfaceRecord[Field]): boolean;
  /** Gives the text for a refusal that has a special meaning for this setting. */
  describeRefusal?(reply: Failure, entries: [InterfaceEntry<Field>, ...InterfaceEntry<Field>[]]): string | undefined;
}

/** Makes the setting for one field of interfaces, such as the picture of an input. */
export function interfaceSetting<Field extends keyof InterfaceRecord>(
  field: Field,
  { send, isUnreported, isSingle, check, takesOff, describeRefusal, ...options }: InterfaceSettingOptions<Field>,
): Setting<DeviceInterface, InterfaceRecord[Field]> {
  type Value = InterfaceRecord[Field];
  const toEntry = ({ thing, value }: Edit<DeviceInterface, Value>) =>
    ({ interfaceId: thing.interfaceId, [field]: value }) as InterfaceEntry<Field>;
  const toEntries = (edits: readonly Edit<DeviceInterface, Value>[]) =>
    edits.map(toEntry) as [InterfaceEntry<Field>, ...InterfaceEntry<Field>[]];
  const snOf = ([edit]: readonly Edit<DeviceInterface, Value>[]) => edit?.thing.sn ?? '';
  const nameOf = ({ sn, interfaceId }: DeviceInterface) => composeDeviceKey({ sn, key: interfaceId });

  function draw(edits: readonly Edit<DeviceInterface, Value>[]): void {
    for (const sn of new Set(edits.map(({ thing }) => thing.sn))) {
      const own = edits.filter(({ thing }) => thing.sn === sn).map(toEntry);
      changeInterfaces(sn, (list) => changeNamed(list, 'interfaceId', own, (old, entry) => ({ ...old, ...entry })));
    }
  }

  const rules = deviceRules<DeviceInterface, Value>(
    {
      ...options,
      findObstacle: (thing) => (thing.disabledAttribute ? 'interface-locked' : options.findObstacle?.(thing)),
    },
    HOLDERS,
  );
  return createSetting({
    ...rules,
    askUnseen(receiver, things) {
      if (isUnreported) for (const { sn } of things) noteMissedReports(sn, [DeviceStoreKey.interfaceList]);
      return rules.askUnseen?.(receiver, things);
    },
    follow(gesture) {
      const { changes, settled, end } = gesture;
      const inputs = changes.flatMap(({ find }) => find() ?? []).map(({ sn, interfaceId: id }) => ({ sn, id }));
      // A name is not seen on a screen.
      if (field !== 'general') deviceReportBus.emit('inputs-changing', { inputs, settled, end });
      return rules.follow?.(gesture);
    },
    read: (thing) => thing[field],
    nameOf,
    takesOff,
    receiverOf: (thing) => (isSingle ? nameOf(thing) : thing.sn),
    track: (thing) =>
      trackOn(thing.sn, {
        key: nameOf(thing),
        find() {
          const found = readDeviceInterfaceList(thing.sn).find(({ interfaceId }) => interfaceId === thing.interfaceId);
          return found && { ...found, sn: thing.sn };
        },
      }),
    draw,
    check: check && ((_receiver, edits) => check(snOf(edits), toEntries(edits))),
    send(_receiver, edits, repetition) {
      const sn = snOf(edits);
      const entries = toEntries(edits);
      const seq = numberRequest(options.tag, () => draw(edits));
      const describe = (reply: Failure) => describeRefusal?.(reply, entries);
      const outcome = { key: DeviceStoreKey.interfaceList, parts: entries.map((part) => ({ sn, part })) };
      return findRefusal(sn, () => send(entries, { sn, seq }), repetition, describe, outcome);
    },
  });
}
