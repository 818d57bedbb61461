import { create } from 'zustand';
import { isEqual } from '../../../common/isEqual';
import type { ProjectRecord } from '../../foundation/types/device';
import type { Failure } from '../client/serviceReply';

/** How far the console has come with a device of the open project. */
export type DeviceReadiness =
  /** The device's turn has not come, or it is offline or in a state in which it gives no data. */
  | { stage: 'waiting' }
  | { stage: 'loading'; percent: number }
  /** The device has refused the stored account. */
  | { stage: 'needsLogin' }
  /** The device's data could not be read. The console tries again by itself. */
  | { stage: 'failed'; failure: Failure }
  /** A device that is silent has given all its data before, and now leaves the console without answers. */
  | { stage: 'ready'; isSilent?: true };

export interface ProjectDeviceState {
  projectList: readonly ProjectRecord[];
  /** The open project. Its devices are `deviceList` of the device list store. */
  project: ProjectRecord | undefined;
  /** How far the console has come with each device, by serial number. A device without an entry is waiting. */
  readiness: Readonly<Record<string, DeviceReadiness | undefined>>;
  /** Why the project's own data, such as its screens, is not up to date. The console tries again by itself. */
  projectFailure: Failure | undefined;
  /** Whether the device service says that its devices are simulated. */
  isSimulated: boolean;
}

export const useProjectDeviceStore = create<ProjectDeviceState>(() => ({
  projectList: [],
  project: undefined,
  readiness: {},
  projectFailure: undefined,
  isSimulated: false,
}));

/** Gives what the operator is told of a device's data. A silent device is told apart from one that refuses. */
export const toShownStage = (
  readiness: DeviceReadiness | undefined,
): DeviceReadiness['stage'] | 'silent' | undefined =>
  (readiness?.stage === 'ready' && readiness.isSilent) ||
  (readiness?.stage === 'failed' && readiness.failure.isUnanswered)
    ? 'silent'
    : readiness?.stage;

/** Notes whether a device that was loaded still answers. */
export function noteAnswers(sn: string, isSilent: boolean): void {
  if (useProjectDeviceStore.getState().readiness[sn]?.stage !== 'ready') return;
  setDeviceReadiness(sn, isSilent ? { stage: 'ready', isSilent } : { stage: 'ready' });
}

/** Notes how far the console has come with a device. Without a value the device is waiting again. */
export function setDeviceReadiness(sn: string, value: DeviceReadiness | undefined): void {
  const { [sn]: old, ...others } = useProjectDeviceStore.getState().readiness;
  if (!isEqual(old, value)) useProjectDeviceStore.setState({ readiness: value ? { ...others, [sn]: value } : others });
}
