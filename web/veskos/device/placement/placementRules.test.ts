import { expect, it } from 'vitest';
import { rect } from '../../../../tests/support/rect';
import { EditTargetKind } from '../../foundation/enums/deviceData';
import { LayerAlignType, LayerPavingType, LayerTemplateType } from '../../foundation/enums/layer';
import type { LayerTemplate } from '../../foundation/types/layerTemplate';
import { alignWindow } from './alignWindow';
import { getCabinetFillWindow, getCanvasFillWindow, snapLayerToTemplateCell } from './fillWindow';
import { paveWindow } from './paveWindow';
import { keepOnScreen, type PlacementScreen } from './placementScreen';
import { getPointToPointWindow } from './sourceSizeWindow';

const { horizontal, vertical, fullscreen } = LayerPavingType;

const LCD: PlacementScreen = {
  window: rect(1000, 100, 3840, 1080),
  isLed: false,
  outputs: [],
  canvases: [],
  cabinets: [],
  subScreens: [],
};
const WALL: PlacementScreen = {
  ...LCD,
  isLed: true,
  canvases: [rect(1000, 100, 1920, 1080), rect(2920, 100, 1920, 1080)],
  cabinets: [rect(1100, 200, 500, 500), rect(1600, 200, 500, 500), rect(2100, 200, 500, 500)],
};
const DIVIDED = {
  ...WALL,
  subScreens: [rect(1100, 200, 200, 500), rect(1300, 250, 300, 500), rect(1600, 200, 500, 500)],
};
const WINDOW = rect(1200, 300, 400, 301);
const MARGIN = { left: 10, top: 20, right: 30, bottom: 40 };
const WIDE_MARGIN = { left: 2000, top: 0, right: 2000, bottom: 0 };

it.each([
  ['across', LCD, { type: horizontal }, rect(1000, 300, 3840, 301)],
  ['across, in shape', LCD, { type: horizontal, lockedRatio: 16 / 9 }, rect(1000, 300, 3840, 2160)],
  ['down, in shape', LCD, { type: vertical, lockedRatio: 4 / 3 }, rect(1200, 100, 1440, 1080)],
  ['inside the margins of a layout', LCD, { type: fullscreen, margin: MARGIN }, rect(1010, 120, 3800, 1020)],
  ['the whole screen when the margins leave no room', LCD, { type: fullscreen, margin: WIDE_MARGIN }, LCD.window],
  ['across the cabinets', WALL, { type: horizontal }, rect(1100, 200, 1500, 301)],
  ['the sub-screens it lies on, not one it touches', DIVIDED, { type: fullscreen }, rect(1100, 200, 500, 550)],
  ['a wall without cabinets', { ...WALL, cabinets: [] }, { type: fullscreen }, LCD.window],
])('paves %s', (_, screen, paving, paved) => {
  expect(paveWindow(WINDOW, screen, paving)).toEqual(paved);
});

it.each([
  [LayerAlignType.alignLeft, LCD, 1000, 300],
  [LayerAlignType.alignRight, LCD, 4440, 300],
  [LayerAlignType.alignTop, LCD, 1200, 100],
  [LayerAlignType.alignBottom, LCD, 1200, 879],
  [LayerAlignType.alignHorCenter, LCD, 2720, 300],
  [LayerAlignType.alignVerticalCenter, LCD, 1200, 590],
  [LayerAlignType.alignCenter, LCD, 2870, 590],
  [LayerAlignType.alignBottom, DIVIDED, 1200, 449],
])('aligns by type %i', (type, screen, x, y) => {
  expect(alignWindow(WINDOW, screen, type, { width: 100, height: 100 })).toEqual({ ...WINDOW, x, y });
});

it('fills the canvases and cabinets on which a window lies, and has a place for one that lies on none', () => {
  const far = rect(-900, 0, 100, 100);
  expect(getCanvasFillWindow(rect(2900, 100, 100, 100), WALL)).toEqual(WALL.window);
  expect(getCanvasFillWindow(far, WALL)).toEqual(WALL.canvases[0]);
  expect(getCabinetFillWindow(rect(1500, 300, 200, 100), WALL)).toEqual(rect(1100, 200, 1000, 500));
  expect(getCabinetFillWindow(far, WALL)).toEqual(WALL.window);
});

it.each([
  ['a plain cell', rect(4000, 800, 100, 100), rect(2910, 630, 1900, 510)],
  ['the joined cell alone', rect(2800, 200, 400, 100), rect(1010, 120, 1900, 1020)],
  ['the screen', rect(0, 0, 100, 100), LCD.window],
])('snaps to %s', (_, window, snapped) => {
  const template: LayerTemplate = {
    templateId: 1,
    cells: [],
    cellGap: 0,
    radius: 0,
    margin: MARGIN,
    templateIdObj: { type: LayerTemplateType.CUSTOMER, moduleType: EditTargetKind.LAYER },
    layout: [{ type: LayerTemplateType.ALL, row: 2, column: 2 }],
    combinationData: [{ row: 0, column: 0, rowSpan: 2, columnSpan: 1 }],
  };
  expect(snapLayerToTemplateCell(window, LCD.window, template)).toMatchObject(snapped);
});

it('keeps a window of its source’s size large enough, on the canvas and, where it must be, on the screen', () => {
  expect(getPointToPointWindow(WINDOW, { width: 32, height: 32 }, LCD.window)).toEqual(rect(1200, 300, 64, 64));
  expect(getPointToPointWindow(rect(251_000, 0, 64, 64), { width: 1920, height: 1080 }, LCD.window).x).toBe(250_000);
  expect(keepOnScreen(rect(900, 0, 3840, 2160), LCD.window)).toEqual(rect(1000, 100, 1920, 1080));
});
