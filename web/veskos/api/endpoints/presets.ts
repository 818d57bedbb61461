import { to } from '../client/send';

export const getPresetListDetail = to('GET preset/list-detail');
export const getPreset = to('GET preset');

// These requests carry no device headers. The service passes them on to the devices that their items name.

export const postPresetCreate = to('POST vexhub/preset/create');
export const postPresetUpdateName = to('POST vexhub/preset/update-name');

/** Loads presets. */
export const postPresetApply = to('POST vexhub/preset/apply');
export const postPresetDelete = to('POST vexhub/preset/delete');
