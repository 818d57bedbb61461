import { expect, test } from 'vitest';
import { startLiveConsole } from '../../../../../tests/support/liveConsole';
import { RelayMode } from '../../../foundation/enums/schedule';
import { OnOff } from '../../../foundation/enums/screen';
import { restoreRelays, stopRelays, switchChannels } from './changeSettings';

const BOX = 'SIM25116A';

test('an emergency stop waits for no relay that is just coming on, and leaves none on', async () => {
  const { service, device } = await startLiveConsole();
  const [card = expect.unreachable()] = device(BOX).multiCardList;
  const readStates = () => device(BOX).multiCardList.flatMap(({ channels }) => channels.map(({ state }) => state));
  const readMode = () => device(BOX).commonPlanAttr[1]?.relay.adjustMode;
  const all = card.channels.map(({ index }) => index);
  expect(await switchChannels(BOX, card, all, OnOff.off)).toBeUndefined();

  service.faults.add({ kind: 'delay', endpoint: 'PUT vexhub/relay', delayMs: 300, times: 1 });
  const coming = switchChannels(BOX, card, [0], OnOff.on);
  const stopping = stopRelays(BOX, 1);
  await expect.poll(readMode, { timeout: 200 }).toBe(RelayMode.stopped);
  expect(await Promise.all([coming, stopping])).toEqual([undefined, undefined]);
  expect([readMode(), ...new Set(readStates())]).toEqual([RelayMode.stopped, OnOff.off]);
  expect(await restoreRelays(BOX, 1)).toBeUndefined();
  expect(readMode()).toBe(RelayMode.planned);
});
