import { expect, test, vi } from 'vitest';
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

  const endpoint = 'PUT vexhub/relay';
  service.faults.add({ kind: 'delay', endpoint, delayMs: 300, times: 1 });
  const carryOut = vi.spyOn(service, 'carryOut');
  const coming = switchChannels(BOX, card, [0], OnOff.on);
  const stopping = stopRelays(BOX, 1);
  expect(await Promise.all([coming, stopping])).toEqual([undefined, undefined]);
  const [first] = carryOut.mock.calls.flatMap(([{ name, body }]) => (name === endpoint ? [body] : []));
  expect(first).toMatchObject([{ mode: RelayMode.stopped }]);
  expect([readMode(), ...new Set(readStates())]).toEqual([RelayMode.stopped, OnOff.off]);
  expect(await restoreRelays(BOX, 1)).toBeUndefined();
  expect(readMode()).toBe(RelayMode.planned);
});
