import { isSuccess } from '../api/client/serviceReply';
import { putGlobalSwitchEffect } from '../api/endpoints/screenCommands';
import { deviceManager } from '../device/core/DeviceManager';
import { logger } from '../foundation/logging/logger';
import { DeviceStoreKey } from '../foundation/stores/deviceStoreKey';
import { useEditorStore } from '../layers/layerEditorStore';
import { devicesOf, getSelectedScreens } from '../scenes/switching/switchTargets';

/**
 * Tells the operator's effect to the devices of the chosen screens, for takes that name none. The console's own takes
 * name theirs, so a refusal is no more than a line in the log.
 */
export async function syncTakeEffectTime(): Promise<void> {
  const { switchEffect } = useEditorStore.getState();
  await Promise.all(
    devicesOf(getSelectedScreens()).map(async (sn) => {
      const reply = await putGlobalSwitchEffect(switchEffect, { sn });
      if (isSuccess(reply)) deviceManager.changeDeviceSection(sn, DeviceStoreKey.switchEffectInfo, () => switchEffect);
      else logger.error('[setEffectData] 同步 take 特效时间失败', { sn, reason: reply.message });
    }),
  );
}
