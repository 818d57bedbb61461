import { deviceReportBus } from '../../device/reports/reportBus';
import { ConfigManage } from '../../foundation/config/runtimeConfig';
import { ConsoleModelTag } from '../../foundation/enums/messages';
import { logger } from '../../foundation/logging/logger';
import { stopAll } from '../../foundation/utils/stopAll';
import { crossWindowMessenger } from './windowMessengers';

/**
 * Tells the desk's window of which devices the feature descriptions are stored: of all when the project's lists have
 * gone to it, and later of each that is new. Gives the function that ends it.
 */
export function syncXmlCache(): () => void {
  function tell(projectSns: readonly string[]): void {
    if (projectSns.length === 0 || !ConfigManage.getInstance().getExpandCfg().IsNormalScreen) return;
    crossWindowMessenger
      .sendMessageToVirtual({ tag: ConsoleModelTag.xmlCacheTag, data: { projectSns } })
      .catch((error) => logger.error('同步 XML 缓存到子窗失败', error));
  }
  return stopAll(deviceReportBus.on('project-devices', tell), deviceReportBus.on('device-xml-cache', tell));
}
