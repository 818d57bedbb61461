/*
 * Filters screens and reduces each to its ids and a mosaic whose rectangles have all four sides.
 * `buildScreenCache` sends an LED screen through `buildLedOutputs` and another one through
 * `buildNormalScreenOutput`. An LED screen draws on three sources: its own outputs, what the
 * editor knows under its guid, and the canvases of the device, whose size and position come first.
 * The input is not changed, and no state is kept between calls.
 */
import type { Rectangle } from '../../../../common/geometry/shapes';
import { ScreenType } from '../../../foundation/enums/screen';
import { toNumber } from '../layerReading';

/** The canvas that a plug-in is given for an LED screen of which nothing better is known. */
const DEFAULT_CANVAS_ID = 10_000;
/**
 * The element type admits `undefined` so that `includes` accepts whatever `toNumber` gives.
 */
const ASSESSED_TYPES: readonly (number | undefined)[] = [ScreenType.AUX, ScreenType.normal, ScreenType.LED];

/**
 * Serves both the editor's entry and the device's canvas, which are matched by `canvasID`.
 */
interface CanvasPlace {
  canvasID?: number;
  canvasSize?: { canvasWidth?: number; canvasHeight?: number };
  canvasPosition?: Partial<Pick<Rectangle, 'x' | 'y'>>;
}

/** The canvases of an LED screen, as the editor of the screen knows them. */
export interface LedCanvasInfo extends CanvasPlace {
  /**
   * Read only when the canvases of the device are given too; then it replaces the screen's
   * outputs. Otherwise the fields of the screen's own place count.
   */
  canvasInfoList?: readonly CanvasPlace[];
}

export type LedCanvasesByScreen = ReadonlyMap<string, LedCanvasInfo>;

/**
 * Of these fields, the builders here read `interfaceId`, `pos` and `crop`.
 */
export interface AssessableOutput {
  sn?: string;
  interfaceId?: number;
  outputId?: number;
  OutputId?: number;
  slotId?: number;
  SlotId?: number;
  interfaceIdObj?: { connectorId?: number; subId?: number; slotId?: number; SlotId?: number };
  pos?: Partial<Rectangle>;
  crop?: Partial<Rectangle> & { enable?: number | boolean };
}

/**
 * Nearly everything is optional, because `isAssessScreen` checks at run time what the cache needs.
 */
export interface AssessableScreen {
  guid?: string;
  screenId?: number;
  screenIdObj?: { id?: number; type?: number };
  mosaic?: { type?: number; window?: Partial<Rectangle>; outputs?: readonly AssessableOutput[] };
}

interface CachedOutput {
  interfaceId: number;
  pos: Rectangle;
  crop: Rectangle;
}

/**
 * Copies just the four sides, so extras such as the `enable` of a crop are dropped. A missing side
 * becomes 0: `{ x: 5 }` gives 5, 0, 0, 0.
 */
export const toAssessRect = ({ x, y, width, height }: Partial<Rectangle> = {}): Rectangle => ({
  x: x ?? 0,
  y: y ?? 0,
  width: width ?? 0,
  height: height ?? 0,
});

export const isMvrScreen = ({ screenIdObj }: AssessableScreen) => toNumber(screenIdObj?.type) === ScreenType.MVR;

/** Whether a plug-in is told of a screen. Multiviewers take no resources of the cards. */
export const isAssessScreen = (screen: AssessableScreen) =>
  ASSESSED_TYPES.includes(toNumber(screen?.screenIdObj?.type)) &&
  typeof screen.guid === 'string' &&
  typeof screen.screenId === 'number' &&
  typeof screen.mosaic?.type === 'number';

/**
 * Gives a list so that `flatMap` can drop an output without an id. The test is on the type, so id
 * 0 is kept.
 */
const buildNormalScreenOutput = ({ interfaceId, pos, crop }: AssessableOutput): CachedOutput[] =>
  typeof interfaceId === 'number' ? [{ interfaceId, pos: toAssessRect(pos), crop: toAssessRect(crop) }] : [];

