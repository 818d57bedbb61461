import * as v from 'valibot';
import { describeRefusal } from '../../api/changes/tellRefusal';
import { type Failure, isSuccess } from '../../api/client/serviceReply';
import { postProjectExport } from '../../api/endpoints/projectFiles';
import { useDeviceListStore } from '../../api/stores/deviceListStore';
import { ProjectFileContent, ProjectFileRefusal } from '../../foundation/enums/projectFiles';
import { formatMessage, type MessageId } from '../../foundation/messages/lookup';
import type { ProjectFileInfo } from '../../foundation/types/projectFile';
import { IMPORT_FAILED, IMPORT_UNANSWERED } from './importProject';

export const PROJECT_FILE_EXTENSION = 'vprj';

/** A project file that the shell has read, before anything of it is imported. */
export interface OpenedProjectFile {
  filePath: string;
  info: ProjectFileInfo;
}

const number = v.number();
const text = v.string();
const cards = v.array(v.object({ slotId: number, modelId: number }));
const projectInfo = v.object({
  name: text,
  devices: v.pipe(
    v.array(
      v.object({
        sn: v.pipe(text, v.nonEmpty()),
        ...{ deviceName: text, ip: text, version: text, port: number, nodeId: number, modelId: number },
        fileType: v.array(v.enum(ProjectFileContent)),
        subcards: cards,
        virtualDeviceSubcards: v.optional(cards),
        screens: v.array(text),
      }),
    ),
    v.nonEmpty(),
  ),
});

/** Reads what the shell has answered about a file. Gives nothing for a file that holds no project. */
export function readOpenedFile(answer: unknown): OpenedProjectFile | undefined {
  const schema = v.object({ code: v.literal(0), data: v.object({ filePath: text, jsonInfo: projectInfo }) });
  const { success, output } = v.safeParse(schema, answer);
  return success ? { filePath: output.data.filePath, info: output.data.jsonInfo } : undefined;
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

/** Writes a file with all devices of the open project. */
export async function exportProject(filePath: string): Promise<Failure | undefined> {
  const devices = useDeviceListStore.getState().deviceList.map(({ sn }) => ({ sn }));
  const reply = await postProjectExport({ filePath, devices });
  return isSuccess(reply) ? undefined : reply;
}
