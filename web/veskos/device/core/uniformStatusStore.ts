import { create } from 'zustand';
import { isEqual } from '../../../common/isEqual';
import { useDeviceListStore } from '../../api/stores/deviceListStore';
import type { ModelId } from '../../foundation/enums/device';
import { logger } from '../../foundation/logging/logger';
import { afterBatch } from '../../foundation/stores/changeBatch';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { stopAll } from '../../foundation/utils/stopAll';
import { deviceManager } from './DeviceManager';
import { checkLinkRelations, computeLinkRelations, type DeviceUniformStatus, logLinkRelations } from './linkRelations';

export type ModelUniformStatus = DeviceUniformStatus & { modelId: ModelId };

interface UniformStatusState {
  /** How the devices of the open project are cascaded. A device that has not told it yet has no entry. */
  deviceUniformStatusData: readonly ModelUniformStatus[];
}

/** @owner stores */
export const useDeviceUniformStatusStore = create<UniformStatusState>(() => ({ deviceUniformStatusData: [] }));

/** Keeps the store in step with what the devices say of themselves. Returns a function that stops this. */
export function followUniformStatus(): () => void {
  let changedSn: string | undefined;
  function refresh(): void {
    const { deviceList } = useDeviceListStore.getState();
    const statuses = deviceList.flatMap(({ sn, modelId }) => {
      const status = deviceManager.getDeviceStoreByKey(sn, DeviceStoreKey.linkStatus);
      return status ? [{ ...status, modelId }] : [];
    });
    const relations = computeLinkRelations(statuses, deviceList);
    const sn = changedSn;
    changedSn = undefined;
    if (isEqual(useDeviceUniformStatusStore.getState().deviceUniformStatusData, relations)) return;
    useDeviceUniformStatusStore.setState({ deviceUniformStatusData: relations });
    logLinkRelations(relations, sn);
    const { errors, warnings } = checkLinkRelations(relations, deviceList);
    if (errors.length + warnings.length > 0) logger.warn('[uniformStatus] link relations', { errors, warnings });
  }

  return stopAll(
    deviceManager.watchSection(DeviceStoreKey.linkStatus, (sn) => {
      changedSn = sn;
      afterBatch(refresh);
    }),
    useDeviceListStore.subscribe(({ deviceList }, before) => {
      if (deviceList === before.deviceList) return;
      const wasOffline = (sn: string) => before.deviceList.some((old) => old.sn === sn && !old.online);
      if (deviceList.some(({ sn, online }) => online && wasOffline(sn))) {
        logger.info('设备已上线，构建精确的设备列表以刷新状态');
      }
      afterBatch(refresh);
    }),
  );
}
