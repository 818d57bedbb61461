import type { Rectangle, Size } from '../../../common/geometry/shapes';
import { isEqual } from '../../../common/isEqual';
import { withCrop } from '../../device/screenRules/feathers';
import { rereadScreens } from '../model/loadScreens';
import { readScreen } from '../stores/screenStore';
import { changeOutputs, type Outputs, type ScreenOutput } from './changeOutputs';

/**
 * Gives the frames of a screen's outputs the size of their new timing. Devices mostly do that themselves, so the screen
 * is read first, and only what is left to do is sent.
 */
export async function syncScreenEdid(guid: string, { width, height }: Size): Promise<void> {
  const screen = readScreen(guid);
  if (!width || !height || !screen) return;
  await Promise.all(screen.snList.map(rereadScreens));
  const size = { width, height };
  const outputs = readScreen(guid)?.mosaic.outputs ?? [];
  // What bars a change of the outputs is no news when there is nothing to change.
  if (isEqual(resizeOutputs(outputs, size), outputs)) return;
  await changeOutputs(guid, (newest) => resizeOutputs(newest, size), { cause: 'timing' });
}

/** Gives outputs frames of this size. Their places grow with the frames, so that neighbours still meet. */
export const resizeOutputs = (outputs: Outputs, size: Size): Outputs =>
  outputs.map((output) => {
    const { width, height } = getFrameSize(output, size);
    const { pos } = output;
    if (pos.width === width && pos.height === height) return output;
    const across = (length: number) => Math.round((length * width) / (pos.width || width));
    const down = (length: number) => Math.round((length * height) / (pos.height || height));
    const scale = (rect: Rectangle): Rectangle => ({
      ...{ x: across(rect.x), y: down(rect.y) },
      ...{ width: across(rect.width), height: down(rect.height) },
    });
    return withCrop({ ...output, pos: { ...scale(pos), width, height } }, scale(output.crop));
  });

/** Gives the size of an output's frame. One that stands on its side has width and height exchanged. */
const getFrameSize = ({ rotate }: ScreenOutput, { width, height }: Size): Size =>
  rotate?.enable && rotate.angle % 180 !== 0 ? { width: height, height: width } : { width, height };
