// The operator's choice in a timing form: a standard resolution, a size of their own, or every length by itself.
import { EdidTimingStandard, InterlaceMode, TimingField, TimingSelect } from '../../foundation/enums/timing';
import { readDeviceBaseInfo, readDeviceXml } from '../../foundation/stores/readDeviceSections';
import {
  type CustomTimingDescriptor,
  findCustomTimingDescriptor,
  getTimingSeries,
  STANDARD_REFRESH_LIST,
} from '../../foundation/tables/customTimings';
import type { ThumbTiming, Timing } from '../../foundation/types/timing';
import type { DeviceInterface } from '../settings/interfaceSetting';
import type { ThumbField } from './groupTiming';
import {
  FRAME_RATE_SCALE,
  findResolutionEntry,
  getSuperScreenEdidResolutions,
  type ResolutionEntry,
} from './resolutions';
import type { BothTimings } from './splitTiming';
import { AXIS_LENGTHS, DEFAULT_RANGE_LIMITS, getInterfaceTimingRanges, type TimingRanges } from './timingRanges';

export interface TimingChoice extends BothTimings {
  select: TimingSelect;
  /** The key of the standard resolution. It is empty when the timing is not one of these. */
  resolution: string;
}

/** The values that are allowed by the connector that bounds the form. */
export interface TimingOffer {
  entries: readonly ResolutionEntry[];
  ranges: TimingRanges;
  /** The frame rates of a custom size, in hertz. */
  customRates: readonly number[];
  /** The steps and the first size of a custom timing, if the connector takes one. Some have no first size. */
  custom?: Pick<CustomTimingDescriptor, 'wStep' | 'hStep'> & Partial<Pick<CustomTimingDescriptor, 'customDefault'>>;
  /** Whether the device works out the rates of custom sizes and of some resolutions. */
  isDynamic: boolean;
}

const FULL_HD = { width: 1920, height: 1080, refresh: 60 };

export function readTimingOffer(connector: DeviceInterface | undefined): TimingOffer {
  const custom = { wStep: 1, hStep: 1 };
  if (!connector) {
    return { entries: [], ranges: DEFAULT_RANGE_LIMITS, customRates: STANDARD_REFRESH_LIST, custom, isDynamic: false };
  }
  const { sn, auxiliaryInfo } = connector;
  const [device, description] = [readDeviceBaseInfo(sn), readDeviceXml(sn)];
  const workMode = device?.mode?.workMode;
  const entries = getSuperScreenEdidResolutions({ description, workMode, interface: connector });
  const series = device && getTimingSeries(device.modelId);
  const { type: interfaceType, interfaceType: inputType, capacity } = auxiliaryInfo.connectorInfo;
  const key = { inputType, interfaceType, capacity, interlaced: InterlaceMode.LineByLine };
  const row = series && findCustomTimingDescriptor({ deviceType: series, ...key });
  return {
    entries,
    ranges: admitDescriptor(getInterfaceTimingRanges(workMode, connector, description), row),
    customRates: row?.customRefreshList ?? STANDARD_REFRESH_LIST,
    custom: row ? (row.wStep > 0 ? row : undefined) : custom,
    isDynamic: entries.some(({ autoRefresh }) => autoRefresh),
  };
}

/**
 * Widens the ranges that apply without a description to what the connector is known to take. Else the form would refuse
 * its own first size, and leave out the highest frame rates.
 */
function admitDescriptor(ranges: TimingRanges, row: CustomTimingDescriptor | undefined): TimingRanges {
  const { width, height, frame, ...others } = ranges.presetRanges;
  if (!row?.wStep || frame !== DEFAULT_RANGE_LIMITS.presetRanges.frame) return ranges;
  const { customDefault, customRefreshList } = row;
  const presetRanges = {
    ...others,
    width: { ...width, min: Math.min(width.min, customDefault.width) },
    height: { ...height, min: Math.min(height.min, customDefault.height) },
    frame: { min: Math.min(frame.min, ...customRefreshList), max: Math.max(frame.max, ...customRefreshList) },
  };
  return { ...ranges, presetRanges };
}

