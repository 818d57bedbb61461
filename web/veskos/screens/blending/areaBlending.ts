// The advanced mode of blending: each output has areas of its own, and each area a feather on every side.
import { clamp } from '../../../common/clamp';
import type { Rectangle } from '../../../common/geometry/shapes';
import type { FusionLimits } from '../../device/capabilities/fusionFeatures';
import { fitFeathers } from '../../device/screenRules/feathers';
import { OnOff } from '../../foundation/enums/screen';
import { bottomInterfaceKey } from '../../foundation/ids/interfaceKey';
import type { Feather, FusionArea, MosaicOutput } from '../../foundation/types/screen';
import type { Outputs } from '../mosaic/changeOutputs';
import type { FeatherChange, FindLimits } from './basicBlending';
import { BORDER_SIDES, type BorderSide } from './outputGrid';

export const MIN_AREA_LENGTH_PX = 64;

type FeatherName = Pick<Feather, 'type' | 'areaIndex'>;

const isNamed = (name: FeatherName) => (feather: Feather) => feather.type === name.type;

/** Finds the feather of one side. Without one of its own, a side has that of the description, switched off. */
export const findFeather = (feathers: readonly Feather[], name: FeatherName, { gamma, width }: FusionLimits): Feather =>
  feathers.find(isNamed(name)) ?? { ...name, enable: OnOff.off, gamma: gamma.value, width: width.value };

/** Changes one feather. Devices take whole numbers only, and none beyond their limits. */
export function withFeather(
  feathers: readonly Feather[],
  name: FeatherName,
  change: FeatherChange,
  limits: FusionLimits,
): Feather[] {
  const wish = { ...findFeather(feathers, name, limits), ...change };
  const hold = (value: number, { min, max }: { min: number; max: number }) =>
    clamp(Math.round(value), min, Math.max(min, max));
  const feather = { ...wish, gamma: hold(wish.gamma, limits.gamma), width: hold(wish.width, limits.width) };
  return feathers.some(isNamed(name))
    ? feathers.map((old) => (isNamed(name)(old) ? feather : old))
    : [...feathers, feather];
}

/** The areas of an output that has stored none: each is as large as what the output shows, and off. */
export const buildDefaultFusionAreas = ({ crop }: Pick<MosaicOutput, 'crop'>, limits: FusionLimits): FusionArea[] =>
  Array.from({ length: limits.areaCount }, (_, index) => ({
    index,
    x: 0,
    y: 0,
    width: crop.width,
    height: crop.height,
    enable: OnOff.off,
    feather: BORDER_SIDES.map((type) => findFeather([], { type, areaIndex: index }, limits)),
  }));

/** All areas of an output, stored or not. One that cannot be adjusted is always as large as what the output shows. */
export const readFusionAreas = (
  output: Pick<MosaicOutput, 'crop' | 'area' | 'feather'>,
  limits: FusionLimits,
): FusionArea[] =>
  buildDefaultFusionAreas(output, limits).map((blank) => {
    const stored = output.area.find(({ index }) => index === blank.index);
    if (!stored) return blank;
    // An output may list the feathers of its areas beside them.
    const own = stored.feather ?? output.feather.filter(({ areaIndex }) => areaIndex === stored.index);
    const { x, y, width, height } = limits.isAreaAdjustable ? stored : blank;
    const feather = blank.feather.map((one) => findFeather(own, one, limits));
    return { ...stored, x, y, width, height, feather };
  });

/** Keeps an area inside what its output shows, and its feathers inside the area. */
function holdInside(area: FusionArea, crop: Rectangle): FusionArea {
  const holdLength = (length: number, room: number) =>
    clamp(Math.round(length), Math.min(MIN_AREA_LENGTH_PX, room), room);
  const [width, height] = [holdLength(area.width, crop.width), holdLength(area.height, crop.height)];
  const x = clamp(Math.round(area.x), 0, crop.width - width);
  const y = clamp(Math.round(area.y), 0, crop.height - height);
  return { ...area, x, y, width, height, feather: fitFeathers(area.feather, { width, height }) };
}

/** Changes one area of one output. The first change stores all areas of the output. */
export const handleFusionAreaAttrChange = (
  outputs: Outputs,
  { outputKey, areaIndex }: { outputKey: string; areaIndex: number },
  change: (area: FusionArea) => FusionArea,
  limitsOf: FindLimits,
): Outputs =>
  outputs.map((output) => {
    if (bottomInterfaceKey(output) !== outputKey) return output;
    const area = readFusionAreas(output, limitsOf(output)).map((old) =>
      old.index === areaIndex ? holdInside(change(old), output.crop) : old,
    );
    return { ...output, area };
  });

/** Gives one area the size of what its output shows. */
export const handelAdvancedAreaReset = (
  outputs: Outputs,
  name: { outputKey: string; areaIndex: number },
  limitsOf: FindLimits,
): Outputs => {
  const crop = outputs.find((output) => bottomInterfaceKey(output) === name.outputKey)?.crop;
  const whole = { x: 0, y: 0, width: crop?.width ?? 0, height: crop?.height ?? 0 };
  return handleFusionAreaAttrChange(outputs, name, (area) => ({ ...area, ...whole }), limitsOf);
};

export interface FeatherReset {
  resetType: 'gamma' | 'width';
  sideType: BorderSide;
  areaIndex: number;
}

/** Puts one feather of an area back to what the description says. */
export const handleAdvancedFeatherReset = (
  outputs: Outputs,
  outputKey: string,
  { resetType, sideType, areaIndex }: FeatherReset,
  limitsOf: FindLimits,
): Outputs => {
  const output = outputs.find((one) => bottomInterfaceKey(one) === outputKey);
  if (!output) return outputs;
  const limits = limitsOf(output);
  const reset = (area: FusionArea): FusionArea => ({
    ...area,
    feather: withFeather(area.feather, { type: sideType, areaIndex }, { [resetType]: limits[resetType].value }, limits),
  });
  return handleFusionAreaAttrChange(outputs, { outputKey, areaIndex }, reset, limitsOf);
};

/** Keeps the chosen area among those that the output has. */
export const handeleSetCurrentAreaIndex = (index: number, { areaCount }: Pick<FusionLimits, 'areaCount'>) =>
  clamp(index, 0, areaCount - 1);
