/*
 * Drives setScreenSync on live screens and compares two views of a genlock: the one the bench's
 * device has, and the one in the console's store. The first test is a single chain in which each
 * step starts from the genlock and toast count that the step before left, so its order matters.
 * The others cover a device that is offline and an answer that comes after a newer report.
 */
import { expect, test, vi } from 'vitest';
import { startLiveScreens } from '../../../../tests/support/liveScreens';
import { A } from '../../../../tests/support/showBench';
import { askOperator } from '../../api/changes/askOperator';
import { deviceManager } from '../../device/core/DeviceManager';
import { DeviceOnlineState } from '../../foundation/enums/device';
import { GenlockSourceKind } from '../../foundation/enums/synchronisation';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { readDeviceBaseInfo } from '../../foundation/stores/readDeviceSections';
import { setScreenSync } from './setScreenSync';
import { toSyncPhase } from './syncPhase';

// The operator says no unless a test overrides it, so a change that has to ask gives false.
vi.mock('../../api/changes/askOperator', () => ({ askOperator: vi.fn(async () => false) }));

const BOX = 'SIM25116A';
const { genlock: external, interface: input, internalFrame } = GenlockSourceKind;

test('the devices of an LED screen follow the chosen source, and keep the rest of their genlock', async () => {
  const { service, device, other, toasts } = await startLiveScreens();
  const held = () => device(BOX).genlockInfo.genlock;
  const known = () => deviceManager.getDeviceStoreByKey(BOX, DeviceStoreKey.genlockInfo);
  const { frame } = held();
  const set = (type: GenlockSourceKind, pixel = 0) => setScreenSync([BOX], toSyncPhase({ pixel }, type));

  expect(held().type).toBe(internalFrame);
  expect(await set(external, 5)).toBe(true);
  expect(held()).toMatchObject({ type: external, frame, phase: { pixel: 5 } });
  // For an input, withPhase keeps the type from the store, so the store must show external before
  // the next change.
  await expect.poll(() => known()?.genlock.type).toBe(external);
  // A device that follows an input goes on with that when only the phase changes.
  expect(await set(input, 6)).toBe(true);
  expect(held()).toMatchObject({ type: external, phase: { pixel: 6 } });

  // The refusal applies once and meets this change alone: one toast, and the device stays on
  // external.
  service.faults.add({ kind: 'refusal', endpoint: 'PUT screen/genlock', code: 4711, times: 1 });
  expect([await set(internalFrame), toasts.length, held().type]).toEqual([false, 1, external]);

  // The other devices of the screen may still be loading.
  const info = known() ?? expect.unreachable();
  // With no genlock stored, findSyncObstacle stops the change before any request, which adds the
  // second toast.
  deviceManager.updateDeviceStoreByKey(BOX, DeviceStoreKey.genlockInfo, undefined);
  expect([await set(internalFrame), toasts.length, held().type]).toEqual([false, 2, external]);
  deviceManager.updateDeviceStoreByKey(BOX, DeviceStoreKey.genlockInfo, info);

  await set(internalFrame);
  // With this input rate the switch to external asks the operator. The count of 1 below also shows
  // that no earlier change asked.
  service.cause(BOX, 'genlockInput', { frame: 24_000 });
  await expect.poll(() => known()?.extGenlock.frame).toBe(24_000);
  expect(await set(external)).toBe(false);
  expect([vi.mocked(askOperator).mock.calls.length, held().type]).toEqual([1, internalFrame]);

  // Another console may set the internal rate while the question is open.
  vi.mocked(askOperator).mockImplementationOnce(async () => {
    other('PUT node/genlock', { sn: BOX, body: { genlock: { ...held(), frame: 5000 } } });
    // The yes waits until the store has 5000, because the request is built from the store only
    // after the answer.
    await expect.poll(() => known()?.genlock.frame).toBe(5000);
    return true;
  });
  expect([await set(external), held()]).toMatchObject([true, { type: external, frame: 5000 }]);
});

test('a device of the wall that is away keeps the others from no sync source, and is named', async () => {
  const { service, device, toasts } = await startLiveScreens();
  service.cause(A, 'condition', { online: 0 });
  await expect.poll(() => readDeviceBaseInfo(A)?.online).toBe(DeviceOnlineState.offline);
  // An online device without a stored genlock could block the whole change as not loaded; canTake
  // leaves this one out first.
  deviceManager.updateDeviceStoreByKey(A, DeviceStoreKey.genlockInfo, undefined);
  expect(await setScreenSync([A, BOX], toSyncPhase({ pixel: 5 }, external))).toBe(true);
  expect(device(BOX).genlockInfo.genlock.type).toBe(external);
  expect(toasts).toEqual([expect.stringMatching('did not follow')]);
});

test('a phase that another console sets before the answer to an earlier one shows', async () => {
  let beforeAnswer = async () => {};
  const { device, other } = await startLiveScreens({
    prepare({ service }) {
      const answer = service.answer.bind(service);
      vi.spyOn(service, 'answer').mockImplementation(async (command) => {
        // The service has already dealt with the command here, and only its reply is held back.
        const reply = await answer(command);
        if (command.name === 'PUT screen/genlock') await beforeAnswer();
        return reply;
      });
    },
  });
  const known = () => deviceManager.getDeviceStoreByKey(BOX, DeviceStoreKey.genlockInfo)?.genlock;
  beforeAnswer = async () => {
    // Phase 5 reaches the store before 9 follows, so the late answer to 5 meets a newer value and
    // must not draw over it.
    await expect.poll(known).toMatchObject({ phase: { pixel: 5 } });
    const genlock = { ...device(BOX).genlockInfo.genlock, phase: toSyncPhase({ pixel: 9 }, external) };
    other('PUT screen/genlock', { sn: BOX, body: { genlock } });
    await expect.poll(known).toMatchObject({ phase: { pixel: 9 } });
  };
  expect(await setScreenSync([BOX], toSyncPhase({ pixel: 5 }, external))).toBe(true);
  expect(known()).toMatchObject({ phase: { pixel: 9 } });
});
