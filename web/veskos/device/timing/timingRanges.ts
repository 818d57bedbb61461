// The numbers that a connector accepts for a timing, read from the device's description.
import type { Range } from '../../../kit/form/section';
import { EdidTimingStandard } from '../../foundation/enums/timing';
import type { Timing, TimingAxis } from '../../foundation/types/timing';
import type { Description, DeviceXmlReader } from '../utils/xml/readers';
import { FRAME_RATE_SCALE, type TimedInterface } from './resolutions';

export type Bounds = Pick<Range, 'min' | 'max'>;

/** The fields of a timing axis that are lengths, which its polarity is not. */
export const AXIS_LENGTHS = ['totalTime', 'addTime', 'frontPorch', 'sync'] as const;
export type AxisLength = (typeof AXIS_LENGTHS)[number];

export type AxisRanges = Record<AxisLength, Range>;

export interface AdvancedTimingRange {
  horizontal: AxisRanges;
  vertical: AxisRanges;
  /** The range of the frame rate in hertz. */
  refresh: Bounds;
}

export interface PresetTimingRanges {
  width: Range;
  height: Range;
  /** The range of the frame rate in hertz. */
  frame: Bounds;
  /** The blanking of a timing with reduced blanking. */
  hBlank: Bounds;
}

export interface TimingRanges {
  presetRanges: PresetTimingRanges;
  advanceRange: AdvancedTimingRange;
}

const anyLength = (): Range => ({ min: 0, max: 65_535, step: 1 });
const anyAxis = (): AxisRanges => ({
  totalTime: anyLength(),
  addTime: anyLength(),
  frontPorch: anyLength(),
  sync: anyLength(),
});

/** The ranges that apply without a description. */
export const DEFAULT_RANGE_LIMITS: TimingRanges = {
  presetRanges: {
    width: { min: 800, max: 8192, step: 1 },
    height: { min: 800, max: 7680, step: 1 },
    frame: { min: 23.98, max: 120 },
    hBlank: { min: 80, max: 200 },
  },
  advanceRange: { horizontal: anyAxis(), vertical: anyAxis(), refresh: { min: 23.98, max: 120 } },
};

const ELEMENTS: Readonly<Record<AxisLength, string>> = {
  totalTime: 'TotalTime',
  addTime: 'AddTime',
  frontPorch: 'FrontPorch',
  sync: 'Sync',
};

/** Reads a range from the first element that gives each of its numbers. A 0 counts as not given. */
function readRange(elements: readonly (DeviceXmlReader | undefined)[], fallback: Range): Range {
  const read = (name: string) => elements.map((element) => element?.number(name)).find(Boolean);
  const isDescribed = elements.some(Boolean);
  return {
    min: read('Min') ?? (isDescribed ? 0 : fallback.min),
    max: read('Max') ?? fallback.max,
    step: read('Step') ?? fallback.step,
  };
}

/** Joins the ranges of a card with those of a connector. The card's own count first. */
export function mergeAdvancedTimingRanges(
  ofCard: DeviceXmlReader | undefined,
  ofConnector: DeviceXmlReader | undefined,
): AxisRanges {
  const merge = (length: AxisLength) =>
    readRange([ofCard?.child(ELEMENTS[length]), ofConnector?.child(ELEMENTS[length])], anyLength());
  return {
    totalTime: merge('totalTime'),
    addTime: merge('addTime'),
    frontPorch: merge('frontPorch'),
    sync: merge('sync'),
  };
}

/** Reads a range of frame rates, which descriptions give in hundredths of a hertz. */
const readRates = (element: DeviceXmlReader | undefined, fallback: Bounds): Bounds => ({
  min: (element?.number('Min') ?? fallback.min * FRAME_RATE_SCALE) / FRAME_RATE_SCALE,
  max: (element?.number('Max') ?? fallback.max * FRAME_RATE_SCALE) / FRAME_RATE_SCALE,
});