/**
 * A device canvas with a size decides everything, even against the output's own rectangles.
 * Without one, the output's rectangles come first and the editor's place fills the gaps.
 */
export function buildLedCanvasOutput(
  output: AssessableOutput,
  info: CanvasPlace | undefined,
  canvas: CanvasPlace | undefined,
): CachedOutput {
  const place = { ...info?.canvasPosition };
  const toRect = (size: CanvasPlace['canvasSize'], { x, y }: Partial<Pick<Rectangle, 'x' | 'y'>>) =>
    toAssessRect({ x, y, width: size?.canvasWidth, height: size?.canvasHeight });
  // A crop is measured within its canvas: 30 by 40 at 1, 2 gives a crop of 30 by 40 at 0, 0.
  const atOrigin = (rect: Rectangle): Rectangle => ({ ...rect, x: 0, y: 0 });

  // A width or height of 0 counts as no size and leads to the fallback below.
  if (canvas?.canvasSize?.canvasWidth && canvas.canvasSize.canvasHeight) {
    // Each coordinate falls back by itself, and `??` keeps a real 0 of the device.
    const x = canvas.canvasPosition?.x ?? place.x;
    const y = canvas.canvasPosition?.y ?? place.y;
    const pos = toRect(canvas.canvasSize, { x, y });
    return { interfaceId: canvas.canvasID ?? output.interfaceId ?? DEFAULT_CANVAS_ID, pos, crop: atOrigin(pos) };
  }
  // Position and crop are chosen separately below, so an output with just `pos` still gets its
  // crop from this size, or zeros if none is known.
  const rect = toRect(info?.canvasSize, place);
  return {
    interfaceId: info?.canvasID ?? output.interfaceId ?? DEFAULT_CANVAS_ID,
    pos: output.pos ? toAssessRect(output.pos) : rect,
    crop: output.crop ? toAssessRect(output.crop) : atOrigin(rect),
  };
}

/** An LED screen is judged by its canvases, because it has no outputs in the sense of other screens. */
function buildLedOutputs(
  outputs: readonly AssessableOutput[],
  info: LedCanvasInfo | undefined,
  canvases: readonly CanvasPlace[] | undefined,
): CachedOutput[] {
  const findCanvas = (id: number | undefined) => canvases?.find(({ canvasID }) => canvasID === id);
  // An empty list of the editor also enters here and gives no outputs.
  if (canvases && info?.canvasInfoList) {
    return info.canvasInfoList.flatMap((entry) => {
      const canvas = findCanvas(entry.canvasID);
      return canvas ? [buildLedCanvasOutput({ interfaceId: entry.canvasID }, entry, canvas)] : [];
    });
  }
  // If the editor names one canvas for the screen, each output is matched with that same canvas.
  return outputs.flatMap((output) => {
    const canvas = findCanvas(info?.canvasID ?? output.interfaceId);
    // An output is dropped only when both sides are known and do not meet. If either is missing,
    // it stays with what is known of it.
    return canvases && info && !canvas ? [] : [buildLedCanvasOutput(output, info, canvas)];
  });
}

/** Reduces screens to what a plug-in reads of them. The canvases are those of the device, where it has any. */
export function buildScreenCache(
  screens: readonly AssessableScreen[],
  ledCanvases: LedCanvasesByScreen | undefined,
  canvases?: readonly CanvasPlace[],
) {
  // The default of `guid` merely satisfies the type, since the filter lets through strings only.
  return screens.filter(isAssessScreen).map(({ guid = '', screenId, screenIdObj, mosaic }) => {
    const outputs = mosaic?.outputs ?? [];
    const isLed = screenIdObj?.type === ScreenType.LED;
    return {
      guid,
      screenId,
      screenIdObj,
      mosaic: {
        type: mosaic?.type,
        window: toAssessRect(mosaic?.window),
        outputs: isLed
          ? buildLedOutputs(outputs, ledCanvases?.get(guid), canvases)
          : outputs.flatMap(buildNormalScreenOutput),
      },
    };
  });
}
