import type { Tone } from '../../../../kit/controls/smallControls';
import type { toShownStage } from '../../../api/stores/projectDevices';
import { isDeviceStatusBusy } from '../../../api/stores/tasks/busyStates';
import { getDeviceStateTip } from '../../../device/capabilities/deviceState';
import { DEVICE_BLOCKING_STATES, DeviceBusinessState, DeviceOnlineState } from '../../../foundation/enums/device';
import type { MessageId } from '../../../foundation/messages/lookup';
import type { DeviceRecord } from '../../../foundation/types/device';

/** The word for each condition. */
export const CONDITION_TEXTS = {
  unknown: 'device-state-unknown',
  offline: 'offline',
  invalid: 'device-state-invalid',
  busy: 'device-state-busy',
  needsLogin: 'device-home-needs-login',
  failed: 'device-home-not-loaded-short',
  silent: 'device-state-silent',
  waiting: 'device-home-waiting',
  loading: 'device-home-loading',
  online: 'device-state-online',
} satisfies Record<string, MessageId>;

export type DeviceCondition = keyof typeof CONDITION_TEXTS;

/** The colour of each condition. Amber is for trouble, so a device at work is not amber. */
export const CONDITION_TONES: Readonly<Record<DeviceCondition, Tone>> = {
  unknown: 'quiet',
  offline: 'quiet',
  invalid: 'error',
  busy: 'active',
  needsLogin: 'attention',
  failed: 'error',
  silent: 'error',
  waiting: 'active',
  loading: 'active',
  online: 'good',
};

type Device = Pick<DeviceRecord, 'online' | 'status' | 'subStatus'>;

/**
 * Gives the one condition of a device that the operator must know first. Without the service nothing is known, whatever
 * was reported last.
 */
export function getDeviceCondition(
  device: Device | undefined,
  stage: ReturnType<typeof toShownStage>,
  isConnected: boolean,
): DeviceCondition {
  if (!device || !isConnected) return 'unknown';
  if (device.online === DeviceOnlineState.offline) return 'offline';
  if (device.status === DeviceBusinessState.invalidState) return 'invalid';
  // A blocked device is not loaded, so it must not seem to be waiting.
  if (DEVICE_BLOCKING_STATES.includes(device.status)) return 'busy';
  if (stage !== 'ready') return stage ?? 'waiting';
  return isDeviceStatusBusy(device) ? 'busy' : 'online';
}

/** The short texts for states whose usual tips are too long to stand beside a progress bar. */
const SHORT_TIPS: Readonly<Partial<Record<DeviceBusinessState, MessageId>>> = {
  [DeviceBusinessState.underUpgrade]: 'device-upgrading',
  [DeviceBusinessState.isInTheCompressedLog]: 'log-exporting',
};

/** Puts a condition into words. Of a busy device it names the work, where there is a text for it. */
export function describeCondition(condition: DeviceCondition, device: Device | undefined): MessageId {
  if (condition !== 'busy' || !device) return CONDITION_TEXTS[condition];
  const states = device.status === DeviceBusinessState.isBusy ? device.subStatus : [device.status];
  return SHORT_TIPS[device.status] ?? states.map(getDeviceStateTip).find(Boolean) ?? CONDITION_TEXTS.busy;
}
