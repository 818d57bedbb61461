import { isSuccess } from '../../api/client/serviceReply';
import { getNodeUpgradeProgress } from '../../api/endpoints/nodeSettings';
import {
  changeProgress,
  getSubcardProgressKey,
  setProgress,
  useDeviceMaintainStore,
} from '../../api/stores/deviceMaintain';
import { UpgradeProgress } from '../../api/stores/taskProgress';
import { isRunningTask } from '../../api/stores/tasks/keepRunningTasks';
import { DeviceBusinessState } from '../../foundation/enums/device';
import { DeviceOperateResult, DeviceOperateType } from '../../foundation/enums/tasks';
import { DeviceStoreKey as Key } from '../../foundation/stores/deviceStoreKey';
import type { BlockStateInfo, DeviceRecord } from '../../foundation/types/device';
import type { UpgradeProgressItem } from '../../foundation/types/deviceMaintenance';
import { stopAll } from '../../foundation/utils/stopAll';
import { deviceManager, givesData } from '../core/DeviceManager';
import { loadSlots } from '../core/loadSlots';

const { UPGRADING } = DeviceOperateResult;
const { UPGRADE } = DeviceOperateType;

/** How long an upgrade may be silent before its device is asked how it stands. */
export const UPGRADE_SILENCE_MS = 31_000;

/**
 * Shows the upgrades of devices truly even when reports about them get lost. An upgrade that has begun unnoticed
 * appears as running, and the device is asked for the outcome of one that has ended unnoticed or says nothing more.
 * Returns a function that stops this.
 */
export function followUpgrades(): () => void {
  // The upgrades from before a reload of the page count too, because they may have ended during it.
  const upgrading = new Set(Object.keys(useDeviceMaintainStore.getState().upgradeProgress).filter(isShownRunning));

  function onRecord(sn: string, device: DeviceRecord | undefined): void {
    if (device?.status === DeviceBusinessState.underUpgrade) {
      if (!upgrading.has(sn) && !isShownRunning(sn)) showRunning(sn, 0);
      upgrading.add(sn);
    } else if (device && givesData(device) && upgrading.delete(sn)) {
      void loadSlots.use(() => readOutcome(device), false);
    }
  }

  return stopAll(
    askSilentUpgrades(),
    deviceManager.watchSection(Key.baseInfo, onRecord),
    deviceManager.watchSection(Key.blockStateInfo, onBlockState),
  );
}

/** Asks the devices whose upgrades are silent. Each has its own clock, which every sign of its upgrade sets back. */
function askSilentUpgrades(): () => void {
  const clocks = new Map<string, ReturnType<typeof setTimeout>>();

  function startClock(sn: string): void {
    clearTimeout(clocks.get(sn));
    clocks.set(sn, setTimeout(ask, UPGRADE_SILENCE_MS, sn));
  }

  async function ask(sn: string): Promise<void> {
    clocks.delete(sn);
    const device = deviceManager.getDeviceStoreByKey(sn, Key.baseInfo);
    if (!device || !isShownRunning(sn)) return;
    const reply = await loadSlots.use(() => getNodeUpgradeProgress({ nodeId: device.nodeId }, { sn }));
    if (!isShownRunning(sn)) return;
    const outcome = isSuccess(reply) ? reply.data : undefined;
    if (outcome?.list?.[0] && outcome.list[0].result !== UPGRADING) showOutcome(sn, outcome);
    else startClock(sn);
  }

  const stop = useDeviceMaintainStore.subscribe(({ upgradeProgress: now }, { upgradeProgress: before }) => {
    if (now === before) return;
    for (const sn of deviceManager.getDeviceSNList()) {
      if (now[sn] !== before[sn] && isShownRunning(sn)) startClock(sn);
    }
  });
  return () => {
    stop();
    for (const clock of clocks.values()) clearTimeout(clock);
  };
}

/** Shows what the device says of its last upgrade. When it knows of none, nothing is shown. */
function showOutcome(sn: string, progress: { list?: readonly UpgradeProgressItem[] }): void {
  UpgradeProgress.getInstance().applyUpgradeProgressFromProtocol({ sn }, progress);
  if (isShownRunning(sn)) hideUpgrade(sn);
}

/** Hides an upgrade whose outcome nobody tells. The cards of the device may not go on showing it either. */
function hideUpgrade(sn: string): void {
  changeProgress((draft) => {
    for (const key of Object.keys(draft)) {
      const isOfDevice = key === sn || key.startsWith(getSubcardProgressKey(sn, ''));
      if (isOfDevice && isRunningTask(draft[key], UPGRADE)) delete draft[key];
    }
  });
}

/**
 * Shows the progress that a device reports with its state. The progress reports are more exact, so this value counts
 * only until the first of them.
 */
function onBlockState(sn: string, state: BlockStateInfo | undefined): void {
  if (state?.deviceStatus !== DeviceBusinessState.underUpgrade) return;
  if (!readProgress(sn) || (isShownRunning(sn) && readProgress(sn)?.rate === 0)) showRunning(sn, state.progress ?? 0);
}

async function readOutcome({ sn, nodeId }: DeviceRecord): Promise<void> {
  if (!isShownRunning(sn)) return;
  const reply = await getNodeUpgradeProgress({ nodeId }, { sn });
  if (!isShownRunning(sn)) return;
  if (isSuccess(reply)) UpgradeProgress.getInstance().applyUpgradeProgressFromProtocol({ sn }, reply.data);
  // The outcome is still unknown, but the device is no longer upgrading. So the upgrade must not be shown as running.
  if (
    isShownRunning(sn) &&
    deviceManager.getDeviceStoreByKey(sn, Key.baseInfo)?.status !== DeviceBusinessState.underUpgrade
  ) {
    hideUpgrade(sn);
  }
}

const readProgress = (sn: string) => useDeviceMaintainStore.getState().upgradeProgress[sn];

const isShownRunning = (sn: string) => isRunningTask(readProgress(sn), UPGRADE);

function showRunning(sn: string, rate: number): void {
  changeProgress((draft) => setProgress(draft, sn, { operateType: UPGRADE, result: UPGRADING, rate }));
}
