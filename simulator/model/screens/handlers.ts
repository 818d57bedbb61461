import type { SCREEN_ENDPOINTS } from '../../../web/veskos/api/contract/screens';
import type { Handlers } from '../handler';
import { commandHandlers } from './commandHandlers';
import { ledScreenHandlers } from './ledScreenHandlers';
import { lifecycleHandlers } from './lifecycleHandlers';
import { mosaicHandlers } from './mosaicHandlers';
import { outputHandlers } from './outputHandlers';

export const screenHandlers: Handlers<typeof SCREEN_ENDPOINTS> = {
  ...lifecycleHandlers,
  ...commandHandlers,
  ...mosaicHandlers,
  ...outputHandlers,
  ...ledScreenHandlers,
};
