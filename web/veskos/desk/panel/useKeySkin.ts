import type { Failure } from '../../api/client/serviceReply';
import { getVideoStationSystemKeySkin, putVideoStationSystemKeySkin } from '../../api/endpoints/videoStation';
import { serviceConnectionAtom } from '../../api/stores/serviceConnection';
import { keepReadable } from '../../device/reports/serviceData';
import { serviceSetting } from '../../device/settings/serviceSetting';
import { ConfigManage } from '../../foundation/config/runtimeConfig';
import { logger } from '../../foundation/logging/logger';
import { createAtom } from '../../foundation/stores/atom';
import { useAtomValue } from '../../foundation/stores/useAtomValue';

interface KeySkin {
  /** The skin of the keys, one of five, from 1. */
  current: number;
  /** The skin that the page of the settings shows. */
  interfaceCurrent: number;
}

export const keySkinAtom = createAtom<KeySkin>('key-skin-data', { current: 1, interfaceCurrent: 1 }); // @owner page

/** The skin that the console has. No report tells of a new one. */
const keptSkin = keepReadable(
  'key-skin',
  {
    get: () => keySkinAtom.get().current,
    set: (id) => id !== keySkinAtom.get().current && keySkinAtom.set({ current: id, interfaceCurrent: id }),
  },
  getVideoStationSystemKeySkin,
  (id) => id,
);

/** Why the console has not taken the newest choice. @owner request */
let refusal: Failure | undefined;

const skinSetting = serviceSetting<number, number>(keptSkin, {
  read: (id) => id,
  write: (_old, id) => id,
  send: (id) => putVideoStationSystemKeySkin({ id }),
  tellRefusal(failure) {
    refusal = failure;
  },
});

/** How often a page of keys alone asks for the skin, as no report tells of a new one. */
const LOOK_AGAIN_MS = 3000;

/**
 * Reads the skin of the console's keys. The console takes it on again, in case its key screen has just been started.
 */
export async function getSkinData(): Promise<void> {
  if (ConfigManage.getInstance().getExpandCfg().IsNormalScreen) return;
  try {
    if (!(await keptSkin.read())) await skinSetting.set([keptSkin.get()], (id) => id);
  } catch (error) {
    logger.error('[useKeySkin] 获取按键皮肤失败', error);
  }
}

export const useKeySkin = () => ({ skinData: useAtomValue(keySkinAtom), getSkinData });

/** Gives every key panel another skin. After a refusal they have the old one again. */
export async function chooseSkin(id: number): Promise<Failure | undefined> {
  const isTaken = await skinSetting.set([keptSkin.get()], () => id);
  return isTaken ? undefined : refusal;
}

/** Reads the skin whenever the service is reached, for the panels on the pages of a hardware console. */
export function followKeySkin(): () => void {
  const read = () => {
    if (serviceConnectionAtom.get().state === 'connected') void getSkinData();
  };
  read();
  return serviceConnectionAtom.subscribe(read);
}

/** Keeps the skin current on the console's second screen, whose page knows nothing of the settings. */
export function watchKeySkin(): () => void {
  void getSkinData();
  const timer = setInterval(keptSkin.read, LOOK_AGAIN_MS);
  return () => clearInterval(timer);
}
