import * as v from 'valibot';
import { ProjectFileContent } from '../../../foundation/enums/projectFiles';
import { type EndpointTable, ofService } from '../endpoint';
import { filledText, listOf } from '../fields';

const fileType = v.pipe(v.array(v.enum(ProjectFileContent)), v.nonEmpty());

/** The requests about project files. The service reads and writes them. Refusals carry a `ProjectFileRefusal`. */
export const PROJECT_FILE_ENDPOINTS = {
  /** Writes a project file. It is complete when the reply comes. */
  'POST vexhub/project/export': ofService({
    timeoutMs: 60_000,
    body: v.object({ filePath: filledText, devices: v.pipe(listOf({ sn: filledText }), v.nonEmpty()) }),
    isInferred: 'path',
  }),
  /** Begins an import. The reply only says that it has begun; each device reports how it goes on, and how it ends. */
  'POST vexhub/project/import': ofService({
    timeoutMs: 60_000,
    body: v.object({
      filePath: filledText,
      devices: v.pipe(listOf({ fileSn: filledText, sn: filledText, fileType }), v.nonEmpty()),
    }),
    isInferred: 'path',
  }),
} satisfies EndpointTable;
