/*
 * Plays a software upgrade of whole devices or of their cards alone, from reading the package to
 * the final result. startUpgrade marks each device as upgrading and schedules its progress and its
 * end, and the scheduled steps look the device up again and go on only while its upgrade is still
 * running. An upgrade of cards ends right after the installation, while a device restarts and
 * checks itself first. Whatever the outcome, endUpgrade writes the last progress and sets the
 * device free.
 */
import { DeviceBusinessState, DeviceOnlineState, ModelId } from '../../../web/veskos/foundation/enums/device';
import { DeviceReportTag } from '../../../web/veskos/foundation/enums/reportTags';
import { DeviceOperateResult, ResetOptionType } from '../../../web/veskos/foundation/enums/tasks';
import type { UpgradeProgressItem } from '../../../web/veskos/foundation/types/deviceMaintenance';
import type { Form } from '../command';
import { toDiskPath } from '../desk/diskPath';
import { requireFree, setStatus } from '../deviceStatus';
import { refuse } from '../Refusal';
import type { DeviceState } from '../state';
import type { Step } from '../transact';
import { eraseSettings } from './factoryReset';
import { getCard, isPresent } from './lookups';
import { RESTART_MS, setPresence } from './power';
import { readTargets, readUpload } from './readUpload';
import { checkCards, SELF_CHECK_MS } from './selfCheck';
import { tellProgress } from './tellProgress';
import { readUpgradePackage } from './upgradePackage';

type Scope = 'device' | 'cards';

const { UPGRADING, SUCCESS, ERROR } = DeviceOperateResult;
const { underUpgrade, businessFree, loading, deviceSelfChecking } = DeviceBusinessState;

export const UPGRADE_MS = 20_000;

/** Starts an upgrade on all devices or on none. Nothing happens before the package has been read. */
export function startUpgrade(step: Step & { form: Form }, scope: Scope): void {
  const targets = readTargets(step.form);
  const { modelId, version } = readUpgradePackage(readPackageFile(step));
  for (const { sn, slotIds: named } of targets) {
    // A refusal for a later target comes when earlier ones are already marked as upgrading. That
    // none is upgraded then depends on the changes of a refused step being dropped as a whole.
    const device = requireFree(step.getDevice(sn));
    if (device.baseInfo.modelId !== modelId) refuse(`the package is for model ${modelId}, not for ${sn}`);
    // Without named slots, all cards that are present take part. An empty list counts as named and
    // selects no card.
    const cards = named?.map((slotId) => getCard(device, { slotId })) ?? device.subcardList.filter(isPresent);
    const slotIds = cards.map(({ slotId }) => slotId);

    // Must come before tellProgress, which reports rate 0 at once: isUpgrading would still be
    // false and the first report would be left out.
    setStatus(step, device, underUpgrade);
    tellProgress(step, device, UPGRADE_MS, (then, working, rate) => {
      // Asked again at each report, so the progress falls silent once the upgrade hangs or has
      // ended early.
      if (isUpgrading(working)) setProgress(then, working, slotIds, UPGRADING, rate);
    });
    step.later(UPGRADE_MS, (then) => {
      const upgraded = then.getDevice(sn);
      if (!isUpgrading(upgraded)) return;
      // Being offline matters only at this moment: a device that was away for a while but is back
      // by now still gets its software.
      if (!upgraded.baseInfo.online) return endUpgrade(then, upgraded, ERROR);
      if (losesSettings(upgraded, version)) eraseSettings(then, sn, [ResetOptionType.ipExclude]);
      // Looked up again, so that the installation works on the record as it is after the settings
      // were erased.
      const installed = then.getDevice(sn);
      install(installed, slotIds, version, scope);
      if (scope === 'cards') return endUpgrade(then, installed, SUCCESS);
      // The rate is 100 but the result stays at upgrading, because success is told only after the
      // restart and the self-check.
      setProgress(then, installed, slotIds, UPGRADING, 100);
      restart(then, installed);
    });
  }
}

/** Whether the settings get lost: the older software of a small desk cannot read those of a newer one. */
const losesSettings = ({ baseInfo }: DeviceState, version: string) =>
  baseInfo.modelId === ModelId.OrlanMini && version.localeCompare(baseInfo.version, 'en', { numeric: true }) < 0;

