import { createQueue } from '../../../common/createQueue';
import { confirmChange } from '../../api/changes/confirmChange';
import { repeatChange } from '../../api/changes/repeatChange';
import { type Failure, isSuccess } from '../../api/client/serviceReply';
import { getVideoStationSystemKeySkin, putVideoStationSystemKeySkin } from '../../api/endpoints/videoStation';
import { serviceConnectionAtom } from '../../api/stores/serviceConnection';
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

/** The newest choice of the operator. An answer that was read before it ended is out of date. @owner request */
let choice: Promise<unknown> = Promise.resolve();

/** Sends one skin at a time, so that the console keeps the newest. */
const inTurn = createQueue();

/** How often a page of keys alone asks for the skin, as no report tells of a new one. */
const LOOK_AGAIN_MS = 3000;

/**
 * The skin that the console has taken. A refused choice goes back to it, also when another one was refused just before.
 * @owner page
 */
let taken = keySkinAtom.get();

function showSkin(id: number): void {
  if (keySkinAtom.get().current !== id) keySkinAtom.set({ current: id, interfaceCurrent: id });
  taken = keySkinAtom.get();
}

/**
 * Reads the skin of the console's keys. The console takes it on again, in case its key screen has just been started.
 */
export async function getSkinData(): Promise<void> {
  if (ConfigManage.getInstance().getExpandCfg().IsNormalScreen) return;
  try {
    await choice;
    const before = keySkinAtom.get();
    const reply = await getVideoStationSystemKeySkin();
    if (!isSuccess(reply) || keySkinAtom.get() !== before) return;
    void inTurn(() => repeatChange(() => putVideoStationSystemKeySkin({ id: reply.data })));
    showSkin(reply.data);
  } catch (error) {
    logger.error('[useKeySkin] 获取按键皮肤失败', error);
  }
}

export const useKeySkin = () => ({ skinData: useAtomValue(keySkinAtom), getSkinData });

/** Gives every key panel another skin. After a refusal they have the old one again. */
export async function chooseSkin(id: number): Promise<Failure | undefined> {
  const chosen = { current: id, interfaceCurrent: id };
  keySkinAtom.set(chosen);
  const answer = inTurn(() =>
    confirmChange(
      putVideoStationSystemKeySkin({ id }),
      getVideoStationSystemKeySkin,
      (kept) => kept === id,
      getSkinData,
    ),
  );
  choice = answer;
  const failure = await answer;
  if (!failure) taken = chosen;
  else if (keySkinAtom.get() === chosen) keySkinAtom.set(taken);
  return failure;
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
  const timer = setInterval(async () => {
    const reply = await getVideoStationSystemKeySkin();
    if (isSuccess(reply)) showSkin(reply.data);
  }, LOOK_AGAIN_MS);
  return () => clearInterval(timer);
}
