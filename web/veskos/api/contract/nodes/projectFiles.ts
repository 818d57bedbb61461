import * as v from 'valibot';
import { ProjectFileContent } from '../../../foundation/enums/projectFiles';
import { type EndpointTable, ofService } from '../endpoint';
import { filledText, listOf } from '../fields';

const fileType = v.pipe(v.array(v.enum(ProjectFileContent)), v.nonEmpty());

/** The service reads and writes the file itself. Refusals carry a `ProjectFileRefusal`. */
export const PROJECT_FILE_ENDPOINTS = {
  /** The file is complete when the reply comes. */
  'POST vexhub/project/export': ofService({
    timeoutMs: 60_000,
    body: v.object({ filePath: filledText, devices: v.pipe(listOf({ sn: filledText }), v.nonEmpty()) }),
  }),
  /** The reply says that the import has begun. Each device reports how it goes on, and how it ends. */
  'POST vexhub/project/import': ofService({
    timeoutMs: 60_000,
    body: v.object({
      filePath: filledText,
      devices: v.pipe(listOf({ fileSn: filledText, sn: filledText, fileType }), v.nonEmpty()),
    }),
    isDestructive: true,
  }),
} satisfies EndpointTable;
