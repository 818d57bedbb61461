// What a device can do where the pictures of its outputs overlap.
import type { EdgeFusionMode, ScreenType } from '../../foundation/enums/screen';
import { readDeviceXml } from '../../foundation/stores/readDeviceSections';
import type { ScreenColor } from '../../foundation/types/screenOutput';
import type { Description } from '../utils/xml/readers';

interface Bounds {
  min: number;
  max: number;
  value: number;
}

/** The limits of blending, in the numbers of the device. A gamma is shown multiplied by its coefficient. */
export interface FusionLimits {
  gamma: Bounds & { coefficient: number };
  width: Bounds;
  /** How many areas of an output can be blended by themselves. */
  areaCount: number;
  /** Whether the areas can be changed. Otherwise the one area is all that the output shows. */
  isAreaAdjustable: boolean;
}

const DEFAULT_GAMMA = 220;
/** The greatest gamma, as a shown number. */
const MOST_GAMMA = 5;
const MOST_WIDTH_PX = 2048;
const DEFAULT_AREA_COUNT = 2;

const findFusion = (description: Description, type: ScreenType) =>
  description?.screen(type)?.child('Features.ProjectionFusion');

export const getFusionModeFeature = (description: Description, type: ScreenType, mode: EdgeFusionMode) =>
  findFusion(description, type)?.find('FusionModes.FusionMode', mode);

export const getFusionGammaCoefficient = (description: Description, type: ScreenType, mode: EdgeFusionMode) =>
  getFusionModeFeature(description, type, mode)?.number('Feather.Gamma.Coefficient') ?? 0;

/** Gives the colour that a device proposes for marking the overlap. */
export function getEdgeMarkColour(description: Description, type: ScreenType): ScreenColor {
  const readPart = (name: string) => findFusion(description, type)?.number(`EdgeColorFlag.${name}.Value`) ?? 0;
  return { R: readPart('R'), G: readPart('G'), B: readPart('B') };
}

/** Whether any of these devices can blend the outputs of a screen of this type. */
export const supportsFusion = ({ snList, type }: { snList: readonly string[]; type: ScreenType }) =>
  snList.some((sn) => findFusion(readDeviceXml(sn), type)?.supports());

export function readFusionLimits(sn: string, type: ScreenType, mode: EdgeFusionMode): FusionLimits {
  const description = readDeviceXml(sn);
  const feature = getFusionModeFeature(description, type, mode);
  const read = (path: string) => feature?.number(path);
  const coefficient = getFusionGammaCoefficient(description, type, mode) || 1;
  return {
    gamma: {
      coefficient,
      min: read('Feather.Gamma.Min') ?? 0,
      max: read('Feather.Gamma.Max') || Math.round(MOST_GAMMA / coefficient),
      value: read('Feather.Gamma.Value') ?? DEFAULT_GAMMA,
    },
    width: {
      min: read('Feather.Width.Min') ?? 0,
      max: Math.min(read('Feather.Width.Max') ?? MOST_WIDTH_PX, MOST_WIDTH_PX),
      value: read('Feather.Width.Value') ?? 0,
    },
    areaCount: read('FusionArea.LimitNum') || DEFAULT_AREA_COUNT,
    isAreaAdjustable: feature?.supports('FusionArea.AreaAdject') ?? false,
  };
}
