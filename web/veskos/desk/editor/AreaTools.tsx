import { SelectWithSuffix } from '../../../kit/controls/smallControls';
import { CommandCategory } from '../../foundation/enums/keyArea';
import type { KeyArea } from '../../foundation/types/deskKeys';
import { IconButton } from '../../foundation/ui/IconButton';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { AREA_TITLE_IDS, CONSOLE_CONSTANTS as SIZES, SOURCE_AREA_TYPES } from '../constants';
import { MINI_LAST_BUSINESS_AREA_ID } from '../keys/layouts';
import { onPanel } from '../panel/DeskKey';
import { onAreaTypeChange, onHandlePageAction } from './editorActions';

const { screen, layer, input, preset, custom } = CommandCategory;
const LAST_BUSINESS_AREA_ID = 8;
const TOOL_SIZE = 44;
/** The height of the strip between the two areas of a pair. */
const STRIP_HEIGHT = SIZES.PARTNER_STEP - SIZES.AREA_HEIGHT;

/** The settings of an area as a whole: what its keys show, and which of its pages the editor shows. */
export function AreaTools({ area, isMini }: { area: KeyArea; isMini: boolean }) {
  const formatMessage = useFormatMessage();
  const { screenId, areaType = custom, currentIndex } = area;
  const hasType = screenId <= (isMini ? MINI_LAST_BUSINESS_AREA_ID : LAST_BUSINESS_AREA_ID);
  const types = isMini ? [screen, layer, input, preset] : [screen, layer, input, preset, custom];
  const shownType = SOURCE_AREA_TYPES.includes(areaType) ? input : areaType;
  const toOption = (type: CommandCategory) => {
    const id = AREA_TITLE_IDS[type];
    return { value: type, label: id ? formatMessage({ id }) : '' };
  };
  return (
    <>
      {hasType && (
        <div className="area-type" style={placeType(area, isMini)}>
          <SelectWithSuffix<CommandCategory>
            size="small"
            aria-label={`${formatMessage({ id: 'area-type' })} ${screenId}`}
            value={shownType}
            options={[...new Set([...types, shownType])].map(toOption)}
            onChange={(type) => {
              onAreaTypeChange({ areaFixId: area.children[0]?.areaFixId ?? screenId, areaType: type }, area);
            }}
          />
        </div>
      )}
      {area.isEnablePage && (
        <div
          className="area-page"
          style={{ left: onPanel(area.x + area.width + 4), top: onPanel(area.y), height: onPanel(area.height) }}
        >
          <IconButton
            size="small"
            icon="icon-up"
            label={formatMessage({ id: 'func-name-page-up' })}
            disabled={currentIndex === 0}
            onClick={() => onHandlePageAction(screenId, false)}
          />
          {currentIndex + 1}
          <IconButton
            size="small"
            icon="icon-down"
            label={formatMessage({ id: 'func-name-page-down' })}
            onClick={() => onHandlePageAction(screenId, true)}
          />
        </div>
      )}
    </>
  );
}

/**
 * Places the choice of an area's type. The two areas of a pair have theirs side by side between them, and those of the
 * small console below.
 */
function placeType({ screenId, x, y, width, height }: KeyArea, isMini: boolean) {
  const isLower = !isMini && screenId % 2 === 0;
  const halfWidth = (width - SIZES.KEY_GAP) / 2;
  return {
    left: onPanel(isLower ? x + halfWidth + SIZES.KEY_GAP : x),
    top: onPanel((isLower ? y - STRIP_HEIGHT : y + height) + (isMini ? 0 : (STRIP_HEIGHT - TOOL_SIZE) / 2)),
    width: onPanel(halfWidth),
    height: onPanel(TOOL_SIZE),
  };
}
