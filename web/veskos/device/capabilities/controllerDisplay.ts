import { DeviceWorkMode } from '../../foundation/enums/device';

/**
 * Whether a device works as a plain controller of its display. Its one look goes on air as it is edited, so there is
 * nothing to prepare, to copy or to switch.
 */
export const isControllerDisplayDevice = (device: { mode?: { workMode?: DeviceWorkMode } | null } | undefined) =>
  device?.mode?.workMode === DeviceWorkMode.controller;
