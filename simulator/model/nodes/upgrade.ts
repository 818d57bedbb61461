import { DeviceBusinessState } from '../../../web/veskos/foundation/enums/device';
import { DeviceReportTag } from '../../../web/veskos/foundation/enums/reportTags';
import { DeviceOperateResult } from '../../../web/veskos/foundation/enums/tasks';
import type { UpgradeProgressItem } from '../../../web/veskos/foundation/types/deviceMaintenance';
import type { Form } from '../command';
import { workFor } from '../deviceStatus';
import type { DeviceState } from '../state';
import type { Step } from '../transact';
import { getCard, isPresent } from './lookups';
import { readUpload } from './readUpload';
import { tellProgress } from './tellProgress';

type Scope = 'device' | 'cards';

const { UPGRADING, SUCCESS, ERROR } = DeviceOperateResult;

export const UPGRADE_MS = 20_000;

const VERSION_IN_NAME = /V\d+(\.\d+)+/i;

/** The version is the one in the package's name, else the next one. All the devices start, or none. */
export function startUpgrade(step: Step & { form: Form }, scope: Scope): void {
  const { targets, file } = readUpload(step.form);
  for (const { sn, slotIds: named } of targets) {
    const device = step.getDevice(sn);
    const cards = named?.map((slotId) => getCard(device, { slotId })) ?? device.subcardList.filter(isPresent);
    const slotIds = cards.map(({ slotId }) => slotId);
    const version = VERSION_IN_NAME.exec(file.name)?.[0].toUpperCase() ?? nextVersion(device.baseInfo.version);

    workFor(step, device, DeviceBusinessState.underUpgrade, UPGRADE_MS, (then, upgraded) => {
      if (!upgraded.baseInfo.online) return setProgress(then, upgraded, slotIds, ERROR, readRate(upgraded));
      install(upgraded, slotIds, version, scope);
      setProgress(then, upgraded, slotIds, SUCCESS, 100);
    });
    tellProgress(step, device, UPGRADE_MS, (then, working, rate) =>
      setProgress(then, working, slotIds, UPGRADING, rate),
    );
  }
}

/** An upgrade that an earlier run of the simulator left unfinished has failed. */
export function readUpgradeProgress({ baseInfo, upgradeProgress }: DeviceState): UpgradeProgressItem[] {
  if (baseInfo.status === DeviceBusinessState.underUpgrade) return upgradeProgress;
  return upgradeProgress.map((item) => (item.result === UPGRADING ? { ...item, result: ERROR } : item));
}

const readRate = ({ upgradeProgress }: DeviceState) => upgradeProgress[0]?.rate ?? 0;

const nextVersion = (version: string) => version.replace(/\d+$/, (last) => String(Number(last) + 1));

function install({ baseInfo, subcardList }: DeviceState, slotIds: number[], version: string, scope: Scope): void {
  for (const card of subcardList) {
    card.version = slotIds.includes(card.slotId) ? version : (card.version ?? baseInfo.version);
  }
  if (scope === 'device') baseInfo.version = version;
}

function setProgress(step: Step, device: DeviceState, slotIds: number[], result: DeviceOperateResult, rate: number) {
  device.upgradeProgress = [{ result, rate }, ...slotIds.map((slotId) => ({ slotId, result, rate }))];
  step.report(device, DeviceReportTag.upgradeProgressTag, { list: device.upgradeProgress });
}
