/*
 * Joins five handler tables into the one that answers all LED endpoints. Were a key in two of
 * them, the table spread later would win.
 */
import type { LED_ENDPOINTS } from '../../../web/veskos/api/contract/led';
import type { Handlers } from '../handler';
import { cabinetHandlers } from './cabinetHandlers';
import { correctionHandlers } from './correctionHandlers';
import { libraryHandlers } from './libraryHandlers';
import { scheduleHandlers } from './scheduleHandlers';
import { topologyHandlers } from './topologyHandlers';

export const ledHandlers: Handlers<typeof LED_ENDPOINTS> = {
  ...cabinetHandlers,
  ...topologyHandlers,
  ...libraryHandlers,
  ...correctionHandlers,
  ...scheduleHandlers,
};
