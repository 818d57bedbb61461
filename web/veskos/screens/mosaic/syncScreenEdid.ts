import type { Rectangle, Size } from '../../../common/geometry/shapes';
import type { Axis } from '../../../common/geometry/snapping';
import { isEqual } from '../../../common/isEqual';
import { getOutputVisibleRect } from '../../device/geometry/outputGeometry';
import { EdgeSide } from '../../foundation/enums/screen';
import { bottomInterfaceKey } from '../../foundation/ids/interfaceKey';
import type { Feather } from '../../foundation/types/screen';
import { readOutputGrid } from '../blending/outputGrid';
import { getFrameSize } from '../blending/rotateOutputs';
import { placeOutput } from '../editor/moveOutputs';
import { LENGTH_OF } from '../editor/resizeOutput';
import { rereadScreens } from '../model/loadScreens';
import { readScreen } from '../stores/screenStore';
import { changeOutputs, type Outputs, type ScreenOutput } from './changeOutputs';

/**
 * Gives the frames of a screen's outputs the size of their new timing. Devices mostly do that themselves, so the screen
 * is read first, and only what is left to do is sent. `before` are the outputs as they were with the old timing.
 */
export async function syncScreenEdid(guid: string, { width, height }: Size, before: Outputs): Promise<void> {
  const screen = readScreen(guid);
  if (!width || !height || !screen) return;
  await Promise.all(screen.snList.map(rereadScreens));
  const size = { width, height };
  const resize = (newest: Outputs) => followFeathers(resizeOutputs(newest, size), before, resizeOutputs(before, size));
  const outputs = readScreen(guid)?.mosaic.outputs ?? [];
  // What bars a change of the outputs is no news when there is nothing to change.
  if (isEqual(resize(outputs), outputs)) return;
  await changeOutputs(guid, resize, { cause: 'timing' });
}

/** Has the blending grow with the overlap also where a device has resized the frames, but left their feathers. */
const followFeathers = (outputs: Outputs, before: Outputs, wanted: Outputs): Outputs =>
  outputs.map((output) => {
    const at = before.findIndex((old) => bottomInterfaceKey(old) === bottomInterfaceKey(output));
    const [old, next] = [before[at], wanted[at]];
    const isLeft = old && isEqual(output.feather, old.feather) && isEqual(output.area, old.area);
    return isLeft && next ? { ...output, feather: next.feather, area: next.area } : output;
  });

/**
 * Gives outputs frames of this size. Their places and their blending grow with the frames, so that neighbours still meet
 * or overlap as before. A grid stays regular: rounded one by one, its outputs could no longer be blended alike.
 */
export function resizeOutputs(outputs: Outputs, size: Size): Outputs {
  const resized = outputs.map((output) => resizeFrame(output, getFrameSize(output, size)));
  const grid = readOutputGrid(outputs);
  if (!grid) return resized;
  return resized.map((output, at) => {
    const old = outputs[at];
    if (!old || old === output) return output;
    const startOn = (axis: Axis) => {
      const [first = 0, second = first] = grid[axis];
      const scale = (length: number) => Math.round((length * output.pos[LENGTH_OF[axis]]) / old.pos[LENGTH_OF[axis]]);
      return scale(first) + grid[axis].indexOf(getOutputVisibleRect(old)[axis]) * scale(second - first);
    };
    return old.pos.width && old.pos.height ? placeOutput(output, { x: startOn('x'), y: startOn('y') }) : output;
  });
}

function resizeFrame(output: ScreenOutput, { width, height }: Size): ScreenOutput {
  const { pos, crop } = output;
  if (pos.width === width && pos.height === height) return output;
  const across = (length: number) => Math.round((length * width) / (pos.width || width));
  const down = (length: number) => Math.round((length * height) / (pos.height || height));
  const scale = (rect: Rectangle): Rectangle => ({
    x: across(rect.x),
    y: down(rect.y),
    width: across(rect.width),
    height: down(rect.height),
  });
  const scaleFeathers = (feathers: readonly Feather[]) =>
    feathers.map((feather) => {
      const isLevel = feather.type === EdgeSide.top || feather.type === EdgeSide.bottom;
      return { ...feather, width: (isLevel ? down : across)(feather.width) };
    });
  return {
    ...output,
    pos: { ...scale(pos), width, height },
    crop: scale(crop),
    feather: scaleFeathers(output.feather),
    area: output.area.map((area) => ({
      ...area,
      ...scale(area),
      ...(area.feather && { feather: scaleFeathers(area.feather) }),
    })),
  };
}
