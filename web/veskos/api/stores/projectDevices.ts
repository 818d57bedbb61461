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
  | { stage: 'ready' };

export interface ProjectDeviceState {
  projectList: readonly ProjectRecord[];
  /** The open project. Its devices are `deviceList` of the device list store. */
  project: ProjectRecord | undefined;
  /** How far the console has come with each device, by serial number. A device without an entry is waiting. */
  readiness: Readonly<Record<string, DeviceReadiness | undefined>>;
  /** Why the project's own data, such as its screens, is not up to date. The console tries again by itself. */
  projectFailure: Failure | undefined;
  /** The device service says that its devices are simulated. */
  isSimulated: boolean;
}

export const useProjectDeviceStore = create<ProjectDeviceState>(() => ({
  projectList: [],
  project: undefined,
  readiness: {},
  projectFailure: undefined,
  isSimulated: false,
}));

/** Notes how far the console has come with a device. Without a value the device is waiting again. */
export function setDeviceReadiness(sn: string, value: DeviceReadiness | undefined): void {
  const { [sn]: old, ...others } = useProjectDeviceStore.getState().readiness;
  if (!isEqual(old, value)) useProjectDeviceStore.setState({ readiness: value ? { ...others, [sn]: value } : others });
}
