/*
 * Simulates the companion plug-in of a device: starting, stopping, upgrading it and cancelling an
 * upgrade. `device.plugin` holds a status and at most a moment at which a start or an upgrade
 * began to count, and `readPlugin` derives the visible state from these and the clock. Timers only
 * send reports and tidy up. Since replacing `device.plugin` drops the moments, a timer compares
 * the moment it knows with the stored one, and so notices that its work was stopped or replaced.
 */
import type { PLUGIN_ENDPOINTS } from '../../../web/veskos/api/contract/nodes/plugins';
import { PluginKind, PluginPowerOption, PluginState } from '../../../web/veskos/foundation/enums/plugins';
import { DeviceReportTag } from '../../../web/veskos/foundation/enums/reportTags';
import type { PluginDetails } from '../../../web/veskos/foundation/types/deviceMaintenance';
import { requireWritable } from '../deviceStatus';
import type { Handlers } from '../handler';
import { refuse } from '../Refusal';
import type { DeviceState } from '../state';
import type { Step } from '../transact';
import { findAssessPlugin } from './assessPlugin';
import { readUpload } from './readUpload';
import { tellProgress } from './tellProgress';

/**
 * The kind is left out because `toDetails` adds it, the same one for every plug-in.
 */
type Plugin = Omit<PluginDetails['plugins'][number], 'type'>;

/** The states in which a failed upgrade can end. */
export const PLUGIN_FAULTS = [
  PluginState.unSupport,
  PluginState.damage,
  PluginState.absent,
  PluginState.insufficientSpace,
  PluginState.decompressionFailed,
  PluginState.closeFailed,
  PluginState.startFailed,
] as const;

/**
 * Until this time has passed, a started plug-in still reads as `exit`.
 */
const PLUGIN_START_MS = 2000;
/**
 * With 10,000 ms, one percent of progress takes 100 ms.
 */
const PLUGIN_UPGRADE_MS = 10_000;
/** How long it takes until a package turns out not to fit. */
const FAULT_AFTER_MS = 4000;
/** The progress from which on the old plug-in is overwritten, so that nothing can be stopped. */
const UNSTOPPABLE_RATE = 40;

export const pluginHandlers: Handlers<typeof PLUGIN_ENDPOINTS> = {
  'GET node/assess-plugin': ({ device, machine }) => findAssessPlugin(device, machine.files),

  'GET plugin/details': (step) => toDetails(readPlugin(step, step.device)),

  'POST vexhub/plugin/power'(step) {
    // One device that cannot be switched does not stop the others. It is only listed in the
    // answer.
    const failSNList: string[] = [];
    for (const { sn, option } of step.body.options) {
      const device = Object.values(step.state.devices).find(({ baseInfo }) => baseInfo.sn === sn);
      // A serial number without a device counts as failed too. So does a plug-in in any state but
      // `start` or `exit`, for example during an upgrade.
      if (
        !device?.baseInfo.online ||
        ![PluginState.start, PluginState.exit].includes(readPlugin(step, device).status)
      ) {
        failSNList.push(sn);
        continue;
      }
      if (option === PluginPowerOption.start) startPlugin(step, device);
      else {
        // Replacing the whole object also drops `runsFromMs`, so that the timer of a start still
        // under way does not report a running plug-in.
        device.plugin = { status: PluginState.exit };
        reportPlugin(step, device);
      }
    }
    return { failSNList };
  },

  'POST vexhub/plugin/upgrade'(step) {
    for (const { sn } of readUpload(step.form).targets) upgradePlugin(step, requireWritable(step.getDevice(sn)));
  },

  // While the package is still on its way there is nothing to stop here. The caller then aborts the upload.
  'POST plugin/upgrade/cancel'(step) {
    const { device } = step;
    const { rate } = readPlugin(step, device);
    // `readPlugin` gives a rate only while an upgrade runs.
    if (rate === undefined) return;
    if (rate >= UNSTOPPABLE_RATE) refuse('the upgrade can no longer be cancelled');
    // The stored status is still the one from before the upgrade, as `upgrade` itself is never
    // stored. Leaving out the start time is what ends the upgrade and silences its timers.
    device.plugin = { status: device.plugin.status };
    reportPlugin(step, device, { status: PluginState.cancel });
  },
};

