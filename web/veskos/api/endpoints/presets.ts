// The service passes these on to the devices that their items name, so they carry no device headers.
import { send } from '../client/send';
import type { Body } from '../contract/index';

export const postPresetCreate = (body: Body<'POST vexhub/preset/create'>, seq: number) =>
  send('POST vexhub/preset/create', { body, seq });

export const postPresetUpdateName = (body: Body<'POST vexhub/preset/update-name'>) =>
  send('POST vexhub/preset/update-name', { body });

export const postPresetApply = (body: Body<'POST vexhub/preset/apply'>, seq: number, signal: AbortSignal) =>
  send('POST vexhub/preset/apply', { body, seq, signal });

export const postPresetDelete = (body: Body<'POST vexhub/preset/delete'>) =>
  send('POST vexhub/preset/delete', { body });
