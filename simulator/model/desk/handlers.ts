/*
 * Joins the handler tables of the desk's areas into one, typed by the endpoints of the contract.
 */
import type { DESK_ENDPOINTS } from '../../../web/veskos/api/contract/desk';
import type { Handlers } from '../handler';
import { consoleSystemHandlers } from './consoleSystemHandlers';
import { controlHandlers } from './controlHandlers';
import { keyConfigHandlers } from './keyConfigHandlers';
import { keyPositionHandlers } from './keyPositionHandlers';
import { peripheralHandlers } from './peripheralHandlers';
import { smartScreenHandlers } from './smartScreenHandlers';

/**
 * The spreads must not share a key, because a later table would silently replace the handler of an
 * earlier one.
 */
export const deskHandlers: Handlers<typeof DESK_ENDPOINTS> = {
  ...keyConfigHandlers,
  ...keyPositionHandlers,
  ...controlHandlers,
  ...smartScreenHandlers,
  ...consoleSystemHandlers,
  ...peripheralHandlers,
};
