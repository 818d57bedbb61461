import { DeviceLogExportProgress } from '../../api/stores/taskProgress';
import { DeviceOnlineState } from '../../foundation/enums/device';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { deviceManager } from '../core/DeviceManager';

/** Ends the log exports of devices that go offline, which would else be shown as running for good. */
export const followLogExports = (): (() => void) =>
  deviceManager.watchSection(DeviceStoreKey.baseInfo, (sn, device) => {
    if (!device || device.online === DeviceOnlineState.offline) DeviceLogExportProgress.getInstance().abandon(sn);
  });