/** Gives the ranges of a connector in this work mode of its device. */
export function getInterfaceTimingRanges(
  workMode: number | undefined,
  { auxiliaryInfo }: TimedInterface,
  description: Description,
): TimingRanges {
  const { subCardModelId, type, interfaceType, capacity, workMode: connectorMode } = auxiliaryInfo.connectorInfo;
  const { presetRanges, advanceRange } = DEFAULT_RANGE_LIMITS;
  const ofCard = description
    ?.subcard(subCardModelId)
    ?.find('Connectors.DeviceMode', workMode)
    ?.find('Capacitys.Capacity', capacity)
    ?.find('Connector', type, 'Type');
  const [ownThumb, ownTiming] = ['PresetThumbTiming.Interface', 'PresetTiming.Interface'].map((at) =>
    ofCard?.child(at),
  );
  const reduced = description
    ?.feature()
    ?.find('Features.CustomResolutions.CustomResolution', EdidTimingStandard.CVT_RBV3);
  const hBlank = reduced
    ? {
        min: reduced.number('Min') ?? presetRanges.hBlank.min,
        max: reduced.number('Max') ?? presetRanges.hBlank.max,
      }
    : presetRanges.hBlank;

  const ranges: TimingRanges = { presetRanges: { ...presetRanges, hBlank }, advanceRange };
  for (const entry of description?.connector(type)?.list('CapacityMode.Interface') ?? []) {
    if (!((entry.number('Type') ?? 0) & interfaceType)) continue;
    const modes = entry.list('CapacityMode');
    // The three modes are listed in the order single link, dual link and 4K.
    const mode = modes.length > 1 ? modes[capacity] : modes[0];
    const special = mode?.supports('SpecialWorkModes')
      ? mode.find('SpecialWorkModes.WorkMode', connectorMode)?.child('ResolutionRatios')
      : undefined;
    const ratios = special ?? mode?.child('ResolutionRatios');
    const ratio = ratios?.child('ResolutionRatio');
    const advanced = ratios?.child('AdvResolutionRatio');
    if (ratio) {
      ranges.presetRanges = {
        width: readRange([ownThumb?.child('Width'), ratio.child('Width')], presetRanges.width),
        height: readRange([ownThumb?.child('Height'), ratio.child('Height')], presetRanges.height),
        frame: readRates(ratio.child('RefreshRate'), presetRanges.frame),
        hBlank,
      };
    }
    if (advanced) {
      // The card's own ranges count only where the connector has none for the short timing.
      const [horizontal, vertical] = ['Horizontal', 'Vertical'].map((axis) =>
        mergeAdvancedTimingRanges(ratio ? undefined : ownTiming?.child(axis), advanced.child(axis)),
      ) as [AxisRanges, AxisRanges];
      ranges.advanceRange = {
        horizontal,
        vertical,
        refresh: readRates(advanced.child('Refresh'), advanceRange.refresh),
      };
    }
  }
  return ranges;
}

/** Narrows the ranges of one axis, because the parts of a line or frame together never exceed the whole. */
function narrowAxis(axis: TimingAxis, ranges: AxisRanges): AxisRanges {
  const { totalTime, addTime, frontPorch, sync } = axis;
  const room = (length: AxisLength) => ({
    ...ranges[length],
    max: Math.min(ranges[length].max, totalTime - addTime - frontPorch - sync + axis[length]),
  });
  return {
    totalTime: { ...ranges.totalTime, min: Math.max(ranges.totalTime.min, addTime + frontPorch + sync) },
    addTime: room('addTime'),
    frontPorch: room('frontPorch'),
    sync: room('sync'),
  };
}

/** Narrows the ranges of each length to what the others leave. */
export const getAdvancedTimingRanges = (timing: Timing, ranges: AdvancedTimingRange): AdvancedTimingRange => ({
  horizontal: narrowAxis(timing.horizontal, ranges.horizontal),
  vertical: narrowAxis(timing.vertical, ranges.vertical),
  refresh: ranges.refresh,
});

/** Lists the lengths that are no multiple of the step in which the connector counts. */
export const getTimingStepViolations = (axis: TimingAxis, ranges: AxisRanges): AxisLength[] =>
  AXIS_LENGTHS.filter((length) => axis[length] % (ranges[length].step || 1) !== 0);
