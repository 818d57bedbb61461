import type { ConsoleKeyCode } from '../../foundation/enums/desk';
import type { ConsoleDeviceModel } from '../../foundation/enums/deskConfig';
import { CommandCategory } from '../../foundation/enums/keyArea';
import type { FormatMessage } from '../../foundation/messages/lookup';
import { AREA_TITLE_IDS } from '../constants';
import { getKeyDefinitionsForModel } from '../keys/definitions';

/**
 * Gives the name of a key in the editor: its function or the objects that it shows, and the title that it was given.
 */
export function getKeyTitle(
  keyMode: ConsoleKeyCode | undefined,
  customTitle = '',
  formatMessage: FormatMessage,
  deviceModel: ConsoleDeviceModel | undefined,
) {
  const definition = keyMode === undefined ? undefined : getKeyDefinitionsForModel(deviceModel).get(keyMode);
  const { areaType = CommandCategory.custom, title = '' } = definition ?? {};
  const id = areaType === CommandCategory.custom ? title : AREA_TITLE_IDS[areaType];
  const modeTitle = id ? formatMessage({ id }) : '';
  return { title: [modeTitle, customTitle].filter(Boolean).join(' / '), modeTitle, customTitle };
}
