import { useStore } from 'zustand';
import { useDeviceMaintainStore } from '../../../api/stores/deviceMaintain';
import { toShownStage, useProjectDeviceStore } from '../../../api/stores/projectDevices';
import { serviceConnectionAtom } from '../../../api/stores/serviceConnection';
import { DeviceBusinessState } from '../../../foundation/enums/device';
import { DeviceOperateResult, DeviceOperateType } from '../../../foundation/enums/tasks';
import { DeviceStoreKey } from '../../../foundation/stores/deviceStoreKey';
import { useAtomValue } from '../../../foundation/stores/useAtomValue';
import { useDeviceValue } from '../../../foundation/stores/useDeviceValue';
import { describeCondition, getDeviceCondition } from './deviceCondition';

export const useIsConnected = () => useAtomValue(serviceConnectionAtom).state === 'connected';

export function useDeviceCondition(sn: string) {
  const stage = useProjectDeviceStore(({ readiness }) => toShownStage(readiness[sn]));
  const isConnected = useIsConnected();
  return useDeviceValue(sn, DeviceStoreKey.baseInfo, (device) => getDeviceCondition(device, stage, isConnected));
}

/** The condition in full: its text, and how far a load or an upgrade has come. */
export function useDeviceActivity(sn: string) {
  const condition = useDeviceCondition(sn);
  const textId = useDeviceValue(sn, DeviceStoreKey.baseInfo, (device) => describeCondition(condition, device));
  const loadedPercent = useProjectDeviceStore(({ readiness: { [sn]: own } }) =>
    own?.stage === 'loading' ? own.percent : undefined,
  );
  const upgradedPercent = useUpgradePercent(sn);
  const percent = condition === 'loading' ? loadedPercent : condition === 'busy' ? upgradedPercent : undefined;
  return { condition, textId, percent };
}

/** A device tells its progress in two ways, and either may be behind. */
function useUpgradePercent(sn: string): number | undefined {
  const { underUpgrade } = DeviceBusinessState;
  const isUpgrading = useDeviceValue(sn, DeviceStoreKey.baseInfo, (device) => device?.status === underUpgrade);
  const ofBlockState = useDeviceValue(sn, DeviceStoreKey.blockStateInfo, (block) =>
    block?.deviceStatus === underUpgrade ? block.progress : undefined,
  );
  const ofTask = useStore(useDeviceMaintainStore, ({ upgradeProgress: { [sn]: task } }) =>
    task?.operateType === DeviceOperateType.UPGRADE && task.result === DeviceOperateResult.UPGRADING
      ? task.rate
      : undefined,
  );
  if (!isUpgrading || (ofBlockState ?? ofTask) === undefined) return undefined;
  return Math.max(ofBlockState ?? 0, ofTask ?? 0);
}
