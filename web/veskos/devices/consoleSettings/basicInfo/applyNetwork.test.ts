/*
 * Checks that applyNetwork falls back on what it sent when the console confirms without naming any
 * addresses. The endpoints are mocked, and the answer has code 0 and empty data.
 */
import { expect, onTestFinished, test, vi } from 'vitest';
import type { ServiceReply } from '../../../api/client/serviceReply';
import { putVideoStationSystemEthernet } from '../../../api/endpoints/videoStation';
import { NetworkPortMode } from '../../../foundation/enums/consoleSettings';
import { DhcpMode } from '../../../foundation/enums/ports';
import { applyNetwork } from './applyNetwork';

vi.mock('../../../api/endpoints/videoStation');

test('a console that says no more than yes has taken the port that was applied, and not the other', async () => {
  // After a success applyNetwork pauses for 2000 ms. Fake timers let the test run through that
  // pause at once, and they must be in place before the call.
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  vi.mocked(putVideoStationSystemEthernet).mockResolvedValue({ code: 0, message: '', data: {} } as ServiceReply);
  const [one, two] = [0, 1].map((index) => ({
    index,
    dhcp: DhcpMode.static,
    ip: `10.0.${index}.5`,
    netmask: '255.255.255.0',
    gateway: `10.0.${index}.1`,
  }));
  if (!one || !two) expect.unreachable();
  const onApplied = vi.fn();
  const mode = NetworkPortMode.independent;
  const result = applyNetwork({ mode, infos: [one, two] }, 1, onApplied);
  await vi.runAllTimersAsync();
  expect(await result).toBe('applied');
  expect(onApplied).toHaveBeenCalledExactlyOnceWith({ mode, infos: [two] });
});
