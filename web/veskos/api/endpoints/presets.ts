import type { ServiceRequestHeaders } from '../client/deviceHeaders';
import { type DeviceTarget, type RequestOptions, send } from '../client/send';
import type { Body, Query } from '../contract/index';

export const getPresetListDetail = (query?: Query<'GET preset/list-detail'>, target?: DeviceTarget) =>
  send('GET preset/list-detail', { query, target });

export const getPreset = (query?: Query<'GET preset'>, target?: DeviceTarget) => send('GET preset', { query, target });

// These requests carry no device headers. The service passes them on to the devices that their items name.

export const postPresetCreate = (body: Body<'POST vexhub/preset/create'>, seq?: number) =>
  send('POST vexhub/preset/create', { body, seq });

export const postPresetUpdateName = (body: Body<'POST vexhub/preset/update-name'>) =>
  send('POST vexhub/preset/update-name', { body });

/** Loads presets. The headers carry the number of the command. */
export const postPresetApply = (
  body: Body<'POST vexhub/preset/apply'>,
  headers: ServiceRequestHeaders = {},
  { signal }: Pick<RequestOptions, 'signal'> = {},
) => send('POST vexhub/preset/apply', { body, headers, signal });

/** Deletes presets. */
export const sendPresetRequest = (
  body: Body<'POST vexhub/preset/delete'>,
  { headers, timeoutMs }: { headers?: ServiceRequestHeaders; timeoutMs?: number } = {},
) => send('POST vexhub/preset/delete', { body, headers, timeoutMs });

export const postPresetDelete = (body: Body<'POST vexhub/preset/delete'>) => sendPresetRequest(body);

/** The paging for a whole list, unless the caller wants one page. */
const ALL = { page: 0, limit: 0 };

export const fetchPresetGroupList = (query?: Query<'GET preset/group/list-detail'>) =>
  send('GET preset/group/list-detail', { query: { ...ALL, ...query } });

export const createPresetGroup = (body: Body<'POST preset/group/create'>) => send('POST preset/group/create', { body });

export const updatePresetGroup = (body: Body<'POST preset/group/update'>) => send('POST preset/group/update', { body });

export const deletePresetGroup = (body: Body<'POST preset/group/delete'>) => send('POST preset/group/delete', { body });

export const fetchPresetGroupRelations = (query?: Query<'GET preset/group/relation/list'>) =>
  send('GET preset/group/relation/list', { query: { ...ALL, ...query } });
