import { expect, test, vi } from 'vitest';
import { startLiveConsole } from '../../../../../tests/support/liveConsole';
import { A } from '../../../../../tests/support/showBench';
import { DeviceOnlineState } from '../../../foundation/enums/device';
import { readDeviceBaseInfo } from '../../../foundation/stores/readDeviceSections';
import { productionConsoleLogState } from '../runner/productionLog';
import { startTest, stopTest, useTestRun } from '../runner/testRunner';
import { findPlanFlaw, powerPlanAtom } from './powerPlan';
import { POWER_TEST } from './powerTest';

const PLAN = { com: 'COM3', isByCount: true, count: 2, intervalMinutes: 1, powerOnMinutes: 1 };

test.for([
  [{}, undefined],
  [{ com: undefined }, 'production-power-test-comPlaceholder'],
  [{ count: 0 }, 'production-power-below-one'],
  [{ isByCount: false, intervalMinutes: 0 }, 'production-power-below-one'],
  [{ powerOnMinutes: 0 }, 'production-power-below-one'],
] as const)('a plan with %o', ([part, flaw]) => {
  expect(findPlanFlaw({ ...PLAN, ...part })).toBe(flaw);
});

/** Opens a device whose power the test switches, with a controller that works. */
async function startPower() {
  const { service } = await startLiveConsole();
  const setOnline = async (online: DeviceOnlineState) => {
    service.cause(A, 'condition', { online });
    await expect.poll(() => readDeviceBaseInfo(A)?.online).toBe(online);
  };
  const cycle = vi.fn(async () => {
    await setOnline(DeviceOnlineState.offline);
    await setOnline(DeviceOnlineState.online);
    return true;
  });
  const bridge = {
    handleSerialPowerControl: vi.fn(async () => true),
    handleSerialPowerStart: cycle,
    handleSerialCloseAll: vi.fn(async () => true),
  };
  vi.stubGlobal(
    'window',
    Object.assign(globalThis, { desktopBridge: { ...bridge, writeLogFile: async () => ({ code: 0 }) } }),
  );
  const run = async () => {
    const outcome = await startTest(POWER_TEST, A);
    return [outcome, useTestRun.getState().reason];
  };
  return { setOnline, cycle, bridge, run };
}

test('cycles that are stopped while the device is away pass only once it is back', async () => {
  const { setOnline, run } = await startPower();
  powerPlanAtom.set({ ...PLAN, isByCount: false });
  const { now } = performance;
  let laterMs = 0;
  vi.spyOn(performance, 'now').mockImplementation(() => now.call(performance) + laterMs);
  const stopWhileAway = async () => {
    const result = run();
    await expect.poll(() => useTestRun.getState().live, { timeout: 20_000 }).toMatchObject({ passed: 1 });
    await setOnline(DeviceOnlineState.offline);
    stopTest();
    await expect.poll(() => useTestRun.getState().isEnding).toBe(true);
    return { result };
  };
  const good = await stopWhileAway();
  await setOnline(DeviceOnlineState.online);
  expect(await good.result).toEqual(['passed', undefined]);

  const bad = await stopWhileAway();
  laterMs = 120_000;
  expect(await bad.result).toEqual(['failed', expect.stringContaining('offline')]);
});

test('a power cycle counts when the device was off and is whole again, and the port is closed after all', async () => {
  const { cycle, bridge, run } = await startPower();
  powerPlanAtom.set(PLAN);

  expect(await run()).toEqual(['passed', undefined]);
  expect(bridge.handleSerialPowerControl).toHaveBeenCalledWith({ bps: 9600, uartCom: 'COM3' });
  expect(cycle).toHaveBeenCalledTimes(2);
  expect(bridge.handleSerialCloseAll).toHaveBeenCalledTimes(1);

  cycle.mockResolvedValueOnce(true);
  expect(await run()).toEqual(['failed', 'Fail: 1']);
  const lines = productionConsoleLogState.get().map(({ msg }) => msg);
  expect(
    lines.some((line) => line.startsWith('Power cycle 1 complete: [Fail: The device has not lost its power')),
  ).toBe(true);

  cycle.mockResolvedValueOnce(false);
  expect(await run()).toEqual(['failed', expect.stringContaining('Failed to open the COM port')]);
  expect(bridge.handleSerialCloseAll).toHaveBeenCalledTimes(3);
});
