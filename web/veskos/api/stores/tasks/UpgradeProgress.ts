import { DeviceOperateResult, DeviceOperateType } from '../../../foundation/enums/tasks';
import { reportLogger } from '../../../foundation/logging/logger';
import type { UpgradeProgressItem } from '../../../foundation/types/deviceMaintenance';
import {
  changeProgress,
  getSubcardProgressKey,
  type ProgressMap,
  type SubcardUpgradeProgress,
  setProgress,
} from '../deviceMaintain';

interface UpgradeEnd {
  draft: ProgressMap;
  subcardProgressKeyList: readonly string[];
  /** The cards whose own outcome was reported. */
  updatedSubcardKeys: Iterable<string>;
  result: DeviceOperateResult;
  rate: number;
}

const { none, UPGRADING, SUCCESS, ERROR } = DeviceOperateResult;
const { UPGRADE } = DeviceOperateType;

export const UPGRADE_FINAL_RESULTS: readonly DeviceOperateResult[] = [SUCCESS, ERROR];

const isRunning = (entry: SubcardUpgradeProgress | undefined): entry is SubcardUpgradeProgress =>
  entry?.operateType === UPGRADE && entry.result === UPGRADING;

const toProgress = (result: DeviceOperateResult, rate: number): SubcardUpgradeProgress => ({
  operateType: UPGRADE,
  result,
  rate: result === SUCCESS ? 100 : rate,
});

let instance: UpgradeProgress | undefined;

/** Follows the upgrades of devices and their cards, from pushed and from fetched progress alike. */
export class UpgradeProgress {
  static getInstance = () => (instance ??= new UpgradeProgress());

  /** The devices and cards whose progress has gone back. The log tells of it once for each. */
  private readonly rejectedKeys = new Set<string>();

  applyUpgradeProgressFromProtocol({ sn }: { sn: string }, data: { list?: readonly UpgradeProgressItem[] }): void {
    const items = Array.isArray(data.list) ? data.list.filter((item) => item && item.result !== none) : [];
    const keyOf = ({ slotId }: UpgradeProgressItem) => (slotId === undefined ? sn : getSubcardProgressKey(sn, slotId));

    changeProgress((draft) => {
      for (const item of items) this.applyItem(draft, keyOf(item), item);

      const end = items.find((item) => keyOf(item) === sn && UPGRADE_FINAL_RESULTS.includes(item.result));
      if (!end) return;
      this.finishRemainingSubcardProgress({
        draft,
        subcardProgressKeyList: Object.keys(draft).filter((key) => key.startsWith(getSubcardProgressKey(sn, ''))),
        updatedSubcardKeys: items.filter(({ result }) => UPGRADE_FINAL_RESULTS.includes(result)).map(keyOf),
        result: end.result,
        rate: end.rate ?? 0,
      });
    });
  }

  /**
   * Ends the progress of a device's remaining cards. When the device has finished, none of them may go on showing an
   * upgrade.
   */
  finishRemainingSubcardProgress({ draft, subcardProgressKeyList, updatedSubcardKeys, result, rate }: UpgradeEnd) {
    const updated = new Set(updatedSubcardKeys);
    for (const key of subcardProgressKeyList) {
      if (!updated.has(key) && isRunning(draft[key])) setProgress(draft, key, toProgress(result, rate));
    }
  }

  /** Forgets what was noted for one upgrade, once the operator leaves it. */
  exitUpgrade(): void {
    this.clearProgressRejectedNotice();
  }

  /** Lets the log tell anew when the progress of a device or card goes back, or that of any when none is named. */
  clearProgressRejectedNotice(key?: string): void {
    if (key === undefined) this.rejectedKeys.clear();
    else this.rejectedKeys.delete(key);
  }

  /**
   * Takes a reported progress. A fetched rate may be older than a pushed one, so a lower rate is passed over. Only 0,
   * the start of another upgrade, takes the bar back.
   */
  private applyItem(draft: ProgressMap, key: string, { result, rate = 0 }: UpgradeProgressItem): void {
    const shown = draft[key];
    if (result === UPGRADING && isRunning(shown) && rate > 0 && rate < shown.rate) {
      if (!this.rejectedKeys.has(key)) reportLogger.warn('[UpgradeProgress] progress went back', { key, rate });
      this.rejectedKeys.add(key);
      return;
    }
    if (result !== UPGRADING) this.clearProgressRejectedNotice(key);
    setProgress(draft, key, toProgress(result, rate));
  }
}
