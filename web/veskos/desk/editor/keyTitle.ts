import type { ConsoleKeyCode } from '../../foundation/enums/desk';
import type { ConsoleDeviceModel } from '../../foundation/enums/deskConfig';
import { CommandCategory } from '../../foundation/enums/keyArea';
import type { FormatMessage } from '../../foundation/messages/lookup';
import { AREA_TITLE_IDS } from '../constants';
import { getKeyDefinitionsForModel } from '../keys/definitions';

/** What the editor calls a key: by its function or the objects that it shows, and by the title that it was given. */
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
