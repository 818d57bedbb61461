// The one table of what the state of a device forbids. Whoever offers something asks it with the devices that this changes,
// and with no others. What stands in the way of a screen or a layer, such as a lock, is asked beside it.
import { DeviceOnlineState, RENEWING_STATES, DeviceBusinessState as State } from '../../foundation/enums/device';
import { type DeviceStateTip, getDeviceStateTip } from './deviceState';

/** What a device is at. */
type Condition = 'away' | 'renewing' | 'previewing' | 'switching' | 'working' | 'free';

/** What forbids each kind of work. In all else the device itself judges, and its answer is told. */
export const FORBIDDEN_BY = {
  /** Whatever is needed in trouble: sound, FREEZE, BLACK, PGM EDIT, SAVE, the emergency stop of relays. */
  rescue: ['away'],
  /** CUT, TAKE, MATCH, the T-bar and their settings; presets. */
  switch: ['away', 'renewing'],
  /** Layers, and what is dropped on a screen. */
  edit: ['away', 'renewing', 'previewing'],
  /** Screens, their members and outputs; canvases and cabinets. */
  layout: ['away', 'renewing'],
  /** Settings of devices, cards, connectors and screens; plans. */
  setting: ['away', 'renewing'],
  /** What a device does one at a time: upgrades, files, pictures for the gallery. */
  upkeep: ['away', 'renewing', 'previewing', 'switching', 'working'],
} as const satisfies Record<string, readonly Condition[]>;

export type Work = keyof typeof FORBIDDEN_BY;

export interface DeviceAtWork {
  online?: DeviceOnlineState;
  status?: State;
  subStatus?: readonly State[] | null;
}

const SWITCHING: readonly State[] = [State.isTake, State.isScenePresets, State.isSceneKeyFraming];
/** A failed self-check is no work, and lasts until somebody sees to the device. */
const RESTING: readonly (State | undefined)[] = [undefined, State.businessFree, State.isCPSelfCheckException];

export function conditionOf({ online, status, subStatus }: DeviceAtWork): Condition {
  if (online === DeviceOnlineState.offline) return 'away';
  if (status !== undefined && RENEWING_STATES.includes(status)) return 'renewing';
  const tasks = status === State.isBusy ? (subStatus ?? []) : [status];
  if (tasks.includes(State.isPreviewKeyFraming)) return 'previewing';
  if (tasks.some((task) => task !== undefined && SWITCHING.includes(task))) return 'switching';
  return RESTING.includes(status) ? 'free' : 'working';
}

export const isForbidden = (work: Work, device: DeviceAtWork) =>
  (FORBIDDEN_BY[work] as readonly Condition[]).includes(conditionOf(device));

/**
 * Finds the device that keeps all of these from the work, with the reason. As long as one of them can do it, nothing stands
 * in the way: the others follow when they can, and the page says which ones did not.
 */
export function findObstacle<Device extends DeviceAtWork>(work: Work, devices: readonly Device[]) {
  const [device] = devices;
  if (!device || !devices.every((one) => isForbidden(work, one))) return undefined;
  return { device, reasonId: describeState(device) };
}

/** Whether none of these devices can be prepared for the show now. */
export const hasBusyDevice = (devices: readonly DeviceAtWork[] | undefined) =>
  findObstacle('edit', devices ?? []) !== undefined;

function describeState(device: DeviceAtWork): 'del-current-device-msg' | DeviceStateTip {
  const condition = conditionOf(device);
  if (condition === 'away') return 'del-current-device-msg';
  return condition === 'previewing' ? 'keyFrame-previewing' : (getDeviceStateTip(device.status) ?? 'device-is-busy');
}
