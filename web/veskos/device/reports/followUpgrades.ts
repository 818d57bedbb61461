import { isSuccess } from '../../api/client/serviceReply';
import { getNodeUpgradeProgress } from '../../api/endpoints/nodeSettings';
import { changeProgress, setProgress, useDeviceMaintainStore } from '../../api/stores/deviceMaintain';
import { UpgradeProgress } from '../../api/stores/taskProgress';
import { DeviceBusinessState } from '../../foundation/enums/device';
import { DeviceOperateResult, DeviceOperateType } from '../../foundation/enums/tasks';
import { DeviceStoreKey as Key } from '../../foundation/stores/deviceStoreKey';
import type { BlockStateInfo, DeviceRecord } from '../../foundation/types/device';
import { stopAll } from '../../foundation/utils/stopAll';
import { deviceManager, givesData } from '../core/DeviceManager';
import { loadSlots } from '../core/loadSlots';

const { UPGRADING } = DeviceOperateResult;
const { UPGRADE } = DeviceOperateType;

/**
 * Shows an upgrade whose start this console has missed, and finds out how one has ended whose end it has missed. Gives
 * the function that ends it.
 */
export function followUpgrades(): () => void {
  const upgrading = new Set<string>();

  function onRecord(sn: string, device: DeviceRecord | undefined): void {
    if (device?.status === DeviceBusinessState.underUpgrade) {
      if (!upgrading.has(sn) && !isShownRunning(sn)) showRunning(sn, 0);
      upgrading.add(sn);
    } else if (device && givesData(device) && upgrading.delete(sn)) {
      void loadSlots.use(() => readOutcome(device), false);
    }
  }

  return stopAll(
    deviceManager.watchSection(Key.baseInfo, onRecord),
    deviceManager.watchSection(Key.blockStateInfo, onBlockState),
  );
}

/** The progress reports know better, so this rate counts only until the first of them. */
function onBlockState(sn: string, state: BlockStateInfo | undefined): void {
  if (state?.deviceStatus !== DeviceBusinessState.underUpgrade) return;
  if (!readProgress(sn) || (isShownRunning(sn) && readProgress(sn)?.rate === 0)) showRunning(sn, state.progress ?? 0);
}

async function readOutcome({ sn, nodeId }: DeviceRecord): Promise<void> {
  if (!isShownRunning(sn)) return;
  const reply = await getNodeUpgradeProgress({ sn }, nodeId);
  if (!isShownRunning(sn)) return;
  if (isSuccess(reply)) UpgradeProgress.getInstance().applyUpgradeProgressFromProtocol({ sn }, reply.data);
  // Nobody knows the outcome, but the upgrade is over.
  if (
    isShownRunning(sn) &&
    deviceManager.getDeviceStoreByKey(sn, Key.baseInfo)?.status !== DeviceBusinessState.underUpgrade
  ) {
    changeProgress((draft) => void delete draft[sn]);
  }
}

const readProgress = (sn: string) => useDeviceMaintainStore.getState().upgradeProgress[sn];

const isShownRunning = (sn: string) =>
  readProgress(sn)?.operateType === UPGRADE && readProgress(sn)?.result === UPGRADING;

function showRunning(sn: string, rate: number): void {
  changeProgress((draft) => setProgress(draft, sn, { operateType: UPGRADE, result: UPGRADING, rate }));
}
