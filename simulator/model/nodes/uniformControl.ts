/*
 * Works out which device leads the others of its model in a project, and reports it. The feature
 * text of a device decides between two ways: either the operator's stored choice counts, or the
 * cascade is followed up to its head. The answer is computed at each reading, so it follows the
 * cables without being stored.
 */
import { DeviceReportTag } from '../../../web/veskos/foundation/enums/reportTags';
import { OnOff } from '../../../web/veskos/foundation/enums/screen';
import type { OneCtrlMultiEntry } from '../../../web/veskos/foundation/types/deviceSettings';
import type { DeviceState } from '../state';
import type { Step } from '../transact';
import { readFeatures } from './description';
import { findProject, listProjectDevices } from './lookups';

/** Whether the operator chooses which device leads those of this model. */
const hasPrimaryChoice = (device: DeviceState) => readFeatures(device).includes('<SelectMasterMode Value="1"');

/** Whether a device learns from its cables which one leads. */
export const followsCables = (device: DeviceState) =>
  readFeatures(device).includes('<OneCtrlMulti Support="1"') && !hasPrimaryChoice(device);

/** Finds the device that feeds all others, which leads where nobody chooses. It may belong to another project. */
function findHead(step: Step, identify: string): string {
  // Ends the walk if the cables form a ring: with A behind B and B behind A, it stops on coming
  // back to its starting point.
  const passed = new Set<string>();
  // Any cabled device will do as a start, since the walk goes upwards from it.
  let device = listProjectDevices(step.state, identify).find((one) => one.cascade && followsCables(one));
  while (device?.cascade && !passed.has(device.baseInfo.sn)) {
    passed.add(device.baseInfo.sn);
    device = step.getDevice(device.cascade.previousSn);
  }
  // Without a cabled device the walk never starts, and the result is an empty string.
  return device?.baseInfo.sn ?? '';
}

export function readUniformControl(step: Step, device: DeviceState): OneCtrlMultiEntry[] {
  const { modelId, nodeId, projectInfo } = device.baseInfo;
  // A project without stored settings, or none at all, gives the defaults: time 0, switched off
  // and no primary device.
  const { updateTime = 0, advanceCtrl = [] } = findProject(step.state, projectInfo.identify)?.uniformControl ?? {};
  const { enable = OnOff.off, masterDevice = '' } = advanceCtrl.find((entry) => entry.modelId === modelId) ?? {};
  const isChosen = hasPrimaryChoice(device);
  // Where the cables decide, a stored primary device is ignored. The enable value still comes from
  // the project.
  const master = followsCables(device) ? findHead(step, projectInfo.identify) : masterDevice;
  return [{ modelId, nodeId, updateTime, advanceCtrl: [{ enable, master }], isSupportSelectMaster: isChosen ? 1 : 0 }];
}

export function reportUniformControl(step: Step, device: DeviceState): void {
  step.report(device, DeviceReportTag.uniformControlTag, readUniformControl(step, device));
}
