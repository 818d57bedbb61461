import type { ConsoleType } from '../../foundation/enums/deskConfig';
import { CONSOLE_CONSTANTS } from '../constants';
import { getModelPanelLayout, type PanelLayout, SMALL_PANEL_MODELS } from '../keys/layouts';

const { COLUMN_STEP, PARTNER_STEP, AREA_HEIGHT } = CONSOLE_CONSTANTS;

/** The column of the flat panel that belongs to the knobs and faders. */
const CONTROLS_COLUMN = 2;

interface FlatDesk {
  layout: PanelLayout;
  /** The place of the knobs and faders, unless it is that of the true panel. */
  controls?: { left: number; height: number };
}

/**
 * Lays the keys of a small panel out in half of its height, for a low and wide place: the lower areas stand beside the
 * upper ones. The large panel is wide as it is.
 */
export function layFlat(consoleType: ConsoleType): FlatDesk {
  const layout = getModelPanelLayout(consoleType);
  if (!SMALL_PANEL_MODELS.includes(consoleType)) return { layout };
  const columnOf = ({ x, y }: PanelLayout[number]) => (x > 0 ? CONTROLS_COLUMN + 1 : y > PARTNER_STEP ? 1 : 0);
  const top = layout.map((area) =>
    Math.min(...layout.filter((one) => columnOf(one) === columnOf(area)).map(({ y }) => y)),
  );
  return {
    layout: layout.map((area, index) => ({
      ...area,
      x: columnOf(area) * COLUMN_STEP + (area.x > 0 ? area.x - COLUMN_STEP : 0),
      y: area.y - (top[index] ?? 0),
    })),
    controls: { left: CONTROLS_COLUMN * COLUMN_STEP, height: PARTNER_STEP + AREA_HEIGHT },
  };
}
