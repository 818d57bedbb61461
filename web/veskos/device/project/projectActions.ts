import { createQueue } from '../../../common/createQueue';
import { isEqual } from '../../../common/isEqual';
import { confirmChange } from '../../api/changes/confirmChange';
import { createOnce } from '../../api/changes/createOnce';
import { type Failure, failedReply } from '../../api/client/serviceReply';
import { putProject } from '../../api/endpoints/deviceList';
import { useProjectDeviceStore } from '../../api/stores/projectDevices';
import { lasting } from '../../api/stores/terms';
import { pageStorage } from '../../foundation/storage/pageStorage';
import type { ProjectRecord } from '../../foundation/types/device';
import { deviceManager } from '../core/DeviceManager';
import { leaveDevice } from './deviceActions';
import { findDevices } from './findDevices';
import { changeDevicesAtOnce } from './followDeviceLists';
import { clearProjectData, reloadProjectData } from './projectLoads';

export { findDevices };

/**
 * The storage key of the project that was open last. The stored text is empty after the operator has closed the
 * project.
 */
const LAST_PROJECT_KEY = 'vesko:last-project';

const findProject = (wanted: string | null | undefined) =>
  useProjectDeviceStore.getState().projectList.find(({ identify }) => identify === wanted);

/** Opens a project in place of the one that is open. False when the service has no such project. */
export function openProject(identify: string): boolean {
  const project = findProject(identify);
  if (!project) return false;
  if (identify === useProjectDeviceStore.getState().project?.identify) return true;
  if (useProjectDeviceStore.getState().project) closeProject();
  setProject(project);
  reloadProjectData();
  return true;
}

/** Closes the project on this console only. The devices go on with their show. */
export function closeProject(): void {
  leaveDevice();
  setProject(undefined);
  clearProjectData();
}

/**
 * Opens the project that was open when the page was closed, or the first project on a console that has never opened
 * one. This is called at start.
 */
export function reopenProject(): void {
  const last = pageStorage.getItem(LAST_PROJECT_KEY);
  const project = last === null ? useProjectDeviceStore.getState().projectList[0] : findProject(last);
  if (project) openProject(project.identify);
}

/** Gives what the operator chooses of a project, in a fixed order. */
const pickChoice = ({ name, snList }: Pick<ProjectRecord, 'name'> & { snList: readonly string[] }) => ({
  name,
  snList: [...snList].sort(),
});

/**
 * Creates a project with these devices and opens it. A device can belong to one project only, so it leaves the one that
 * it was in.
 */
export async function createProject(name: string, snList: readonly string[]): Promise<Failure | undefined> {
  const wanted = pickChoice({ name, snList });
  const isMeant = (one: ProjectRecord) => isEqual(pickChoice(one), wanted);
  const findMade = () => useProjectDeviceStore.getState().projectList.find(isMeant);
  const send = () => putProject({ identify: '', name, snList: [...snList] });
  const isMade = () => findMade() !== undefined;
  const isSameProject = lasting();
  const { failure, answer } = await createOnce(JSON.stringify(wanted), send, findDevices, isMade);
  if (failure) return failure;
  // The operator need not wait for a slow service, and may work in another project by now.
  if (!isSameProject()) return undefined;
  const identify = answer?.identify || findMade()?.identify;
  // The service has it, but the list could not be read.
  return identify && openProject(identify) ? undefined : { ...failedReply(), isInDoubt: true };
}

export const renameProject = (name: string) => saveOpenProject((project) => ({ ...project, name }));

export const addDevicesToProject = (snList: readonly string[]) =>
  saveOpenProject((project) => ({ ...project, snList: [...new Set([...project.snList, ...snList])] }));

export const removeDevicesFromProject = (snList: readonly string[]) =>
  saveOpenProject((project) => ({ ...project, snList: project.snList.filter((sn) => !snList.includes(sn)) }));

/** The changes of project records, one after the other. Each is made on what the one before has left. */
const inTurn = createQueue();

/**
 * Changes the record of the open project. A record can only be saved as a whole, so the newest one is read first: an
 * old copy would undo what another console has changed.
 */
function saveOpenProject(change: (project: ProjectRecord) => ProjectRecord): Promise<Failure | undefined> {
  const identify = useProjectDeviceStore.getState().project?.identify;
  return inTurn(async () => {
    const failure = await findDevices();
    const project = findProject(identify);
    if (failure || !project) return failure ?? failedReply('no such project');
    const wanted = change(project);
    // It is not sent again: another console may have changed the project meanwhile.
    const isSaved = () => isEqual(pickChoice(findProject(identify) ?? project), pickChoice(wanted));
    return (await confirmChange(putProject(wanted), findDevices, isSaved)) ?? findDevices();
  });
}

function setProject(project: ProjectRecord | undefined): void {
  pageStorage.setItem(LAST_PROJECT_KEY, project?.identify ?? '');
  changeDevicesAtOnce(() => {
    deviceManager.currentProjectIdentify = project?.identify;
    useProjectDeviceStore.setState({ project });
  });
}
