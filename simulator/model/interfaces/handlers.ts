/*
 * Merges the handlers of five areas into the one table for the interface endpoints. If two areas
 * had the same key, the later spread would win.
 */
import type { INTERFACE_ENDPOINTS } from '../../../web/veskos/api/contract/interfaces';
import type { Handlers } from '../handler';
import { audioHandlers } from './audioHandlers';
import { fileHandlers } from './fileHandlers';
import { settingHandlers } from './settingHandlers';
import { sourceHandlers } from './sourceHandlers';
import { timingHandlers } from './timingHandlers';

export const interfaceHandlers: Handlers<typeof INTERFACE_ENDPOINTS> = {
  ...timingHandlers,
  ...settingHandlers,
  ...fileHandlers,
  ...sourceHandlers,
  ...audioHandlers,
};
