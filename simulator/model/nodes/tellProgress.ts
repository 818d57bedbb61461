import type { DeviceState } from '../state';
import type { Step } from '../transact';

const PROGRESS_INTERVAL_MS = 500;

/** Calls `tell` with a rising rate in per cent, from 0 now until just before the end. An offline device is silent. */
export function tellProgress(
  step: Step,
  device: DeviceState,
  durationMs: number,
  tell: (step: Step, device: DeviceState, rate: number) => void,
): void {
  const { sn } = device.baseInfo;
  tell(step, device, 0);
  for (let elapsedMs = PROGRESS_INTERVAL_MS; elapsedMs < durationMs; elapsedMs += PROGRESS_INTERVAL_MS) {
    step.later(elapsedMs, (then) => {
      const working = then.getDevice(sn);
      if (working.baseInfo.online) tell(then, working, Math.floor((100 * elapsedMs) / durationMs));
    });
  }
}
