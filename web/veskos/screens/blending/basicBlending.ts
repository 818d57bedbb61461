// The basic mode of blending: one overlap for all seams of a direction, with the same feather on both sides of each.
import { clamp } from '../../../common/clamp';
import type { FusionLimits } from '../../device/capabilities/fusionFeatures';
import type { EdgeSide } from '../../foundation/enums/screen';
import { bottomInterfaceKey } from '../../foundation/ids/interfaceKey';
import type { Feather } from '../../foundation/types/screen';
import type { Outputs, ScreenOutput } from '../mosaic/changeOutputs';
import { withFeather } from './areaBlending';
import {
  axisOf,
  BORDER_SIDES,
  type BorderSide,
  getSelectedBorderLimit,
  getSelectedBordersInfo,
  readOverlap,
  withOverlap,
} from './outputGrid';

export type FeatherChange = Partial<Pick<Feather, 'enable' | 'gamma' | 'width'>>;
export type FindLimits = (output: ScreenOutput) => FusionLimits;

/**
 * The widest overlap. Outputs that covered each other wholly would be a single column, with no seam to take hold of.
 */
export function getOverlapLimit(outputs: Outputs, side: EdgeSide): number {
  const limit = getSelectedBorderLimit(getSelectedBordersInfo(outputs, side));
  return limit === null ? 0 : limit - 1;
}

export function handleBasicOverLapWidthChange(outputs: Outputs, side: EdgeSide, width: number): Outputs {
  const axis = axisOf(side);
  return axis ? withOverlap(outputs, axis, clamp(Math.round(width), 0, getOverlapLimit(outputs, side))) : outputs;
}

export const handelBasicOverlapWidthReset = (outputs: Outputs, side: EdgeSide) =>
  handleBasicOverLapWidthChange(outputs, side, 0);

export const listSelectedSides = (output: ScreenOutput, outputs: Outputs, side: EdgeSide): BorderSide[] => {
  const info = getSelectedBordersInfo(outputs, side).get(bottomInterfaceKey(output));
  return info ? [info.top, info.bottom, info.left, info.right].flatMap((one) => (one.selected ? one.type : [])) : [];
};

/** Changes the feathers on both sides of all selected seams. Outer edges, which overlap nothing, have none. */
export function handleBasicOverlapGammaChange(
  outputs: Outputs,
  side: EdgeSide,
  change: FeatherChange,
  limitsOf: FindLimits,
): Outputs {
  const most = Math.floor((getSelectedBorderLimit(getSelectedBordersInfo(outputs, side)) ?? 0) / 2);
  return outputs.map((output) => {
    const sides = listSelectedSides(output, outputs, side);
    if (sides.length === 0) return output;
    const limits = limitsOf(output);
    const bound = { ...limits, width: { ...limits.width, max: Math.min(limits.width.max, most) } };
    const feather = BORDER_SIDES.reduce((feathers, type) => {
      if (sides.includes(type)) return withFeather(feathers, { type }, change, bound);
      const isOuter = axisOf(type) === axisOf(side);
      return isOuter ? feathers.filter((one) => one.type !== type) : feathers;
    }, output.feather);
    return { ...output, feather };
  });
}

/** Puts the gamma or the width of the selected seams back to what the description says. */
export const handelBasicGammaReset = (
  outputs: Outputs,
  side: EdgeSide,
  value: 'gamma' | 'width',
  limitsOf: FindLimits,
): Outputs =>
  outputs.reduce<Outputs>((changed, output) => {
    const reset = handleBasicOverlapGammaChange(changed, side, { [value]: limitsOf(output)[value].value }, limitsOf);
    const key = bottomInterfaceKey(output);
    return changed.map((old, at) => (bottomInterfaceKey(old) === key ? (reset[at] ?? old) : old));
  }, outputs);

/** Gives how much the outputs overlap at the seams of a direction. */
export function readOverlapWidth(outputs: Outputs, side: EdgeSide): number {
  const axis = axisOf(side);
  return axis ? Math.max(0, readOverlap(outputs, axis)) : 0;
}
