import { send } from '../client/send';
import type { Body } from '../contract/index';

export const postProjectExport = (body: Body<'POST vexhub/project/export'>) =>
  send('POST vexhub/project/export', { body });

export const postProjectImport = (body: Body<'POST vexhub/project/import'>) =>
  send('POST vexhub/project/import', { body });
