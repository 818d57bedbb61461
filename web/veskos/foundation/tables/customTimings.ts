/*
 * Expands compact rows of timing limits, grouped by product series, into one flat list of
 * descriptors and searches it. A caller first turns a model into its series, then puts that series
 * into the five-field key of the search; either step can give undefined. The list is built once,
 * when the module loads, and its rows share their rate arrays and proposals. The resolution
 * presets are derived from the same list, so adding, moving or removing a row changes them as
 * well.
 */
import { ModelId } from '../enums/device';
import { ConnectorCapacity } from '../enums/deviceData';
import { InterfaceCategory, InterfaceType } from '../enums/interface';
import { EdidTimingStandard, InterlaceMode } from '../enums/timing';
import { type ModelList, VIDEO_SPLICER_MODELS } from './modelLists';

/**
 * The order here is the order of the blocks in CUSTOM_TIMING_DESCRIPTORS, and so of the resolution
 * presets, whose test counts them by position. The TimingSeries type is derived from this array,
 * so a new name also demands an entry in ROWS and in MODELS.
 */
const TIMING_SERIES = ['tavik', 'selm', 'ketla', 'zoze'] as const;
export type TimingSeries = (typeof TIMING_SERIES)[number];

/** The key of a descriptor. No two descriptors share all five fields. */
export interface CustomTimingKey {
  /**
   * This is the series, not the model: Tavik and Morv both use 'tavik'.
   */
  readonly deviceType: TimingSeries;
  readonly inputType: InterfaceCategory;
  readonly interfaceType: InterfaceType;
  readonly capacity: ConnectorCapacity;
  readonly interlaced: InterlaceMode;
}

/**
 * A complete timing to start from, with the refresh in hertz. In a row without custom timing all
 * three values are 0.
 */
export interface TimingProposal {
  readonly width: number;
  readonly height: number;
  readonly refresh: number;
}

/** The values that the timing editor may offer for one kind of connector. */
export interface CustomTimingDescriptor extends CustomTimingKey {
  readonly standardType: EdidTimingStandard;
  /** The frame rates in hertz, in the order in which they are offered. */
  readonly customRefreshList: readonly number[];
  /** The step of the width. It is 0 when the connector takes no custom timing. */
  readonly wStep: number;
  /**
   * The step of the height. It is 0 exactly where wStep is 0, so check for 0 before dividing by
   * either of them.
   */
  readonly hStep: number;
  /**
   * The proposal fits the limits of its own row: its width is a multiple of wStep and its refresh
   * occurs in customRefreshList. With a step of 8, for example, 1920 is 240 steps. Keep this true
   * when changing a step or a list of rates.
   */
  readonly customDefault: TimingProposal;
}

/**
 * One line of the table without its series, which comes from the key in ROWS. The positions must
 * match the destructuring in CUSTOM_TIMING_DESCRIPTORS. The two steps are both plain numbers, so
 * the compiler does not notice when they are swapped.
 */
type Row = readonly [
  inputType: InterfaceCategory,
  interfaceType: InterfaceType,
  capacity: ConnectorCapacity,
  interlaced: InterlaceMode,
  ratesHz: readonly number[],
  wStep: number,
  hStep: number,
  proposal: TimingProposal,
];

/**
 * Fractional rates are a whole rate divided by 1.001 and rounded to two decimals: 60 / 1.001 gives
 * 59.94 and 24 / 1.001 gives 23.98. Compare with these rounded values, not with the exact
 * quotient.
 */
const RATES_UP_TO_60 = [23.98, 24, 25, 29.97, 30, 47.95, 48, 50, 59.94, 60];
export const STANDARD_REFRESH_LIST: readonly number[] = [
  23.98, 24, 25, 29.97, 30, 47.95, 48, 50, 56, 59.94, 60, 70, 71.93, 72, 75, 85, 100, 119.88, 120,
];
/**
 * The spread keeps the rising order only because the added rates are higher than the last one of
 * the standard list, 120.
 */
const RATES_UP_TO_144 = [...STANDARD_REFRESH_LIST, 143.86, 144];
/**
 * Unlike RATES_UP_TO_144, this list leaves out 56, 70 and 85.
 */
