import { hasPart } from '../../../common/isEqual';
import type { ChangeReply } from '../../api/client/serviceReply';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { readDeviceInterfaceList } from '../../foundation/stores/readDeviceSections';
import type { DeviceKey } from '../../foundation/types/deviceKey';
import type { InterfaceRecord } from '../../foundation/types/interface';
import { changeUntilShown, confirmOnDevices } from '../core/confirmOnDevices';

/** Sends a change of one connector, and gives nothing once its record shows it. */
export const confirmInterface = (
  { sn, id }: DeviceKey,
  request: Promise<ChangeReply>,
  isDone: (record: InterfaceRecord) => boolean,
) =>
  confirmOnDevices([sn], DeviceStoreKey.interfaceList, request, () =>
    readDeviceInterfaceList(sn).some((record) => record.interfaceId === id && isDone(record)),
  );

/** Gives connectors new values, and tells the operator of a refusal. True once their records show the values. */
export const sendInterfaces = <Change extends Pick<InterfaceRecord, 'interfaceId'>>(
  sn: string,
  changes: Change[],
  send: (changes: Change[], device: { sn: string }) => Promise<ChangeReply>,
) =>
  changeUntilShown(
    sn,
    DeviceStoreKey.interfaceList,
    (device) => send(changes, device),
    () => changes.every((change) => readDeviceInterfaceList(sn).some((record) => hasPart(record, change))),
  );
