/*
 * Expands every custom timing descriptor into one preset for each standard size of its connector.
 * The sizes stand in tables that build on one another, and a selection step picks and trims one
 * table per descriptor. Nothing sorts the result, so the key order of the tables is the final
 * order.
 */
import { ConnectorCapacity } from '../enums/deviceData';
import { InterfaceCategory, InterfaceType } from '../enums/interface';
import { InterlaceMode } from '../enums/timing';
import { CUSTOM_TIMING_DESCRIPTORS, type CustomTimingDescriptor } from './customTimings';

/** A standard resolution of one kind of connector. */
export interface ResolutionPreset extends CustomTimingDescriptor {
  readonly width: number;
  readonly height: number;
  /** The frame rates in hertz, in rising order. */
  readonly refreshList: readonly number[];
}

/** The frame rates in hertz, by "width x height". */
type Resolutions = Readonly<Record<string, readonly number[]>>;

const SINGLE_LINK: Resolutions = {
  '800x600': [59.94, 60, 75, 85],
  '1024x768': [48, 50, 59.94, 60, 75, 85],
  '1152x864': [75],
  '1280x720': [48, 50, 59.94, 60],
  '1280x768': [48, 50, 59.94, 60, 75],
  '1280x800': [50, 59.94, 60],
  '1280x960': [50, 59.94, 60, 85],
  '1280x1024': [48, 50, 59.94, 60, 75, 85],
  '1360x768': [60],
  '1364x1024': [48, 50, 59.94, 85],
  '1366x768': [50, 59.94, 60],
  '1366x800': [50, 59.94, 60],
  '1400x1050': [48, 50, 59.94, 60, 75],
  '1440x900': [60, 75, 85],
  '1600x900': [48, 50, 59.94, 60],
  '1600x1200': [48, 50, 59.94, 60],
  '1680x1050': [60],
  '1792x1280': [60],
  '1920x1080': [30, 48, 50, 59.94, 60],
  '1920x1200': [50, 59.94, 60],
  '2048x1080': [30, 48, 50, 59.94, 60],
  '2048x1152': [30, 60],
};

/**
 * New sizes must go in by width, then height; here all additions are wider than 2048.
 */
const DUAL_LINK: Resolutions = {
  ...SINGLE_LINK,
  '2304x1152': [60],
  '2560x1080': [50, 59.94, 60],
  '2560x1400': [50, 59.94, 60],
  '2560x1600': [50, 59.94, 60],
  '3840x1080': [30, 50, 59.94, 60],
  '3840x2160': [30],
};

/**
 * Builds a new object, so the shared tables stay intact. Sizes that are not present are ignored.
 */
const without = (resolutions: Resolutions, ...left: string[]): Resolutions =>
  Object.fromEntries(Object.entries(resolutions).filter(([size]) => !left.includes(size)));

/**
 * Overwriting a key such as '2560x1600' changes its rates but keeps its place, so the sizes still
 * rise.
 */
const FOUR_K: Resolutions = {
  ...without(DUAL_LINK, '1366x768', '1366x800'),
  '2560x1600': [50, 59.94, 60, 120],
  '3840x1080': [30, 50, 59.94, 60, 120],
  '3840x2160': [30, 60],
  '4096x2160': [30, 60],
  '7680x1080': [30, 60],
  '8192x1080': [30, 60],
};

const SDI_RATES = [23.98, 24, 25, 29.97, 30, 50, 59.94, 60];
const SDI: Resolutions = Object.fromEntries(
  ['1280x720', '1920x1080', '2048x1080', '3840x2160', '4096x2160'].map((size) => [size, SDI_RATES]),
);
const INTERLACED: Resolutions = { '1920x1080': [50, 59.94, 60] };

const OF_INPUTS: Readonly<Record<ConnectorCapacity, Resolutions>> = {
  [ConnectorCapacity.SL]: SINGLE_LINK,
  [ConnectorCapacity.DL]: DUAL_LINK,
  [ConnectorCapacity._4k]: FOUR_K,
  [ConnectorCapacity.invalid]: {},
};

/**
 * The interlace check comes first, so an interlaced SDI_12G output gets only 1920x1080 and not the
 * five SDI sizes.
 */
function listResolutions({ inputType, interfaceType, capacity, interlaced }: CustomTimingDescriptor): Resolutions {
  if (interlaced === InterlaceMode.Interlaced) return INTERLACED;
  if (interfaceType === InterfaceType.SDI_12G) return SDI;
  const ofInput = OF_INPUTS[capacity];
  if (inputType !== InterfaceCategory.Output) return ofInput;
  // Outputs lose 1364x1024, and DL outputs 3840x2160 too: SL goes from 22 sizes to 21, DL from 28
  // to 26.
  return without(ofInput, '1364x1024', ...(capacity === ConnectorCapacity.DL ? ['3840x2160'] : []));
}

/** The usual resolutions of each kind of connector, for devices that list none. Each kind is sorted by size. */
export const resolutionPresets: readonly ResolutionPreset[] = CUSTOM_TIMING_DESCRIPTORS.flatMap((profile) =>
  Object.entries(listResolutions(profile)).map(([size, refreshList]) => {
    // '1920x1080' becomes 1920 and 1080. Every key holds two numbers, so the zeros are not
    // reached.
    const [width = 0, height = 0] = size.split('x').map(Number);
    return { ...profile, width, height, refreshList };
  }),
);