const KETLA_HDMI_RATES = [...RATES_UP_TO_60, 71.93, 72, 75, 100, 119.88, 120, 143.86, 144];
/**
 * Interlaced outputs use these three rates, except SDI_12G, whose list is empty.
 */
const INTERLACED_RATES = [50, 59.94, 60];

/**
 * Many rows refer to the same proposal object, so changing a field of one at run time would change
 * it for all of them.
 */
const UHD = { width: 3840, height: 2160, refresh: 60 };
const DOUBLE_HD = { width: 3840, height: 1080, refresh: 60 };
const FULL_HD = { width: 1920, height: 1080, refresh: 60 };
const SVGA = { width: 800, height: 600, refresh: 30 };
/**
 * Goes with an empty list of rates and steps of 0. Such a row still exists, so the search finds a
 * descriptor for it instead of undefined.
 */
const NO_TIMING = { width: 0, height: 0, refresh: 0 };

const { Input, Output } = InterfaceCategory;
const { SL, DL, _4k } = ConnectorCapacity;
const { LineByLine, Interlaced } = InterlaceMode;

/**
 * The same interface type may occur once per capacity, with other limits: a selm HDMI_2_0 input
 * has a width step of 1 for SL, 2 for DL and 4 for _4k. A combination of direction, type, capacity
 * and scan mode must not repeat within a series, since the search would never reach the second
 * row.
 */
