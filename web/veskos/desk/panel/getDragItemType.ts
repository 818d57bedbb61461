import { CommandCategory } from '../../foundation/enums/keyArea';
import { SOURCE_AREA_TYPES } from '../constants';

const KeyPanelDragItemType: Partial<Record<CommandCategory, string>> = {
  [CommandCategory.screen]: 'SCREEN',
  [CommandCategory.layer]: 'LAYER',
  [CommandCategory.preset]: 'PRESET',
  [CommandCategory.device]: 'DEVICE',
  [CommandCategory.companion]: 'COMPANION',
};

/** Gives the kind of a dragged item, by the area to which it belongs. Functions have none. */
export const getDragItemType = (areaType: CommandCategory | undefined): string =>
  SOURCE_AREA_TYPES.includes(areaType)
    ? 'SIGNAL'
    : (KeyPanelDragItemType[areaType ?? CommandCategory.printing] ?? 'UNKNOWN');
