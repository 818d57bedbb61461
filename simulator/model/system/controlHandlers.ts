/*
 * Reads and changes settings that hold for a whole device, such as the switch effect, the source
 * backup and genlock. Short changes are made here and then reported, while larger ones are handed
 * to functions that get the whole step.
 */
import type { SYSTEM_CONTROL_ENDPOINTS } from '../../../web/veskos/api/contract/system/control';
import { DeviceReportTag } from '../../../web/veskos/foundation/enums/reportTags';
import { reportBaseInfo } from '../deviceStatus';
import type { Handlers } from '../handler';
import { reportInterfaces } from '../interfaces/reportInterfaces';
import { setGenlock } from '../nodes/genlock';
import { saveSourceBackup } from './saveSourceBackup';

export const controlHandlers: Handlers<typeof SYSTEM_CONTROL_ENDPOINTS> = {
  'GET system/ctrl/preset-switch-effect': ({ device }) => device.switchEffectInfo,

  'PUT system/ctrl/preset-switch-effect'({ device, body: { type, time }, report }) {
    // Only these two fields are picked, so anything else in the body stays out of the state and of
    // the report.
    device.switchEffectInfo = { type, time };
    report(device, DeviceReportTag.switchEffectTag, { presetEffect: device.switchEffectInfo });
  },

  'GET system/ctrl/source-backup': ({ device: { sourceBackup } }) => ({ sourceBackup }),
  'PUT system/ctrl/source-backup': (step) => saveSourceBackup(step, step.device, step.body.sourceBackup),

  'PUT system/ctrl/genlock': (step) => setGenlock(step, step.device, step.body.genlock),

  'PUT system/ctrl/dynamic-rang-conversion'(step) {
    // The setting is part of the base info, so it is reported with that and has no tag of its own.
    step.device.baseInfo.dynamicRangConversion = { enable: step.body.dynamicRangConversion.enable };
    reportBaseInfo(step, step.device);
  },

  /** The inputs look for their signals anew, and find them as they were. */
  'POST system/ctrl/interface-source-reset': (step) => reportInterfaces(step, step.device),
};