const ROWS: Record<TimingSeries, readonly Row[]> = {
  tavik: [
    [Input, InterfaceType.Fiber_25G, _4k, LineByLine, STANDARD_REFRESH_LIST, 4, 1, UHD],
    [Input, InterfaceType.HDMI_2_0, _4k, LineByLine, STANDARD_REFRESH_LIST, 4, 1, UHD],
    [Output, InterfaceType.HDMI_2_0, _4k, LineByLine, STANDARD_REFRESH_LIST, 4, 1, UHD],
    [Output, InterfaceType.HDMI_2_0, _4k, Interlaced, INTERLACED_RATES, 4, 1, FULL_HD],
    [Input, InterfaceType.DP_1_2, _4k, LineByLine, STANDARD_REFRESH_LIST, 8, 1, UHD],
    [Output, InterfaceType.DP_1_2, _4k, LineByLine, STANDARD_REFRESH_LIST, 8, 1, UHD],
    [Output, InterfaceType.DP_1_2, _4k, Interlaced, INTERLACED_RATES, 8, 1, FULL_HD],
    [Output, InterfaceType.SDI_12G, _4k, Interlaced, [], 0, 0, NO_TIMING],
    [Output, InterfaceType.SDI_12G, _4k, LineByLine, [], 0, 0, NO_TIMING],
  ],
  selm: [
    [Input, InterfaceType.DVI_SL, SL, LineByLine, STANDARD_REFRESH_LIST, 1, 1, FULL_HD],
    [Output, InterfaceType.DVI_SL, SL, LineByLine, STANDARD_REFRESH_LIST, 1, 1, FULL_HD],
    [Output, InterfaceType.DVI_SL, SL, Interlaced, INTERLACED_RATES, 1, 1, FULL_HD],
    [Input, InterfaceType.DVI_DL, DL, LineByLine, STANDARD_REFRESH_LIST, 2, 1, DOUBLE_HD],
    [Output, InterfaceType.DVI_DL, DL, LineByLine, STANDARD_REFRESH_LIST, 2, 1, DOUBLE_HD],
    [Output, InterfaceType.DVI_DL, DL, Interlaced, INTERLACED_RATES, 2, 1, FULL_HD],
    [Input, InterfaceType.HDMI_1_3, SL, LineByLine, STANDARD_REFRESH_LIST, 1, 1, FULL_HD],
    [Input, InterfaceType.HDMI_2_0, SL, LineByLine, STANDARD_REFRESH_LIST, 1, 1, FULL_HD],
    [Output, InterfaceType.HDMI_1_3, SL, LineByLine, STANDARD_REFRESH_LIST, 1, 1, FULL_HD],
    [Output, InterfaceType.HDMI_1_3, SL, Interlaced, INTERLACED_RATES, 1, 1, FULL_HD],
    [Output, InterfaceType.HDMI_2_0, SL, LineByLine, STANDARD_REFRESH_LIST, 1, 1, FULL_HD],
    [Output, InterfaceType.HDMI_2_0, SL, Interlaced, INTERLACED_RATES, 1, 1, FULL_HD],
    [Input, InterfaceType.HDMI_1_4, DL, LineByLine, STANDARD_REFRESH_LIST, 2, 1, DOUBLE_HD],
    [Output, InterfaceType.HDMI_1_4, DL, LineByLine, STANDARD_REFRESH_LIST, 2, 1, DOUBLE_HD],
    [Output, InterfaceType.HDMI_1_4, DL, Interlaced, INTERLACED_RATES, 2, 1, FULL_HD],
    [Input, InterfaceType.HDMI_2_0, DL, LineByLine, STANDARD_REFRESH_LIST, 2, 1, DOUBLE_HD],
    [Output, InterfaceType.HDMI_2_0, DL, LineByLine, STANDARD_REFRESH_LIST, 2, 1, DOUBLE_HD],
    [Output, InterfaceType.HDMI_2_0, DL, Interlaced, INTERLACED_RATES, 2, 1, FULL_HD],
    [Input, InterfaceType.DP_1_1_SL, SL, LineByLine, STANDARD_REFRESH_LIST, 1, 1, FULL_HD],
    [Output, InterfaceType.DP_1_1_SL, SL, LineByLine, STANDARD_REFRESH_LIST, 1, 1, FULL_HD],
    [Output, InterfaceType.DP_1_1_SL, SL, Interlaced, INTERLACED_RATES, 1, 1, FULL_HD],
    [Input, InterfaceType.HDMI_2_0, _4k, LineByLine, STANDARD_REFRESH_LIST, 4, 1, UHD],
    [Output, InterfaceType.HDMI_2_0, _4k, LineByLine, STANDARD_REFRESH_LIST, 4, 1, UHD],
    [Output, InterfaceType.HDMI_2_0, _4k, Interlaced, INTERLACED_RATES, 4, 1, FULL_HD],
    [Input, InterfaceType.DP_1_1_DL, DL, LineByLine, STANDARD_REFRESH_LIST, 2, 1, DOUBLE_HD],
    [Output, InterfaceType.DP_1_1_DL, DL, LineByLine, STANDARD_REFRESH_LIST, 2, 1, DOUBLE_HD],
    [Output, InterfaceType.DP_1_1_DL, DL, Interlaced, INTERLACED_RATES, 2, 1, FULL_HD],
    [Input, InterfaceType.DP_1_2, SL, LineByLine, STANDARD_REFRESH_LIST, 1, 1, FULL_HD],
    [Input, InterfaceType.DP_1_2, DL, LineByLine, STANDARD_REFRESH_LIST, 2, 1, DOUBLE_HD],
    [Input, InterfaceType.DP_1_2, _4k, LineByLine, STANDARD_REFRESH_LIST, 4, 1, UHD],
    [Output, InterfaceType.DP_1_2, _4k, LineByLine, STANDARD_REFRESH_LIST, 4, 1, UHD],
    [Output, InterfaceType.DP_1_2, _4k, Interlaced, INTERLACED_RATES, 4, 1, FULL_HD],
  ],
  ketla: [
    [Input, InterfaceType.HDMI_2_0, _4k, LineByLine, KETLA_HDMI_RATES, 8, 1, SVGA],
    [Input, InterfaceType.DP_1_2, _4k, LineByLine, RATES_UP_TO_60, 8, 1, SVGA],
  ],
  zoze: [
    [Input, InterfaceType.DVI_SL, SL, LineByLine, RATES_UP_TO_144, 1, 1, FULL_HD],
    [Input, InterfaceType.DVI_1_4_DL, SL, LineByLine, RATES_UP_TO_144, 1, 1, FULL_HD],
    [Input, InterfaceType.HDMI_1_3, SL, LineByLine, RATES_UP_TO_144, 1, 1, FULL_HD],
    [Input, InterfaceType.HDMI_1_4, SL, LineByLine, RATES_UP_TO_144, 1, 1, FULL_HD],
    [Input, InterfaceType.HDMI_2_0, SL, LineByLine, RATES_UP_TO_144, 1, 1, FULL_HD],
    [Input, InterfaceType.HDBaseT, SL, LineByLine, RATES_UP_TO_144, 1, 1, FULL_HD],
    [Input, InterfaceType.DVI_1_4_DL, DL, LineByLine, RATES_UP_TO_144, 2, 1, DOUBLE_HD],
    [Input, InterfaceType.HDMI_1_4, DL, LineByLine, RATES_UP_TO_144, 2, 1, DOUBLE_HD],
    [Input, InterfaceType.HDMI_2_0, DL, LineByLine, RATES_UP_TO_144, 2, 1, DOUBLE_HD],
    [Input, InterfaceType.HDBaseT, DL, LineByLine, RATES_UP_TO_144, 2, 1, DOUBLE_HD],
    [Input, InterfaceType.DP_1_1_DL, DL, LineByLine, RATES_UP_TO_144, 2, 1, DOUBLE_HD],
    [Input, InterfaceType.HDBaseT, _4k, LineByLine, RATES_UP_TO_144, 2, 1, DOUBLE_HD],
    [Input, InterfaceType.DP_1_2, SL, LineByLine, RATES_UP_TO_144, 4, 1, UHD],
    [Input, InterfaceType.DP_1_2, DL, LineByLine, RATES_UP_TO_144, 4, 1, UHD],
    [Input, InterfaceType.DP_1_2, _4k, LineByLine, RATES_UP_TO_144, 4, 1, UHD],
    [Input, InterfaceType.HDMI_2_0, _4k, LineByLine, RATES_UP_TO_144, 4, 1, UHD],
    [Output, InterfaceType.DVI_SL, SL, LineByLine, RATES_UP_TO_144, 1, 1, FULL_HD],
    [Output, InterfaceType.DVI_1_4_DL, SL, LineByLine, RATES_UP_TO_144, 1, 1, FULL_HD],
  ],
};

