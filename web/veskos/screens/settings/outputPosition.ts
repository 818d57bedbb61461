import type { Point } from '../../../common/geometry/shapes';
import type { Change, Setting } from '../../../kit/form/setting';
import { section } from '../../device/settings/section';
import { bottomInterfaceKey } from '../../foundation/ids/interfaceKey';
import { CANVAS_EXTENT } from '../../foundation/tables/canvasLimits';
import { ScreenOutputPosAttrKey } from '../../sync/binding/attributeKeys';
import { clampOutputPosition } from '../editor/moveOutputs';
import { outputPreviewAtom } from '../editor/outputPreview';
import { changeOutputs, isAmong, type OutputChange, type ScreenOutput } from '../mosaic/changeOutputs';
import { findEditObstacle } from '../mosaic/findEditObstacle';
import { useScreenStore } from '../stores/screenStore';

const read = ({ pos: { x, y } }: ScreenOutput): Point => ({ x, y });

const placeAt =
  (key: string, place: Point): OutputChange =>
  (outputs) =>
    outputs.map((output) => {
      if (!isAmong([key])(output)) return output;
      const pos = { ...output.pos, ...place };
      return { ...output, pos: { ...pos, ...clampOutputPosition({ ...output, pos }) } };
    });

/** The place of one output on the current screen. It is only drawn while it moves, and sent at the end, like a drag. */
const setting: Setting<ScreenOutput, Point> = {
  read,
  nameOf: bottomInterfaceKey,
  findObstacle() {
    const { currentScreen } = useScreenStore.getState();
    return currentScreen && findEditObstacle(currentScreen);
  },
  begin([output]) {
    const guid = useScreenStore.getState().selectedId;
    let place: Point | undefined;
    const lift = () => outputPreviewAtom.set(undefined);
    return {
      move(change) {
        if (!output || setting.findObstacle(output)) return false;
        place = change(place ?? read(output), output);
        outputPreviewAtom.set({ guid, change: placeAt(bottomInterfaceKey(output), place) });
        return true;
      },
      async end() {
        if (!output || !place) return true;
        // The change is drawn at once unless the operator is asked about it first.
        const answer = changeOutputs(guid, placeAt(bottomInterfaceKey(output), place));
        lift();
        return answer;
      },
      cancel: lift,
    };
  },
  set(things, change: Change<ScreenOutput, Point>) {
    const gesture = setting.begin(things);
    gesture.move(change);
    return gesture.end();
  },
};

export const outputPositionSection = section({
  titleId: 'screen-output-place',
  setting,
  fields: [
    {
      ...{ kind: 'number', path: 'x', labelId: 'aoi-x' },
      range: (_, { pos, crop }) => ({ min: -CANVAS_EXTENT.w, max: CANVAS_EXTENT.w - Math.min(pos.width, crop.width) }),
      knob: { unique: ScreenOutputPosAttrKey.horizontal },
    },
    {
      ...{ kind: 'number', path: 'y', labelId: 'aoi-y' },
      range: (_, { pos, crop }) => ({
        min: -CANVAS_EXTENT.h,
        max: CANVAS_EXTENT.h - Math.min(pos.height, crop.height),
      }),
      knob: { unique: ScreenOutputPosAttrKey.vertical },
    },
  ],
});
