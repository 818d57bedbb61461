import { send, to } from '../client/send';
import type { Query } from '../contract/index';

export const getPresetListDetail = to('GET preset/list-detail');
export const getPreset = to('GET preset');

// These requests carry no device headers. The service passes them on to the devices that their items name.

export const postPresetCreate = to('POST vexhub/preset/create');
export const postPresetUpdateName = to('POST vexhub/preset/update-name');

/** Loads presets. */
export const postPresetApply = to('POST vexhub/preset/apply');
export const postPresetDelete = to('POST vexhub/preset/delete');

/** The paging for a whole list. A caller that wants one page lays its own over it. */
const ALL = { page: 0, limit: 0 };

export const fetchPresetGroupList = (query?: Query<'GET preset/group/list-detail'>) =>
  send('GET preset/group/list-detail', { ...ALL, ...query });
export const fetchPresetGroupRelations = (query?: Query<'GET preset/group/relation/list'>) =>
  send('GET preset/group/relation/list', { ...ALL, ...query });
export const createPresetGroup = to('POST preset/group/create');
export const updatePresetGroup = to('POST preset/group/update');
export const deletePresetGroup = to('POST preset/group/delete');