/**
 * A model belongs to one list at most. If it stood in two, the series that comes first in
 * TIMING_SERIES would win.
 */
const MODELS: Record<TimingSeries, ModelList> = {
  tavik: [ModelId.Tavik, ModelId.Morv],
  selm: [ModelId.Selm1, ModelId.Selm2],
  ketla: [ModelId.KetlaPro],
  zoze: VIDEO_SPLICER_MODELS,
};

/**
 * Walks the series in their fixed order and names the fields of each tuple. The rows keep their
 * order from ROWS, and every descriptor gets NoStandard as its standard, since the limits are for
 * custom timings.
 */
export const CUSTOM_TIMING_DESCRIPTORS: readonly CustomTimingDescriptor[] = TIMING_SERIES.flatMap((deviceType) =>
  ROWS[deviceType].map(
    ([inputType, interfaceType, capacity, interlaced, customRefreshList, wStep, hStep, customDefault]) => ({
      standardType: EdidTimingStandard.NoStandard,
      deviceType,
      inputType,
      interfaceType,
      capacity,
      interlaced,
      customRefreshList,
      wStep,
      hStep,
      customDefault,
    }),
  ),
);

/**
 * Gives undefined for a model in none of the lists, such as Zarn1. Check for that before building
 * a key, because deviceType must be a series.
 */
export function getTimingSeries(modelId: ModelId): TimingSeries | undefined {
  return TIMING_SERIES.find((series) => MODELS[series].includes(modelId));
}

/**
 * Compares all five fields strictly and ignores any others, so a whole descriptor can serve as the
 * key. The result is the shared row itself, not a copy. No custom timing shows in two ways: a selm
 * SDI_12G output has no row and gives undefined, while a tavik one gives a row with steps of 0.
 */
export function findCustomTimingDescriptor(key: CustomTimingKey): CustomTimingDescriptor | undefined {
  return CUSTOM_TIMING_DESCRIPTORS.find(
    (row) =>
      row.deviceType === key.deviceType &&
      row.inputType === key.inputType &&
      row.interfaceType === key.interfaceType &&
      row.capacity === key.capacity &&
      row.interlaced === key.interlaced,
  );
}
