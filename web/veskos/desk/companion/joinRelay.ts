import { ConfigManage } from '../../foundation/config/runtimeConfig';
import type { KeyActionState } from '../../foundation/enums/deskConfig';
import { logger } from '../../foundation/logging/logger';

const CLIENT_ID = 'vesko';
const RETRY_MS = 3000;

export interface CompanionRelay {
  /** Tells the companion program of a key. While the program cannot be reached, the press is dropped. */
  sendKey(key: number, state: KeyActionState): void;
  stop(): void;
}

/**
 * Joins the relay of the shell, over which the key screen reaches the companion program of this computer. Either may
 * start first. What the program sends back is not for this page.
 */
export function joinRelay(): CompanionRelay {
  let socket: WebSocket | undefined;
  let retry: ReturnType<typeof setTimeout> | undefined;

  function connect(): void {
    const next = new WebSocket(`ws://127.0.0.1:${ConfigManage.getCfg()?.relayPort ?? 9999}`);
    socket = next;
    next.onopen = () => next.send(JSON.stringify({ type: 'init', clientId: CLIENT_ID }));
    // After an error the socket closes, and that is handled below.
    next.onerror = () => {};
    next.onclose = () => {
      if (socket === next) retry = setTimeout(connect, RETRY_MS);
    };
  }
  connect();

  return {
    sendKey(key, state) {
      if (socket?.readyState === WebSocket.OPEN) {
        socket.send(JSON.stringify({ type: 'key', clientId: CLIENT_ID, key, state }));
      } else logger.info('[companion] a key was pressed without the relay', { key, state });
    },
    stop() {
      clearTimeout(retry);
      const last = socket;
      socket = undefined;
      last?.close();
    },
  };
}
