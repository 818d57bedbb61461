/*
 * Joins what the stores know of one device into its condition, the text for it and a percent. The
 * base info, the load stage and the service connection decide the condition; the progress comes
 * from separate hooks, one for each kind of long work. Those hooks check the device's own status
 * before they pass on a number, because progress and status are stored apart and need not change
 * together. `useDeviceActivity` then picks the number that fits the condition.
 */
import { useStore } from 'zustand';
import { useDeviceDataStore } from '../../../api/stores/deviceData';
import { useDeviceMaintainStore } from '../../../api/stores/deviceMaintain';
import { toShownStage, useProjectDeviceStore } from '../../../api/stores/projectDevices';
import { serviceConnectionAtom } from '../../../api/stores/serviceConnection';
import { isRunningTask } from '../../../api/stores/tasks/keepRunningTasks';
import { DeviceBusinessState } from '../../../foundation/enums/device';
import { DeviceOperateType, TransferStatus, TransferType } from '../../../foundation/enums/tasks';
import { DeviceStoreKey } from '../../../foundation/stores/deviceStoreKey';
import { useAtomValue } from '../../../foundation/stores/useAtomValue';
import { useDeviceValue } from '../../../foundation/stores/useDeviceValue';
import { describeCondition, getDeviceCondition } from './deviceCondition';

export const useIsConnected = () => useAtomValue(serviceConnectionAtom).state === 'connected';

/**
 * Subscribes to the shown stage and not to the whole readiness, so a load that merely counts up
 * does not render the caller again.
 */
export function useDeviceCondition(sn: string) {
  const stage = useProjectDeviceStore(({ readiness }) => toShownStage(readiness[sn]));
  const isConnected = useIsConnected();
  return useDeviceValue(sn, DeviceStoreKey.baseInfo, (device) => getDeviceCondition(device, stage, isConnected));
}

/** Gives the condition in full: its text, and how far a load or a long operation has come. */
export function useDeviceActivity(sn: string) {
  const condition = useDeviceCondition(sn);
  const textId = useDeviceValue(sn, DeviceStoreKey.baseInfo, (device) => describeCondition(condition, device));
  // The percent is read during loading alone; in any other stage the selector gives undefined and
  // causes no render.
  const loadedPercent = useProjectDeviceStore(({ readiness: { [sn]: own } }) =>
    own?.stage === 'loading' ? own.percent : undefined,
  );
  const upgradedPercent = useUpgradePercent(sn);
  const importedPercent = useImportPercent(sn);
  const switchedPercent = useLayerModePercent(sn);
  const exportedPercent = useLogExportPercent(sn);
  // Each of the four answers only under its own device status, so they do not compete. `??` keeps
  // a percent of 0, which `||` would skip.
  const workPercent = upgradedPercent ?? importedPercent ?? switchedPercent ?? exportedPercent;
  // The condition has the last word: a device that goes offline at 40 percent shows no percent,
  // even if its last status still names the work.
  const percent = condition === 'loading' ? loadedPercent : condition === 'busy' ? workPercent : undefined;
  // A switch at 100 whose status has not yet ended is taken as a restart, so the text changes
  // while the percent stays at 100.
  const isRestarting = condition === 'busy' && switchedPercent === 100;
  return { condition, textId: isRestarting ? 'device-info-restart-loading' : textId, percent } as const;
}

/** Gives the progress of a device that changes its layer specification. */
export function useLayerModePercent(sn: string): number | undefined {
  // The rate alone does not tell whether a switch is going on, as it may outlast the work. The
  // status decides whether it counts.
  const isSwitching = useDeviceValue(
    sn,
    DeviceStoreKey.baseInfo,
    (device) => device?.status === DeviceBusinessState.layerModeSwitch,
  );
  const rate = useDeviceValue(sn, DeviceStoreKey.layerModeProgress, (progress) => progress?.rate);
  return isSwitching ? rate : undefined;
}

/** Gives the progress of an upgrade. A device tells it in two ways, and either may be behind. */
export function useUpgradePercent(sn: string): number | undefined {
  const { underUpgrade } = DeviceBusinessState;
  const isUpgrading = useDeviceValue(sn, DeviceStoreKey.baseInfo, (device) => device?.status === underUpgrade);
  const ofBlockState = useDeviceValue(sn, DeviceStoreKey.blockStateInfo, (block) =>
    block?.deviceStatus === underUpgrade ? block.progress : undefined,
  );
  const ofTask = useTaskPercent(sn, DeviceOperateType.UPGRADE);
  // With neither source reporting there is no number to show, which differs from a known 0.
  if (!isUpgrading || (ofBlockState ?? ofTask) === undefined) return undefined;
  // The higher number wins, so a source that lags cannot pull the progress back: 40 from the block
  // state and 55 from the task give 55. A missing source counts as 0.
  return Math.max(ofBlockState ?? 0, ofTask ?? 0);
}

/** Gives the progress of a device that writes its logs, whichever console has asked for them. */
export function useLogExportPercent(sn: string): number | undefined {
  const isExporting = useDeviceValue(
    sn,
    DeviceStoreKey.baseInfo,
    (device) => device?.status === DeviceBusinessState.isInTheCompressedLog,
  );
  const percent = useTaskPercent(sn, DeviceOperateType.LOGEXPORT);
  return isExporting ? percent : undefined;
}

/**
 * Gives the rate only while a task of the given type runs, so the progress of a log export is not
 * taken for that of an upgrade, though both are kept in the same place.
 */
const useTaskPercent = (sn: string, type: DeviceOperateType) =>
  useStore(useDeviceMaintainStore, ({ upgradeProgress: { [sn]: task } }) =>
    isRunningTask(task, type) ? task.rate : undefined,
  );

/**
 * Gives the progress of the import of a project file, whichever console does it. It is known for the device on display.
 */
function useImportPercent(sn: string): number | undefined {
  const isImporting = useDeviceValue(
    sn,
    DeviceStoreKey.baseInfo,
    (device) => device?.status === DeviceBusinessState.inTheProjectFileApplication,
  );
  const percent = useDeviceDataStore(({ deviceProjectImportProgressInfo: imports }) => {
    const own = imports.find((progress) => progress.sn === sn);
    return own?.type === TransferType.import && own.state === TransferStatus.ongoing ? own.percent : undefined;
  });
  // Rounds down, so 99.6 shows as 99 and 100 appears only when it is reached.
  return isImporting && percent !== undefined ? Math.floor(percent) : undefined;
}
