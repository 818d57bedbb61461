/*
 * Answers the requests that keep several devices in step: genlock, the shared control of a
 * project's devices, cascades and Link groups. Most handlers pass the step on to a neighbouring
 * module. The logic held here is the order of checking, storing and reporting, above all for the
 * primary devices of a project, where each entry is checked before the project is changed.
 */
import type { SYNCHRONISATION_ENDPOINTS } from '../../../web/veskos/api/contract/nodes/synchronisation';
import type { Handlers } from '../handler';
import { getInterface } from '../interfaces/lookups';
import { keep, recall } from '../keptSettings';
import { refuse } from '../Refusal';
import { describeCascade } from './cascade';
import { getGenlockStatus, readExternalGenlock, reportGenlock, setGenlock } from './genlock';
import { dissolveLinkGroup, saveLinkGroup } from './linkGroups';
import { getProject, listProjectDevices } from './lookups';
import { followsCables, readUniformControl, reportUniformControl } from './uniformControl';

export const synchronisationHandlers: Handlers<typeof SYNCHRONISATION_ENDPOINTS> = {
  'PUT node/genlock': (step) => setGenlock(step, step.device, step.body.genlock),

  'POST node/genlock/internal-frame'(step) {
    step.device.genlockInfo.genlock.frame = step.body.frame;
    reportGenlock(step, step.device);
  },

  'POST node/genlock/output'(step) {
    step.device.genlockInfo.genlockOut = step.body.enable;
    reportGenlock(step, step.device);
  },

  'GET node/genlock': ({ device }) => ({ ...device.genlockInfo, genlockStatus: getGenlockStatus(device) }),
  'GET node/ext-genlock': ({ device }) => readExternalGenlock(device),

  // The console sends this whenever its page opens, so a device that is away learns of it later.
  'PUT vexhub/project/union-switch'(step) {
    const { projectId, advanceCtrl } = step.body;
    const project = getProject(step.state, String(projectId));
    const devices = listProjectDevices(step.state, project.identify);
    for (const { modelId, enable, masterDevice } of advanceCtrl) {
      // The primary device that the cables choose may belong to another project.
      const isCabled = devices.some((device) => device.baseInfo.modelId === modelId && followsCables(device));
      // The primary device stored for this model before, or undefined if the project has none yet.
      const earlier = project.uniformControl?.advanceCtrl.find((one) => one.modelId === modelId)?.masterDevice;
      // One that has left the project since it was chosen stays until another one is.
      const isKnown =
        isCabled || masterDevice === earlier || devices.some(({ baseInfo }) => baseInfo.sn === masterDevice);
      // Entries that are switched off or name no device pass unchecked. A stranger is refused only
      // if cables do not decide, it was not stored before and no device of the project has that
      // serial number.
      if (enable && masterDevice && !isKnown) refuse(`${masterDevice} is not in the project`);
    }
    // Replaces all earlier entries, so a model left out of the request loses its own. It has to be
    // stored before the reports, which read it back from the project.
    project.uniformControl = { updateTime: step.machine.now(), advanceCtrl };
    // Goes to every online device of the project, also to those whose model has no entry in the
    // request.
    for (const device of devices) if (device.baseInfo.online) reportUniformControl(step, device);
  },

  'GET node/one-ctrl-multiple/config': (step) => readUniformControl(step, step.device),
  'GET node/one-ctrl-multiple/sync-source': recall('syncSources', { list: [] }),

  'POST node/one-ctrl-multiple/sync-source'(step) {
    // All interfaces are looked up before keep stores the list, so a refusal for one of them
    // leaves the former sources.
    for (const { interfaceId } of step.body.list) getInterface(step.device, interfaceId);
    keep('syncSources')(step);
    reportUniformControl(step, step.device);
  },

  'GET node/link/status': (step) => [describeCascade(step, step.device)],
  'PUT node/link/group': (step) => saveLinkGroup(step, step.body),
  'DELETE node/link/group': (step) => dissolveLinkGroup(step, step.body.linkId),
};
