import { type HeaderTarget, send } from '../client/send';
import type { Body } from '../contract/index';

export const postMonitorErrorBitEnable = (
  enable: Body<'POST vexhub/monitor/error-bit-enable'>['enable'],
  snList: string[],
) => send('POST vexhub/monitor/error-bit-enable', { body: { enable, snList } });

export const postMonitorFanEnable = (enable: Body<'POST vexhub/monitor/fan-enable'>['enable'], snList: string[]) =>
  send('POST vexhub/monitor/fan-enable', { body: { enable, snList } });

export const postMonitorCabinetErrorBitDelete = (body: Body<'POST vexhub/monitor/cabinet/error-bit/delete'>) =>
  send('POST vexhub/monitor/cabinet/error-bit/delete', { body });

export const getNodeToolingtestNetData = (headers?: HeaderTarget) => send('GET node/toolingtest/net/data', { headers });

export const postNodeToolingtestNetOperate = (
  body: Body<'POST node/toolingtest/net/operate'>,
  headers?: HeaderTarget,
) => send('POST node/toolingtest/net/operate', { body, headers });

export const getNodeToolingtestMode = (headers?: HeaderTarget) => send('GET node/toolingtest/mode', { headers });

export const getNodeToolingtestCapacityMode = (headers?: HeaderTarget) =>
  send('GET node/toolingtest/capacity-mode', { headers });

export const getMonitorAlarm = () => send('GET vexhub/monitor/alarm');
