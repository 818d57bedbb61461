import { plain, to } from '../client/send';

export const postMonitorErrorBitEnable = to('POST vexhub/monitor/error-bit-enable');
export const postMonitorFanEnable = to('POST vexhub/monitor/fan-enable');
export const postMonitorCabinetErrorBitDelete = to('POST vexhub/monitor/cabinet/error-bit/delete');
export const getNodeToolingtestNetData = plain('GET node/toolingtest/net/data');
export const postNodeToolingtestNetOperate = to('POST node/toolingtest/net/operate');
export const getNodeToolingtestMode = plain('GET node/toolingtest/mode');
export const getNodeToolingtestCapacityMode = plain('GET node/toolingtest/capacity-mode');
export const getMonitorAlarm = plain('GET vexhub/monitor/alarm');
