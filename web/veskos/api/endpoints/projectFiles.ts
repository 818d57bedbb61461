/*
 * Binds the two requests that export and import a project.
 */
import { to } from '../client/send';

export const postProjectExport = to('POST vexhub/project/export');
export const postProjectImport = to('POST vexhub/project/import');