/** Starts the plug-in. The device answers at once, and tells later whether it runs. */
function startPlugin(step: Step, device: DeviceState): void {
  // During the delay of a start this still reads `exit`, so a second request begins the wait anew
  // and the first timer stays silent.
  if (readPlugin(step, device).status === PluginState.start) return;
  const { sn } = device.baseInfo;
  const runsFromMs = step.machine.now() + PLUGIN_START_MS;
  // Other faults are left in place for the next upgrade.
  const hasFault = device.pluginFault === PluginState.startFailed;
  device.plugin = hasFault ? { status: PluginState.exit } : { status: PluginState.start, runsFromMs };
  // The fault strikes once. The next start succeeds.
  if (hasFault) device.pluginFault = undefined;
  step.later(PLUGIN_START_MS, (then) => {
    const started = then.getDevice(sn);
    if (hasFault) reportPlugin(then, started, { status: PluginState.startFailed });
    // The state is named, because a timer may ring a moment before its time.
    else if (started.plugin.runsFromMs === runsFromMs) reportPlugin(then, started, { status: PluginState.start });
  });
}

/**
 * Begins an upgrade with up to three strands: progress, an optional fault after 4 seconds and the
 * success after 10. Each checks that this same upgrade still runs.
 */
function upgradePlugin(step: Step, device: DeviceState): void {
  const { sn } = device.baseInfo;
  // Read before the state is replaced. An upgrade whose time is up reads as `exit` here, so it
  // does not block a new one.
  const { status } = readPlugin(step, device);
  if (status === PluginState.unSupport) refuse(`${sn} runs no plug-ins`);
  if (status === PluginState.upgrade) refuse(`the plug-in of ${sn} is being upgraded`);

  const upgradeStartedAtMs = step.machine.now();
  // The start time doubles as the mark of this upgrade. A cancelled, failed or newer one no longer
  // matches.
  const isStillRunning = ({ plugin }: DeviceState) => plugin.upgradeStartedAtMs === upgradeStartedAtMs;
  device.plugin = { status, upgradeStartedAtMs };
  tellProgress(step, device, PLUGIN_UPGRADE_MS, (then, working) => {
    if (isStillRunning(working)) reportPlugin(then, working);
  });
  const { pluginFault } = device;
  // Cleared at the start, so the fault is used up even when the upgrade is cancelled before it
  // strikes.
  device.pluginFault = undefined;
  if (pluginFault) {
    step.later(FAULT_AFTER_MS, (then) => {
      const failed = then.getDevice(sn);
      if (!isStillRunning(failed)) return;
      // Goes back to the status from before the upgrade. The success timer then finds no matching
      // start time and does nothing.
      failed.plugin = { status };
      reportPlugin(then, failed, { status: pluginFault });
    });
  }
  step.later(PLUGIN_UPGRADE_MS, (then) => {
    const upgraded = then.getDevice(sn);
    if (!isStillRunning(upgraded)) return;
    // An upgraded plug-in does not run by itself. It has to be started.
    upgraded.plugin = { status: PluginState.exit };
    reportPlugin(then, upgraded, { status: PluginState.success, rate: 100 });
  });
}

/** Works the state out from the time, so that an upgrade also ends when the simulator was stopped during it. */
function readPlugin(
  { machine }: Step,
  { plugin: { status, upgradeStartedAtMs, runsFromMs = 0 } }: DeviceState,
): Plugin {
  // Without `runsFromMs` the default of 0 lies in the past, so the stored status counts at once.
  if (upgradeStartedAtMs === undefined) return { status: machine.now() < runsFromMs ? PluginState.exit : status };
  // Rounded down: 3,990 ms give 39, which can still be cancelled, and 4,000 ms give 40, which
  // cannot.
  const rate = Math.floor((100 * (machine.now() - upgradeStartedAtMs)) / PLUGIN_UPGRADE_MS);
  return rate < 100 ? { status: PluginState.upgrade, rate } : { status: PluginState.exit };
}

const toDetails = (plugin: Plugin): PluginDetails => ({ plugins: [{ type: PluginKind.companion, ...plugin }] });

/**
 * Without a third argument the current state is told. Outcomes such as `cancel` or `success` are
 * passed in, because they are reported once and not stored.
 */
function reportPlugin(step: Step, device: DeviceState, plugin = readPlugin(step, device)): void {
  step.report(device, DeviceReportTag.companionPluginTag, toDetails(plugin));
}
