import { tellNewest } from '../../common/tellNewest';
import { repeatChange } from '../api/changes/repeatChange';
import { putGlobalSwitchEffect } from '../api/endpoints/screenCommands';
import { lasting } from '../api/stores/terms';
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
  await Promise.all(devicesOf(getSelectedScreens()).map(tellEffect));
}

const tellEffect = tellNewest(async (sn, isNewest) => {
  const { switchEffect } = useEditorStore.getState();
  const isSame = lasting(sn);
  const isStillMeant = () => isSame() && isNewest();
  const request = () => putGlobalSwitchEffect(switchEffect, { sn });
  const failure = await repeatChange(request, { isStillMeant, untilTaken: true });
  if (!failure) deviceManager.changeDeviceSection(sn, DeviceStoreKey.switchEffectInfo, () => switchEffect);
  else logger.error('[setEffectData] 同步 take 特效时间失败', { sn, reason: failure.message });
});
