import * as v from 'valibot';
import { sendOnce } from '../../api/changes/confirmChange';
import { describeRefusal } from '../../api/changes/tellRefusal';
import type { Failure } from '../../api/client/serviceReply';
import { KEY_TEXT, makeWhole, optional, type Shape, shapeOf } from '../../api/contract/records/shape';
import { postProjectExport } from '../../api/endpoints/projectFiles';
import { useDeviceListStore } from '../../api/stores/deviceListStore';
import { type ProjectFileContent, ProjectFileRefusal } from '../../foundation/enums/projectFiles';
import { formatMessage, type MessageId } from '../../foundation/messages/lookup';
import type { DeviceRecord } from '../../foundation/types/device';
import type { ProjectFileInfo } from '../../foundation/types/projectFile';
import { IMPORT_FAILED, IMPORT_UNANSWERED } from './importProject';

export const PROJECT_FILE_EXTENSION = 'vprj';

/** A project file that the shell has read, before anything of it is imported. */
export interface OpenedProjectFile {
  filePath: string;
  info: ProjectFileInfo;
}

const CARD = { slotId: 0, modelId: 0 };
/** The description of a project file. Its writer leaves out what is empty, like a device does. */
const PROJECT_FILE_INFO: Shape<ProjectFileInfo> = shapeOf({
  name: '',
  devices: [
    {
      sn: KEY_TEXT,
      deviceName: '',
      ip: '',
      version: '',
      port: 0,
      nodeId: 0,
      modelId: 0,
      fileType: [0 as ProjectFileContent],
      subcards: [CARD],
      virtualDeviceSubcards: optional([CARD]),
      screens: [''],
    },
  ],
});
const READ_FILE = v.object({ code: v.literal(0), data: v.object({ filePath: v.string(), jsonInfo: v.unknown() }) });

/** Reads what the shell has answered about a file. Gives nothing for a file that holds no project. */
export function readOpenedFile(answer: unknown): OpenedProjectFile | undefined {
  const { success, output } = v.safeParse(READ_FILE, answer);
  if (!success) return undefined;
  let isWhole = true;
  const info = makeWhole(PROJECT_FILE_INFO, output.data.jsonInfo, () => {
    isWhole = false;
  }) as ProjectFileInfo;
  // An import without one of the devices would break the screens that it shares with others.
  const isProject = isWhole && info.devices.length > 0 && info.devices.every(({ sn }) => sn !== '');
  return isProject ? { filePath: output.data.filePath, info } : undefined;
}

const REFUSALS: Record<ProjectFileRefusal, MessageId> = {
  [ProjectFileRefusal.unreadable]: 'project-import-file-error',
  [ProjectFileRefusal.brokenScreen]: 'project-file-broken-screen',
  [ProjectFileRefusal.otherDevice]: 'project-file-other-device',
  [ProjectFileRefusal.tooManyDevices]: 'project-file-too-many',
  [ProjectFileRefusal.notWritten]: 'project-file-not-written',
};

/** Says why a project file was not imported or exported. */
export function describeProjectRefusal(failure: Failure): string {
  if (failure === IMPORT_FAILED) return formatMessage({ id: 'project-import-failed' });
  if (failure === IMPORT_UNANSWERED) return formatMessage({ id: 'project-import-no-answer' });
  const id = REFUSALS[failure.code as ProjectFileRefusal];
  return id ? formatMessage({ id }) : describeRefusal(failure);
}

/** Writes a file with all devices of a project, which is the open one unless others are given. */
export function exportProject(
  filePath: string,
  devices: readonly Pick<DeviceRecord, 'sn'>[] = useDeviceListStore.getState().deviceList,
): Promise<Failure | undefined> {
  return sendOnce(postProjectExport({ filePath, devices: devices.map(({ sn }) => ({ sn })) }));
}
