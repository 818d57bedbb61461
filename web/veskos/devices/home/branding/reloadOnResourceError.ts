import { buildUniformProtocolFrame } from '../../../../common/frames/buildFrame';
import { LogLevel } from '../../../../common/logging/logEntry';
import { logHost } from '../../../../common/logging/logHost';
import { ConfigManage } from '../../../foundation/config/runtimeConfig';
import { CONSOLE_RUNTIMES, isRuntimeIn } from '../../../foundation/config/runtimeGroups';
import { GlobalInstances } from '../../../foundation/instances/globalInstances';

export const RESOURCE_ERR_RELOADED = 'RESOURCE_ERR_RELOADED';

/** The command with which the page tells the service that one of its files did not load. */
export const RESOURCE_ERROR_NOTICE_CODE = 0x901313;

const RELOAD_DELAY_MS = 150;

export function postResourceErrorFrame(report: object): void {
  const frame = buildUniformProtocolFrame({ ...report }, RESOURCE_ERROR_NOTICE_CODE, { seq: 0, sn: '', source: '' });
  if (frame) GlobalInstances.getInstance().getWsWorker().sendFrame(frame);
}

/**
 * Loads the page again when one of its files is missing, but only once. A hardware console may show the page before all
 * of its files are there.
 */
export function reloadOnResourceError(report: object): void {
  if (!isRuntimeIn(CONSOLE_RUNTIMES, ConfigManage.getCfg()?.runtime) || !markReload()) return;
  postResourceErrorFrame(report);
  void logHost.desktopBridge?.setLog?.({ level: LogLevel.error }, '[BTN][TRACE] 中性化 Logo 加载失败');
  setTimeout(() => window.location.reload(), RELOAD_DELAY_MS);
}

/** Notes that the page is loaded again. Gives false when that was done before, and when it could not be noted. */
function markReload(): boolean {
  try {
    if (sessionStorage.getItem(RESOURCE_ERR_RELOADED) === '1') return false;
    sessionStorage.setItem(RESOURCE_ERR_RELOADED, '1');
    return sessionStorage.getItem(RESOURCE_ERR_RELOADED) === '1';
  } catch {
    return false;
  }
}
