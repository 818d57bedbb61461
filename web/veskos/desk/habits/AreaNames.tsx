/*
 * Draws one label for each key area of a keyboard, at the area's left edge and just below its
 * lower edge, and leaves out areas that have no title. Areas of sources take their label from the
 * kind of source, the others from a fixed message.
 */
import { CommandCategory } from '../../foundation/enums/keyArea';
import type { KeyArea } from '../../foundation/types/deskKeys';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { getTabOfArea } from '../areas/bindableItems';
import { AREA_TITLE_IDS, SOURCE_AREA_TYPES } from '../constants';
import { sourceKindTitle } from '../keys/sourceKindTitle';
import { onPanel } from '../panel/DeskKey';

/** The names of the small console's areas, which has no bars to say what they show. */
export function AreaNames({ keyboard }: { keyboard: readonly KeyArea[] }) {
  const formatMessage = useFormatMessage();
  return keyboard.map(({ screenId, areaType = CommandCategory.custom, x, y, height }) => {
    const titleId = AREA_TITLE_IDS[areaType];
    // An area without a type counts as custom through the default above, so it gets no label
    // either.
    if (areaType === CommandCategory.custom || !titleId) return null;
    const isOfSources = SOURCE_AREA_TYPES.includes(areaType);
    return (
      <span key={screenId} className="area-name" style={{ left: onPanel(x), top: onPanel(y + height) }}>
        {isOfSources ? sourceKindTitle(getTabOfArea(areaType), formatMessage) : formatMessage({ id: titleId })}
      </span>
    );
  });
}
