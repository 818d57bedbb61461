import { openReply } from '../../../api/changes/openReply';
import { describeRefusal } from '../../../api/changes/tellRefusal';
import { type AnyReply, isSuccess } from '../../../api/client/serviceReply';
import { deviceManager } from '../../../device/core/DeviceManager';
import type { MessageId } from '../../../foundation/messages/lookup';
import type { DeviceStoreKey } from '../../../foundation/stores/deviceStoreKey';
import type { TestRun } from '../runner/productionTest';
import { formatProductionText } from '../runner/productionText';

type Run = TestRun<never>;

/** The data of an answer. A refusal fails the run with the text of the step and the device's reason. */
export async function needFor<Data>(
  run: Run,
  id: MessageId,
  answer: Promise<AnyReply<Data>>,
  values: Record<string, string | number> = {},
): Promise<Data> {
  const reply = openReply(await answer);
  if (isSuccess(reply)) return run.need(reply);
  const message = describeRefusal(reply);
  const text = formatProductionText({ id }, { ...values, message });
  return run.fail(text.includes(message) ? text : `${text} ${message}`);
}

/** How long the reports of a step may take to come in, also from a device with many screens. */
const SETTLING_MS = 5000;
const READ_AGAIN_MS = 200;

/**
 * Reads these data of the device again until what the step has made is among them. A late report of the step before may
 * hide it for a moment. The run fails with the text of the step when it does not come.
 */
export async function untilRead<Found>(
  { sn, signal, wait, fail }: Run,
  id: MessageId,
  keys: readonly DeviceStoreKey[],
  find: () => Found | undefined | false,
): Promise<Found> {
  const endMs = performance.now() + SETTLING_MS;
  for (;;) {
    const isRead = await deviceManager.reloadSections(sn, keys);
    signal.throwIfAborted();
    const found = isRead && find();
    if (found) return found;
    if (performance.now() > endMs) fail(formatProductionText({ id }));
    await wait(READ_AGAIN_MS);
  }
}
