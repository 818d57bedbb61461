/*
 * Starts a simulated console and checks that a lost signal and a pulled card on the device under
 * test end up in the production console log, while a change on another serial does not.
 */
import { expect, onTestFinished, test, vi } from 'vitest';
import { startLiveConsole } from '../../../../../tests/support/liveConsole';
import { SubcardOnlineState } from '../../../foundation/enums/cards';
import { formatMessage, type MessageId } from '../../../foundation/messages/lookup';
import { productionConsoleLogState } from '../runner/productionLog';
import { takeUnderTest } from '../shell/testedDevice';
import { followDeviceLog } from './followDeviceLog';

const SN = 'SIM30006M';
const INPUT_CARD = 3;

test('what comes and goes on the device under test stands in its own log', async () => {
  vi.stubGlobal('window', globalThis);
  const { service } = await startLiveConsole();
  onTestFinished(followDeviceLog());
  expect(await takeUnderTest(SN)).toBeUndefined();
  const readLines = () => productionConsoleLogState.get().map(({ msg }) => msg);
  const says = (id: MessageId) => expect.stringContaining(`: ${formatMessage({ id })}`);

  // The other device changes first. The poll below wants exactly one line, so a line for this
  // serial would make it fail.
  service.cause('SIM30006N', 'signal', { interfaceId: 1, signal: 'none' });
  service.cause(SN, 'signal', { interfaceId: 1, signal: 'none' });
  await expect.poll(readLines).toEqual([says('production-usb-not-connected')]);
  // Containment is enough here, as the signal line from before is still in the log.
  service.cause(SN, 'card', { slotId: INPUT_CARD, online: SubcardOnlineState.pullOut });
  await expect.poll(readLines).toContainEqual(says('offline'));
});
