import type { ProjectRecord } from '../../../web/veskos/foundation/types/device';
import { reportBaseInfo } from '../deviceStatus';
import { refuse } from '../Refusal';
import { requireFreeName } from '../requireFreeName';
import type { ServiceState } from '../state';
import type { Step } from '../transact';
import { getProject, listProjectDevices } from './lookups';
import type { Project } from './sections';

export const listProjects = (state: ServiceState): ProjectRecord[] =>
  state.projects.map(({ identify, name }) => ({
    identify,
    name,
    snList: listProjectDevices(state, identify).map(({ baseInfo }) => baseInfo.sn),
  }));

/** Saves a project. Its devices leave the project that they were in. Gives its `identify`. */
export function saveProject(step: Step, { identify, name, snList }: ProjectRecord): string {
  const { state } = step;
  const others = state.projects.filter((other) => other.identify !== identify);
  requireFreeName(
    name,
    others.map((other) => other.name),
  );
  const project = identify ? getProject(state, identify) : addProject(state);
  project.name = name;

  const touched = new Set([...listProjectDevices(state, project.identify), ...snList.map(step.getDevice)]);
  for (const { baseInfo } of touched) {
    baseInfo.projectInfo.identify = snList.includes(baseInfo.sn) ? project.identify : '';
  }
  for (const device of touched) {
    requireWholeScreens(step, device.baseInfo.sn);
    reportBaseInfo(step, device);
  }
  return project.identify;
}

/** Adds a project. None is ever deleted, so their count gives the next number. */
function addProject({ projects }: ServiceState): Project {
  const project = { identify: `PRJ${projects.length + 1}`, name: '' };
  projects.push(project);
  return project;
}

/** Refuses to part the devices of a screen: half a screen could be operated from neither project. */
function requireWholeScreens({ state, getDevice }: Step, sn: string): void {
  for (const { name, snList } of getDevice(sn).screenList) {
    // A virtual device that is off does not count.
    const carriers = snList.flatMap((carrier) => state.devices[carrier] ?? []);
    const projects = new Set(carriers.map(({ baseInfo }) => baseInfo.projectInfo.identify));
    if (projects.size > 1) refuse(`the devices of the screen ${name} must stay in one project`);
  }
}
