import { isDeviceStatusBusy } from '../../api/stores/tasks/busyStates';
import { findObstacle } from '../../device/capabilities/obstacles';
import { DeviceOnlineState } from '../../foundation/enums/device';
import { TransferStatus, TransferType } from '../../foundation/enums/tasks';
import type { MessageId } from '../../foundation/messages/lookup';
import type { DeviceRecord } from '../../foundation/types/device';
import type { PictureProgress } from '../../foundation/types/picture';

export const isImportingPictures = (progress: PictureProgress | undefined) =>
  progress?.type === TransferType.import && progress.status === TransferStatus.ongoing;

/** Why a device's sources cannot be used now. */
export function findLibraryObstacle(device: DeviceRecord | undefined, isImporting: boolean): MessageId | undefined {
  if (device?.online !== DeviceOnlineState.online) return 'device-home-offline';
  // While pictures are imported the device must also say that it is busy: a progress whose end was never reported must
  // not hold a device that is free again.
  if (isImporting && isDeviceStatusBusy(device)) return 'device-import-tip';
  return findObstacle('edit', [device])?.reasonId;
}
