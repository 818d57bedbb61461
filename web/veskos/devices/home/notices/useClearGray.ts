import { useEffect } from 'react';
import { repeatChange } from '../../../api/changes/repeatChange';
import { tellRefusal } from '../../../api/changes/tellRefusal';
import { isSuccess } from '../../../api/client/serviceReply';
import { requestClearGrayDone, requestClearGrayState } from '../../../api/endpoints/cabinets';
import { useDeviceDataStore } from '../../../api/stores/deviceData';
import { logger } from '../../../foundation/logging/logger';
import { AlertMatchMode, AlertMessageKey, toLivingMessage, useAlertStore } from '../../../foundation/stores/alerts';
import { DeviceStoreKey } from '../../../foundation/stores/deviceStoreKey';
import { readDeviceBaseInfo } from '../../../foundation/stores/readDeviceSections';
import { useDeviceValue } from '../../../foundation/stores/useDeviceValue';

const msgKey = AlertMessageKey.deviceClearGrayAlert;

/** Reminds the operator to clear the entered device of dust, when the device asks for that. */
export function useClearGray(): void {
  const sn = useDeviceDataStore(({ selectDeviceKey }) => selectDeviceKey);
  const hasReminder = useDeviceValue(sn, DeviceStoreKey.xml, (xml) => xml?.supports('Features.ClearGray') ?? false);
  useEffect(() => {
    if (sn) useAlertStore.getState().spliceAlertList({ msgKey, masKeyType: AlertMatchMode.contain });
  }, [sn]);
  useEffect(() => {
    if (sn && hasReminder) void remind(sn);
  }, [sn, hasReminder]);
}

async function remind(sn: string): Promise<void> {
  const { ip, deviceName: name = '' } = readDeviceBaseInfo(sn) ?? {};
  const reply = await requestClearGrayState({ sn });
  if (!isSuccess(reply)) logger.error(`获取设备${ip}清灰状态失败: ${JSON.stringify(reply)}`);
  // Another device may have been entered meanwhile.
  const isEntered = useDeviceDataStore.getState().selectDeviceKey === sn;
  if (!isSuccess(reply) || !reply.data?.isNeedClearGray || !isEntered) return;
  const id = `${sn}-${msgKey}`;
  const remove = () => useAlertStore.getState().spliceAlertList({ id });
  useAlertStore.getState().updataAlertList({
    id,
    msgKey,
    data: {
      type: 'warning',
      ...toLivingMessage((format) => format({ id: 'device-clear-gray-alert' }, { name })),
      onClose: remove,
      action: { textId: 'device-clear-gray-ok', run: () => confirmCleaning(sn, remove) },
    },
  });
}

/** The reminder stays until the device has taken note. */
export async function confirmCleaning(sn: string, remove: () => void): Promise<void> {
  const reply = await repeatChange(() => requestClearGrayDone({ sn }));
  if (!reply) {
    remove();
    return;
  }
  logger.error(`设置设备${readDeviceBaseInfo(sn)?.ip}清灰失败: ${JSON.stringify(reply)}`);
  tellRefusal(sn, reply);
}