/** Whether the upgrade goes on: it neither hangs nor has ended early. */
const isUpgrading = ({ baseInfo, isUpgradeStalled }: DeviceState) =>
  baseInfo.status === underUpgrade && !isUpgradeStalled;

/** Reads the progress. An upgrade that an earlier run of the simulator left unfinished has failed. */
export function readUpgradeProgress({ baseInfo, upgradeProgress }: DeviceState): UpgradeProgressItem[] {
  // A busy device may really be upgrading, so its items are returned as they are. On a free device
  // an item that still says upgrading cannot be true, since endUpgrade writes the result before it
  // frees the device. Only the answer is corrected, not the record.
  if (baseInfo.status !== businessFree) return upgradeProgress;
  return upgradeProgress.map((item) => (item.result === UPGRADING ? { ...item, result: ERROR } : item));
}

/** Makes the upgrade hang, without a word. Once it is let go, it has failed. */
export function stallUpgrade(step: Step, device: DeviceState, isStalled: boolean): void {
  device.isUpgradeStalled = isStalled;
  // The flag alone silences the scheduled steps, because isUpgrading turns false. Letting go has
  // to end the upgrade here, as the step that would have finished it may have passed already.
  if (!isStalled && device.baseInfo.status === underUpgrade) endUpgrade(step, device, ERROR);
}

/** Reads the package, which comes with the request or lies on this computer. */
function readPackageFile({ form, machine }: Step & { form: Form }): Uint8Array {
  const { packPath } = form.fields;
  // A path takes precedence over uploaded bytes.
  if (packPath !== undefined) return machine.disk.read(toDiskPath(packPath));
  // The bytes can be absent even if a file was named, and then a path is the only way left.
  return readUpload(form).file.bytes ?? refuse('the package is too large to be uploaded; give its path');
}

/** Restarts the device, whose new software checks it before it takes requests. */
function restart(step: Step, { baseInfo: { sn } }: DeviceState): void {
  // The device goes offline at once, comes back after RESTART_MS in the self-checking state, and
  // is set free by endUpgrade when the check is over.
  setPresence(step, step.getDevice(sn), DeviceOnlineState.offline, loading);
  step.later(RESTART_MS, (then) => setPresence(then, then.getDevice(sn), DeviceOnlineState.online, deviceSelfChecking));
  // Both delays count from now, so the time of the restart has to be added to that of the check.
  step.later(RESTART_MS + SELF_CHECK_MS, (then) => {
    const checked = then.getDevice(sn);
    then.report(checked, DeviceReportTag.selfCheckTag, checkCards(checked));
    endUpgrade(then, checked, SUCCESS);
  });
}

function endUpgrade(step: Step, device: DeviceState, result: DeviceOperateResult): void {
  const { upgradeProgress } = device;
  // The first progress item belongs to the device and has no slot, so it yields an empty list,
  // which flatMap drops. Slot 0 is kept, because ?? replaces only null and undefined.
  const slotIds = upgradeProgress.flatMap(({ slotId }) => slotId ?? []);
  // A failed upgrade keeps the rate it had reached, say 45, or 0 if there was no progress yet.
  setProgress(step, device, slotIds, result, result === SUCCESS ? 100 : (upgradeProgress[0]?.rate ?? 0));
  setStatus(step, device, businessFree);
}

function install({ baseInfo, subcardList }: DeviceState, slotIds: number[], version: string, scope: Scope): void {
  for (const card of subcardList) {
    // A card that is not upgraded and has no version of its own gets the device's present one.
    // With the device at 1.0 and a package 2.0 it is fixed at 1.0, which is why the device's
    // version may change only after this loop.
    card.version = slotIds.includes(card.slotId) ? version : (card.version ?? baseInfo.version);
  }
  if (scope === 'device') baseInfo.version = version;
}

function setProgress(step: Step, device: DeviceState, slotIds: number[], result: DeviceOperateResult, rate: number) {
  // The first item, without a slot, stands for the device, and one item per card follows. All
  // share the same result and rate.
  device.upgradeProgress = [{ result, rate }, ...slotIds.map((slotId) => ({ slotId, result, rate }))];
  step.report(device, DeviceReportTag.upgradeProgressTag, { list: device.upgradeProgress });
}
