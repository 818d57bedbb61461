import type { Point } from '../../../common/geometry/shapes';
import { section } from '../../device/settings/section';
import { bottomInterfaceKey } from '../../foundation/ids/interfaceKey';
import { CANVAS_EXTENT } from '../../foundation/tables/canvasLimits';
import { ScreenOutputPosAttrKey } from '../../sync/binding/attributeKeys';
import { clampOutputPosition } from '../editor/moveOutputs';
import { findSelectedOutput } from '../editor/outputSelection';
import { isAmong, type OutputChange, type ScreenOutput } from '../mosaic/changeOutputs';
import { findEditObstacle } from '../mosaic/findEditObstacle';
import { readScreen, useScreenStore } from '../stores/screenStore';
import { layoutSetting } from './layoutSetting';

const placeAt =
  (key: string, place: Point): OutputChange =>
  (outputs) =>
    outputs.map((output) => {
      if (!isAmong([key])(output)) return output;
      const pos = { ...output.pos, ...place };
      return { ...output, pos: { ...pos, ...clampOutputPosition({ ...output, pos }) } };
    });

/** The place of one output on the current screen, as a setting. */
const setting = layoutSetting<ScreenOutput, Point>({
  read: ({ pos: { x, y } }) => ({ x, y }),
  nameOf: bottomInterfaceKey,
  findObstacle(guid) {
    const screen = readScreen(guid);
    return screen && findEditObstacle(screen);
  },
  find: findSelectedOutput,
  guidOf: () => useScreenStore.getState().selectedId,
  toChange: (output, place) => placeAt(bottomInterfaceKey(output), place),
});

export const outputPositionSection = section({
  titleId: 'screen-output-place',
  setting,
  fields: [
    {
      kind: 'number',
      path: 'x',
      labelId: 'aoi-x',
      range: (_, { pos, crop }) => ({ min: -CANVAS_EXTENT.w, max: CANVAS_EXTENT.w - Math.min(pos.width, crop.width) }),
      knob: { unique: ScreenOutputPosAttrKey.horizontal },
    },
    {
      kind: 'number',
      path: 'y',
      labelId: 'aoi-y',
      range: (_, { pos, crop }) => ({
        min: -CANVAS_EXTENT.h,
        max: CANVAS_EXTENT.h - Math.min(pos.height, crop.height),
      }),
      knob: { unique: ScreenOutputPosAttrKey.vertical },
    },
  ],
});
