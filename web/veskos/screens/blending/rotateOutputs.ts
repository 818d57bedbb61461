import { bottomOf, rightOf } from '../../../common/geometry/rectangles';
import type { Rectangle, Size } from '../../../common/geometry/shapes';
import { getOutputVisibleRect } from '../../device/geometry/outputGeometry';
import { getRotatedOutputGeometry } from '../../device/geometry/outputRotation';
import { EdgeSide, OnOff } from '../../foundation/enums/screen';
import type { Feather } from '../../foundation/types/screen';
import type { ScreenOutput } from '../mosaic/changeOutputs';

type Rotation = NonNullable<ScreenOutput['rotate']>;

/** The sides clockwise, so that a quarter turn takes each to the next. */
const CLOCKWISE = [EdgeSide.top, EdgeSide.right, EdgeSide.bottom, EdgeSide.left];

const effectiveAngle = (rotate: Rotation | undefined) => (rotate?.enable === OnOff.on ? rotate.angle : 0);

const turnedSize = (rect: Rectangle, isOnSide: boolean): Rectangle =>
  isOnSide ? { ...rect, width: rect.height, height: rect.width } : rect;

/**
 * Gives the size of an output's frame on the wall from that of its picture, or the other way round. One that stands on
 * its side has width and height exchanged.
 */
export const getFrameSize = ({ rotate }: Pick<ScreenOutput, 'rotate'>, { width, height }: Size): Size =>
  effectiveAngle(rotate) % 180 === 0 ? { width, height } : { width: height, height: width };

/**
 * Gives the line at which the two halves of an output in Split mode meet on the wall. They stand side by side, or one
 * above the other on an output that is turned to its side. Gives nothing when the output shows only one of them.
 */
export function getSplitSeam(output: Pick<ScreenOutput, 'pos' | 'crop' | 'rotate'>): Rectangle | undefined {
  const visible = getOutputVisibleRect(output);
  // Some devices report a frame without a size.
  const { x, y, width, height } = output.pos.width && output.pos.height ? output.pos : visible;
  if (effectiveAngle(output.rotate) % 180 === 0) {
    const middle = x + width / 2;
    return middle > visible.x && middle < rightOf(visible) ? { ...visible, x: middle, width: 0 } : undefined;
  }
  const middle = y + height / 2;
  return middle > visible.y && middle < bottomOf(visible) ? { ...visible, y: middle, height: 0 } : undefined;
}

const turnFeathers = (feathers: readonly Feather[], quarters: number): Feather[] =>
  feathers.map((feather) => {
    const at = CLOCKWISE.indexOf(feather.type);
    return at < 0 ? feather : { ...feather, type: CLOCKWISE[(at + quarters) % 4] ?? feather.type };
  });

/**
 * Turns an output on the wall, about the middle of what it shows. Its feathers and areas turn with it. A stored angle
 * counts only while the rotation is on.
 */
export function rotateOutput(output: ScreenOutput, rotate: Rotation): ScreenOutput {
  const turn = (((effectiveAngle(rotate) - effectiveAngle(output.rotate)) % 360) + 360) % 360;
  if (turn === 0) return { ...output, rotate };
  const quarters = turn / 90;
  const isOnSide = quarters % 2 === 1;
  const turned = getRotatedOutputGeometry({ ...output.pos, angle: turn }, output.crop);
  // The middle of an odd side is rounded up when the output is laid down, and so down when it stands up again. Otherwise
  // it would wander by a pixel each time.
  const isRisingAgain = isOnSide && effectiveAngle(output.rotate) % 180 !== 0;
  const surplus = isRisingAgain ? (output.crop.width + output.crop.height) % 2 : 0;
  const pos = { ...turned.pos, x: turned.pos.x - surplus, y: turned.pos.y - surplus };
  const area = output.area.map((one) => {
    // An area lies within the visible part, so it turns about the same middle as a frame of that size.
    const { x, y } = getRotatedOutputGeometry({ ...output.crop, x: 0, y: 0, angle: turn }, one).crop;
    const feather = one.feather && turnFeathers(one.feather, quarters);
    return { ...one, ...turnedSize({ ...one, x, y }, isOnSide), ...(feather && { feather }) };
  });
  return {
    ...output,
    rotate,
    area,
    pos: turnedSize(pos, isOnSide),
    crop: turnedSize(turned.crop, isOnSide),
    feather: turnFeathers(output.feather, quarters),
  };
}
