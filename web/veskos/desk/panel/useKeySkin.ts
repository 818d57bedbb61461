import { isSuccess } from '../../api/client/serviceReply';
import { getVideoStationSystemKeySkin, putVideoStationSystemKeySkin } from '../../api/endpoints/videoStation';
import { ConfigManage } from '../../foundation/config/runtimeConfig';
import { logger } from '../../foundation/logging/logger';
import { createAtom } from '../../foundation/stores/atom';
import { useAtomValue } from '../../foundation/stores/useAtomValue';

interface KeySkin {
  /** One of the five skins, from 1. */
  current: number;
  /** The one that the page of the settings shows. */
  interfaceCurrent: number;
}

export const keySkinAtom = createAtom<KeySkin>('key-skin-data', { current: 1, interfaceCurrent: 1 });

/** Reads the skin of the console's keys. The console takes it on again, in case its key screen has just been started. */
async function getSkinData(): Promise<void> {
  if (ConfigManage.getInstance().getExpandCfg().IsNormalScreen) return;
  try {
    const reply = await getVideoStationSystemKeySkin();
    if (!isSuccess(reply)) return;
    const id = reply.data;
    void putVideoStationSystemKeySkin({ id });
    keySkinAtom.set({ ...keySkinAtom.get(), current: id, interfaceCurrent: id });
  } catch (error) {
    logger.error('[useKeySkin] 获取按键皮肤失败', error);
  }
}

export const useKeySkin = () => ({ skinData: useAtomValue(keySkinAtom), getSkinData });