/** Gives what the form shows for the timing that a connector or screen has now. An imported EDID counts as custom. */
export function toTimingChoice(
  timings: BothTimings,
  select: TimingSelect,
  entries: readonly ResolutionEntry[],
): TimingChoice {
  const { thumbTiming } = timings;
  const found =
    findResolutionEntry(thumbTiming, entries, false) ??
    entries.find(
      (entry) =>
        entry.width === thumbTiming.width &&
        entry.height === thumbTiming.height &&
        entry.interlaced === thumbTiming.interlaced,
    );
  const isCustom = select === TimingSelect.edidFile || (entries.length > 0 && !found);
  return {
    ...timings,
    select: select !== TimingSelect.presetTiming && isCustom ? TimingSelect.custom : select,
    resolution: found?.key ?? '',
  };
}

/** Takes a standard resolution into the choice, and keeps its frame rate where that goes with it. */
export function chooseResolution(choice: TimingChoice, { entries }: TimingOffer): TimingChoice {
  const entry = entries.find(({ key }) => key === choice.resolution);
  if (!entry) return choice;
  const { width, height, interlaced, standardType } = entry;
  const rates = listRates(entry);
  const { frame } = choice.thumbTiming;
  const nearest = rates.includes(frame) || rates.length === 0 ? frame : pickNearest(frame, rates);
  return { ...choice, thumbTiming: { width, height, interlaced, standardType, frame: nearest } };
}

/** Gives the standard resolution that comes nearest to the size in the form. */
export function startStandard(choice: TimingChoice, offer: TimingOffer): TimingChoice {
  const { width, height } = choice.thumbTiming;
  const distance = (entry: ResolutionEntry) => Math.abs(entry.width - width) + Math.abs(entry.height - height);
  const nearest = offer.entries.toSorted((a, b) => distance(a) - distance(b))[0];
  const isKnown = offer.entries.some(({ key }) => key === choice.resolution);
  return chooseResolution(isKnown ? choice : { ...choice, resolution: nearest?.key ?? '' }, offer);
}

/** Lists the frame rates of a resolution in hertz. */
export const listRates = ({ refreshList }: Pick<ResolutionEntry, 'refreshList'>) =>
  refreshList.map((rate) => rate / FRAME_RATE_SCALE);

export const pickNearest = (wanted: number, numbers: readonly number[]): number =>
  numbers.reduce(
    (nearest, one) => (Math.abs(one - wanted) < Math.abs(nearest - wanted) ? one : nearest),
    numbers[0] ?? wanted,
  );

/**
 * A custom size is always progressive. It begins with what the connector proposes, or else with the size that is there.
 */
export function startCustom(choice: TimingChoice, { custom }: TimingOffer): TimingChoice {
  const { width, height, frame } = choice.thumbTiming;
  const begun = width > 0 && height > 0 ? { width, height, refresh: frame } : FULL_HD;
  const { refresh, ...size } = custom?.customDefault ?? begun;
  return {
    ...choice,
    thumbTiming: {
      ...size,
      frame: refresh,
      interlaced: InterlaceMode.LineByLine,
      standardType: EdidTimingStandard.NoStandard,
    },
  };
}

/** Finds the field in which two choices differ. A change of the resolution counts as one of its width. */
export function findChangedThumbField(before: ThumbTiming, now: ThumbTiming): ThumbField | undefined {
  return (['width', 'height', 'frame', 'hBlank'] as const).find((field) => before[field] !== now[field]);
}

export function findChangedTimingField(before: Timing, now: Timing): TimingField | undefined {
  if (before.refresh !== now.refresh) return TimingField.refresh;
  if (before.interlaced !== now.interlaced) return TimingField.interlaced;
  for (const axis of ['horizontal', 'vertical'] as const) {
    const changed = ([...AXIS_LENGTHS, 'syncPolarity'] as const).find((name) => before[axis][name] !== now[axis][name]);
    if (changed) return TimingField[`${axis}_${changed}`];
  }
  return undefined;
}

const AUDIO_BLANKING = 110;
/** The bits that embedded audio takes in a second, which has 48 000 samples. */
const AUDIO_BITS = 48_000 * 32;

/** Gives the least horizontal blanking that leaves room for embedded audio. */
export const getAudioHBlankThreshold = (lineCount: number, rateHz: number) =>
  lineCount > 0 && rateHz > 0 ? Math.ceil(AUDIO_BITS / (lineCount * rateHz) + AUDIO_BLANKING) : AUDIO_BLANKING;
