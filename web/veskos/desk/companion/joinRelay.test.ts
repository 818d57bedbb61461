/*
 * Sends a key through `joinRelay` and a running relay server to a client that stands for the
 * companion program, and checks that both states arrive in order.
 */
import { expect, onTestFinished, test, vi } from 'vitest';
import { WebSocket } from 'ws';
import { RelayClient } from '../../../../simulator/companion/RelayClient';
import { claimRun } from '../../../../tests/support/isolatedRun';
import { TintaroWebSocketServer } from '../../../../utils/tintaroWebSocketServer';
import { ConfigManage, cfg } from '../../foundation/config/runtimeConfig';
import { KeyActionState } from '../../foundation/enums/deskConfig';
import { joinRelay } from './joinRelay';

test('the companion program hears of a key that goes down and comes up', async () => {
  const { relay: port } = (await claimRun()).ports;
  ConfigManage.getInstance().setConfig({ ...cfg, relayPort: port });
  vi.stubGlobal('WebSocket', WebSocket);
  new TintaroWebSocketServer({ port, getOwnOrigin: () => '' });
  const companion = new RelayClient(port);
  // Connects at once, so the port and the global `WebSocket` have to be set before.
  const relay = joinRelay();
  onTestFinished(() => {
    relay.stop();
    companion.stop();
    vi.unstubAllGlobals();
    ConfigManage.getInstance().setConfig(cfg);
  });
  // Presses that are made before both have joined are dropped.
  const press = () => {
    relay.sendKey(17, KeyActionState.down);
    relay.sendKey(17, KeyActionState.up);
    // The poll repeats the presses, so earlier pairs may have arrived; only the last two entries
    // are compared.
    return companion.received.slice(-2);
  };
  await expect
    .poll(press)
    .toEqual([KeyActionState.down, KeyActionState.up].map((state) => expect.objectContaining({ key: 17, state })));
});
