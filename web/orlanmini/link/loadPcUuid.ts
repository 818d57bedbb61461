import { ConfigManage } from '../../veskos/foundation/config/runtimeConfig';
import { randomUuid } from '../../veskos/foundation/ids/random';
import { logger } from '../../veskos/foundation/logging/logger';

/** Learns the name by which small desks know this computer. The console keeps it, and makes one if there is none. */
export async function loadPcUuid(): Promise<void> {
  const { orlanminiGetPCUUID, orlanminiSetPCUUID } = window.desktopBridge ?? {};
  if (!orlanminiGetPCUUID || !orlanminiSetPCUUID) throw new Error('Orlan Mini 子窗缺少 pcuuid IPC 能力');

  let pcUUID = String((await orlanminiGetPCUUID()) ?? '');
  if (!pcUUID) {
    pcUUID = randomUuid();
    await orlanminiSetPCUUID(pcUUID);
    logger.info('子窗已生成 PC 唯一标识并同步主窗', { pcUUID });
  }
  ConfigManage.getInstance().setPCUUID(pcUUID);
  logger.info('子窗 PC 唯一标识已加载', { pcUUID });
}
