import type { DeviceRequestHeaders, ServiceRequestHeaders } from '../client/deviceHeaders';
import { send } from '../client/send';
import type { Body, Query } from '../contract/index';

export const getPresetListDetail = (query?: Query<'GET preset/list-detail'>, target?: DeviceRequestHeaders) =>
  send('GET preset/list-detail', { query, target });

export const getPreset = (query?: Query<'GET preset'>, target?: DeviceRequestHeaders) =>
  send('GET preset', { query, target });

// The service passes these on to the devices that their items name, so they carry no device headers.

export const postPresetCreate = (body: Body<'POST vexhub/preset/create'>, seq?: number) =>
  send('POST vexhub/preset/create', { body, seq });

export const postPresetUpdateName = (body: Body<'POST vexhub/preset/update-name'>) =>
  send('POST vexhub/preset/update-name', { body });

export const postPresetApply = (body: Body<'POST vexhub/preset/apply'>, headers?: ServiceRequestHeaders) =>
  send('POST vexhub/preset/apply', { body, headers });

/** A deletion with headers and a time-out of the caller's. */
export const sendPresetRequest = (
  body: Body<'POST vexhub/preset/delete'>,
  { headers, timeout }: { headers?: ServiceRequestHeaders; timeout?: number } = {},
) => send('POST vexhub/preset/delete', { body, headers, timeoutMs: timeout });

export const postPresetDelete = (body: Body<'POST vexhub/preset/delete'>) => sendPresetRequest(body);
