// Sends the presses of the page's keys to the service, which turns them into commands.
import { newestOnly } from '../../../common/newestOnly';
import { toast } from '../../../kit/toast/toast';
import { describeRefusal } from '../../api/changes/tellRefusal';
import type { RequestOptions } from '../../api/client/send';
import { isSuccess } from '../../api/client/serviceReply';
import { putVideoStationKeyAction, setKeyResponseState } from '../../api/endpoints/stationRequests';
import { Retry } from '../../device/core/Retry';
import { KeyActionState } from '../../foundation/enums/deskConfig';
import { VirtualConsoleTag } from '../../foundation/enums/messages';
import { OnOff } from '../../foundation/enums/screen';
import { logger } from '../../foundation/logging/logger';
import { formatMessage } from '../../foundation/messages/lookup';
import { pageStorage } from '../../foundation/storage/pageStorage';
import { stopAll } from '../../foundation/utils/stopAll';
import { getDeskAddressee } from '../configuration/deskAddressee';
import { useConsoleConfigStore } from '../stores/consoleConfigStore';
import { listenToVirtual } from '../windows/windowMessengers';

/** The longest time for which a press waits for those before it. Later, what it was meant for may have changed. */
const LONGEST_WAIT_MS = 1000;

let last: Promise<unknown> = Promise.resolve(); // @owner request
/** The keys whose presses came too late, so that their releases are not sent either. @owner view */
const droppedKeys = new Set<number>();

/** The keys that came up while the service did not answer. It takes them as held until it hears of that. @owner view */
const unheardReleases = new Set<number>();
const retry = new Retry();

/** Whether the page is closing. Then nothing waits for a later turn, as every press must get its release. */
let isLeaving = false;
for (const type of ['pagehide', 'pageshow']) {
  globalThis.addEventListener?.(
    type,
    () => {
      isLeaving = type === 'pagehide';
    },
    true,
  );
}

/** Sends requests one after the other. If a release overtook its press, the service would take the key as held. */
function inTurn<Reply>(send: () => Promise<Reply>): Promise<Reply> {
  const reply = isLeaving ? send() : last.then(send);
  last = reply.catch(() => {});
  return reply;
}

/** The desk on which each key went down. Its release goes there too, whichever desk has been chosen since. */
const pressedOn = new Map<number, RequestOptions | undefined>(); // @owner view

export function sendKeyDown(key: number): Promise<unknown> {
  const pressedAtMs = performance.now();
  const desk = getDeskAddressee();
  pressedOn.set(key, desk);
  return inTurn(async () => {
    if (performance.now() - pressedAtMs > LONGEST_WAIT_MS) {
      droppedKeys.add(key);
      toast.warning(formatMessage({ id: 'desk-key-dropped' }));
      return;
    }
    droppedKeys.delete(key);
    unheardReleases.delete(key);
    const reply = await putVideoStationKeyAction([{ key, state: KeyActionState.down }], desk);
    if (!isSuccess(reply)) toast.error(describeRefusal(reply));
  });
}

export function sendKeyUp(key: number): Promise<unknown> {
  const desk = pressedOn.get(key) ?? getDeskAddressee();
  return inTurn(async () => {
    if (droppedKeys.delete(key)) return;
    const reply = await putVideoStationKeyAction([{ key, state: KeyActionState.up }], desk);
    if (isSuccess(reply) || !reply.isUnanswered) unheardReleases.delete(key);
    else unheardReleases.add(key);
    if (unheardReleases.size > 0) retry.later(repeatReleases);
    else retry.reset();
  });
}

function repeatReleases(): void {
  for (const key of unheardReleases) void sendKeyUp(key);
}

const responseRetry = new Retry();

/**
 * The entry in the page's storage while the keys may not act. If the page dies meanwhile, the next one finds it and has
 * them act again.
 */
const SILENCED_KEY = 'desk-keys-silenced';

/**
 * Sets whether the desk's keys act. Pages still turn while they do not. When they are to act again, that is sent until
 * it has worked, or the desk would stay dead in the show.
 */
export async function setKeyResponse(state: OnOff): Promise<void> {
  if (!useConsoleConfigStore.getState().consoleType) return;
  if (state === OnOff.off) pageStorage.setItem(SILENCED_KEY, '1');
  responseRetry.reset();
  await tellKeyResponse(state);
}

/**
 * Has the desk's keys act again when a page has died while they did not: at the start of the console, and when the
 * desk's window is gone. Gives the function that ends it.
 */
export function reviveKeys(): () => void {
  const revive = () => void (pageStorage.getItem(SILENCED_KEY) && tellKeyResponse(OnOff.on));
  revive();
  return stopAll(() => responseRetry.reset(), listenToVirtual({ [VirtualConsoleTag.virtualConsoleClose]: revive }));
}

const tellings = newestOnly();

async function tellKeyResponse(state: OnOff): Promise<void> {
  const isNewest = tellings.begin();
  const reply = await inTurn(() => setKeyResponseState({ state }));
  if (isSuccess(reply)) {
    logger.info('控台响应按键开关成功', state);
    if (state === OnOff.on && isNewest()) pageStorage.removeItem(SILENCED_KEY);
    return;
  }
  logger.error('控台响应按键开关失败', state);
  if (state === OnOff.on && isNewest()) responseRetry.later(() => tellKeyResponse(state));
}
