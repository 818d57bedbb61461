import type { CancelTimer } from '../../platform/clock';
import type { PlatformWindow } from '../../platform/index';
import { type MainPageQuestion, ShellMessage } from './bridgeProtocol';
import type { ChildWindowHost } from './ChildWindow';
import { sendToPage } from './pageMessages';

const ANSWER_LIMIT_MS = 15_000;

interface Waiter {
  resolve(result: unknown): void;
  reject(error: Error): void;
  cancelTimer: CancelTimer;
}

/** Passes questions of the small-device page on to the main page, which holds what they ask for. */
export function createMainPageRelay(
  { clock }: Pick<ChildWindowHost, 'clock'>,
  findMainWindow: () => PlatformWindow | undefined,
) {
  const pending = new Map<number, Waiter>();
  let lastId = 0;

  function requestOrlanMiniMainRenderer(action: MainPageQuestion, payload: object = {}): Promise<unknown> {
    const requestId = ++lastId;
    const window = findMainWindow();
    if (!window) return Promise.reject(new Error('main window not found'));
    return new Promise((resolve, reject) => {
      const cancelTimer = clock.after(ANSWER_LIMIT_MS, () => {
        pending.delete(requestId);
        reject(new Error('orlanmini main ipc timeout'));
      });
      pending.set(requestId, { resolve, reject, cancelTimer });
      sendToPage(window, ShellMessage.mainPageQuestion, { requestId, action, payload });
    });
  }

  function resolveOrlanMiniMainIpcResponse(requestId: number, result: unknown, error?: string): void {
    const waiter = pending.get(requestId);
    if (!waiter) return;
    pending.delete(requestId);
    waiter.cancelTimer();
    if (error) waiter.reject(new Error(error));
    else waiter.resolve(result);
  }
  return { requestOrlanMiniMainRenderer, resolveOrlanMiniMainIpcResponse };
}
