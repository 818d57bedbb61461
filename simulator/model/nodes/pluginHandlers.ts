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

type Plugin = Omit<PluginDetails['plugins'][number], 'type'>;

const PLUGIN_UPGRADE_MS = 10_000;
/** From here on the old plug-in is being overwritten. */
const UNSTOPPABLE_RATE = 40;

export const pluginHandlers: Handlers<typeof PLUGIN_ENDPOINTS> = {
  'GET node/assess-plugin': ({ device, machine }) => findAssessPlugin(device, machine.files),

  'GET plugin/details': (step) => toDetails(readPlugin(step, step.device)),

  'POST vexhub/plugin/power'(step) {
    const failSNList: string[] = [];
    for (const { sn, option } of step.body.options) {
      const device = Object.values(step.state.devices).find(({ baseInfo }) => baseInfo.sn === sn);
      if (
        !device?.baseInfo.online ||
        ![PluginState.start, PluginState.exit].includes(readPlugin(step, device).status)
      ) {
        failSNList.push(sn);
        continue;
      }
      device.plugin = { status: option === PluginPowerOption.start ? PluginState.start : PluginState.exit };
      reportPlugin(step, device);
    }
    return { failSNList };
  },

  'POST vexhub/plugin/upgrade'(step) {
    for (const { sn } of readUpload(step.form).targets) upgradePlugin(step, requireWritable(step.getDevice(sn)));
  },

  // While the package is still on its way there is nothing to stop here, and the caller goes on to abort the upload.
  'POST plugin/upgrade/cancel'(step) {
    const { device } = step;
    const { rate } = readPlugin(step, device);
    if (rate === undefined) return;
    if (rate >= UNSTOPPABLE_RATE) refuse('the upgrade can no longer be cancelled');
    device.plugin = { status: device.plugin.status };
    reportPlugin(step, device, { status: PluginState.cancel });
  },
};

function upgradePlugin(step: Step, device: DeviceState): void {
  const { sn } = device.baseInfo;
  const { status } = readPlugin(step, device);
  if (status === PluginState.unSupport) refuse(`${sn} runs no plug-ins`);
  if (status === PluginState.upgrade) refuse(`the plug-in of ${sn} is being upgraded`);

  const upgradeStartedAtMs = step.machine.now();
  const isStillRunning = ({ plugin }: DeviceState) => plugin.upgradeStartedAtMs === upgradeStartedAtMs;
  device.plugin = { status, upgradeStartedAtMs };
  tellProgress(step, device, PLUGIN_UPGRADE_MS, (then, working) => {
    if (isStillRunning(working)) reportPlugin(then, working);
  });
  step.later(PLUGIN_UPGRADE_MS, (then) => {
    const upgraded = then.getDevice(sn);
    if (!isStillRunning(upgraded)) return;
    upgraded.plugin = { status: PluginState.exit };
    reportPlugin(then, upgraded, { status: PluginState.success, rate: 100 });
  });
}

/** Worked out from the time, so that an upgrade ends also when the simulator was stopped during it. */
function readPlugin({ machine }: Step, { plugin: { status, upgradeStartedAtMs } }: DeviceState): Plugin {
  if (upgradeStartedAtMs === undefined) return { status };
  const rate = Math.floor((100 * (machine.now() - upgradeStartedAtMs)) / PLUGIN_UPGRADE_MS);
  return rate < 100 ? { status: PluginState.upgrade, rate } : { status: PluginState.exit };
}

const toDetails = (plugin: Plugin): PluginDetails => ({ plugins: [{ type: PluginKind.companion, ...plugin }] });

function reportPlugin(step: Step, device: DeviceState, plugin = readPlugin(step, device)): void {
  step.report(device, DeviceReportTag.companionPluginTag, toDetails(plugin));
}
