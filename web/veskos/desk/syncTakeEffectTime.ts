import { repeatChange } from '../api/changes/repeatChange';
import { trackAnswers } from '../api/changes/trackAnswers';
import { putGlobalSwitchEffect } from '../api/endpoints/screenCommands';
import { deviceManager } from '../device/core/DeviceManager';
import { logger } from '../foundation/logging/logger';
import { DeviceStoreKey } from '../foundation/stores/deviceStoreKey';
import { useEditorStore } from '../layers/layerEditorStore';
import { devicesOf, getSelectedScreens } from '../scenes/switching/switchTargets';

const { track, untilAnswered } = trackAnswers();

/**
 * Tells the operator's effect to the devices of the chosen screens, for takes that name none. The console's own takes
 * name theirs, so a refusal is no more than a line in the log. Each device is told one effect at a time, so that it keeps
 * the newest.
 */
export async function syncTakeEffectTime(): Promise<void> {
  await Promise.all(
    devicesOf(getSelectedScreens()).map((sn) =>
      track(
        sn,
        untilAnswered(sn).then(() => tellEffect(sn)),
      ),
    ),
  );
}

async function tellEffect(sn: string): Promise<void> {
  const { switchEffect } = useEditorStore.getState();
  const failure = await repeatChange(() => putGlobalSwitchEffect(switchEffect, { sn }), {
    isStillMeant: () => useEditorStore.getState().switchEffect === switchEffect,
    untilTaken: true,
  });
  if (!failure) deviceManager.changeDeviceSection(sn, DeviceStoreKey.switchEffectInfo, () => switchEffect);
  else logger.error('[setEffectData] 同步 take 特效时间失败', { sn, reason: failure.message });
}
