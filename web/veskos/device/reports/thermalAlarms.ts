import * as v from 'valibot';
import { id, listOf } from '../../api/contract/fields';
import { useDeviceDataStore } from '../../api/stores/deviceData';
import { DeviceReportTag as Tag } from '../../foundation/enums/reportTags';
import { reportLogger } from '../../foundation/logging/logger';
import { colon } from '../../foundation/messages/colon';
import type { MessageId } from '../../foundation/messages/lookup';
import { AlertMessageKey, toLivingMessage, useAlertStore } from '../../foundation/stores/alerts';
import { readDeviceBaseInfo } from '../../foundation/stores/readDeviceSections';
import { withBody } from './readReport';
import type { ReportHandlers } from './reportBus';

const NO_ALARM = 0;

const isOnDisplay = (sn: string) => sn === useDeviceDataStore.getState().deviceDataModel?.sn;

const ALARMS = v.object({
  fanDiagAlarmList: v.nullish(listOf({ alarm: id }), []),
  dustEnvDiagAlarm: v.nullish(id, NO_ALARM),
});

/**
 * Shows a warning of the device on display until the operator closes it, even when the alarm ends before. A closed one
 * comes back with the next alarm, so the end of an alarm counts wherever the operator is.
 */
function followAlarm(sn: string, isAlarm: boolean, msgKey: AlertMessageKey, messageId: MessageId): void {
  const alert = { id: `${sn}-${msgKey}`, msgKey };
  const { alertList, updataAlertList, removeAlertList, spliceAlertList } = useAlertStore.getState();
  if (!isAlarm) {
    if (alertList.some(({ id, isShow }) => id === alert.id && !isShow)) spliceAlertList(alert);
    return;
  }
  if (!isOnDisplay(sn)) return;
  // The warning names the device, because it stays when the operator leaves that.
  const name = readDeviceBaseInfo(sn)?.deviceName ?? sn;
  const message = toLivingMessage((formatMessage) => `${name}${colon()}${formatMessage({ id: messageId })}`);
  const onClose = () => removeAlertList(alert);
  updataAlertList({ ...alert, data: { ...message, type: 'warning', onClose } });
}

export const thermalAlarmHandlers: ReportHandlers = {
  [Tag.thermalAlarmTag]: withBody(ALARMS, ({ fanDiagAlarmList: fans, dustEnvDiagAlarm: dust }, sn) => {
    if (isOnDisplay(sn)) {
      reportLogger.info(
        `[设备热故障信息]: 风扇诊断告警信息: ${JSON.stringify(fans)}, 积灰/环境温度诊断告警类型: ${dust}`,
      );
    }
    const hasFanAlarm = fans.some(({ alarm }) => alarm !== NO_ALARM);
    followAlarm(sn, hasFanAlarm, AlertMessageKey.fanAlarmAlert, 'device-fan-alarm-msg-1');
    followAlarm(sn, dust !== NO_ALARM, AlertMessageKey.dustEnvAlarmAlert, 'device-dust-env-alarm-msg-1');
  }),
};
