import { isEqual } from '../../../common/isEqual';
import { isSuccess } from '../../api/client/serviceReply';
import { postInterfaceThumbtiming2Timing } from '../../api/endpoints/interfaceTiming';
import { EdidTimingStandard, OverBandwidthStatus, TimingField, TimingSelect } from '../../foundation/enums/timing';
import { colon } from '../../foundation/messages/colon';
import { formatMessage, type MessageId } from '../../foundation/messages/lookup';
import { readDeviceScreenList } from '../../foundation/stores/readDeviceSections';
import type { Timing } from '../../foundation/types/timing';
import type { DeviceInterface } from '../settings/interfaceSetting';
import { getConnectorTypeName, nameConnector } from './connectorLabel';
import { checkInterfaceGroupTiming, type TimingCheckResult } from './groupTiming';
import { FRAME_RATE_SCALE } from './resolutions';
import { doubleTimingForSplit, halveTimingForSplit, isSplitConnector } from './splitTiming';
import {
  findChangedThumbField,
  findChangedTimingField,
  getAudioHBlankThreshold,
  listRates,
  pickNearest,
  type TimingChoice,
  type TimingOffer,
} from './timingChoice';
import { type AxisLength, type Bounds, getTimingStepViolations } from './timingRanges';
import {
  BANDWIDTH_TIP_TEXTS,
  getEdidTimingLimitWarning,
  getOutputBandwidthTips,
  mergeFrameAndTagRanges,
} from './timingSummaries';

/** The result of a check of the operator's choice by the devices and their descriptions. */
export interface TimingReview {
  /** The choice, as it was entered or as it had to be changed. */
  choice: TimingChoice;
  /** The frame rates on offer, in hertz. */
  rates: readonly number[];
  /** The notes that the operator should read before applying. */
  notes: readonly string[];
  /** The allowed range of the changed field, by its path. */
  ranges: Readonly<Record<string, Bounds>>;
  /** The reason why the choice cannot be applied. */
  error?: string;
  /** The nearest choice that could be applied. */
  suggestion?: TimingChoice;
  /** The reason why the choice was taken back. */
  warning?: string;
}

interface TimingQuestion {
  offer: TimingOffer;
  /** The connectors that get the timing. The first one bounds the form. */
  interfaces: readonly DeviceInterface[];
  /** The last choice that was reviewed, and the new one. */
  before: TimingChoice;
  now: TimingChoice;
}

const isOver = ({ isStandard, overBandWidthStatus }: TimingCheckResult) =>
  isStandard && overBandWidthStatus !== OverBandwidthStatus.notOver;

/** Checks a choice with all devices that it concerns. Without an answer from them it may be applied unchanged. */
export const reviewTiming = (question: TimingQuestion): Promise<TimingReview> =>
  question.now.select === TimingSelect.presetTiming ? reviewAdvanced(question) : reviewThumb(question);

async function reviewThumb({ offer, interfaces, before, now }: TimingQuestion): Promise<TimingReview> {
  const isCustom = now.select === TimingSelect.custom;
  const isResolution = !isCustom && before.resolution !== now.resolution;
  const field = isResolution ? 'width' : (findChangedThumbField(before.thumbTiming, now.thumbTiming) ?? 'width');
  const { thumbTiming } = doubleTimingForSplit(now, interfaces[0]);
  const results = await checkInterfaceGroupTiming(interfaces, { tag: field, thumbTiming, select: now.select });
  const allowed = mergeFrameAndTagRanges(results);
  const entry = offer.entries.find(({ key }) => key === now.resolution);
  const listed = isCustom ? offer.customRates : entry ? listRates(entry) : [];
  const isDynamic = isCustom ? offer.isDynamic : (entry?.autoRefresh ?? false);
  const found = isDynamic ? allowed.frameList.map((rate) => rate / scaleOf(results)) : [];
  const isCarried = (rate: number) => Math.floor(rate * scaleOf(results)) <= allowed.frameMax;
  const rates = found.length > 0 ? found : listed.filter(isCarried);
  const range = allowed.tagRange && halveRange(allowed.tagRange, interfaces, field === 'width' || field === 'hBlank');
  const review: TimingReview = { choice: now, rates, notes: describeTips(results), ranges: {} };
  // The results are about the choice as it was entered, and would tell of faults that the corrected one does not have.
  const reviewCorrected = (corrected: TimingChoice) =>
    reviewThumb({ offer, interfaces, before: corrected, now: corrected });

  // A form that has just opened only reports the faults of the present timing, and changes nothing.
  if (isEqual(before, now)) return withNotes({ ...review, error: nameOverloaded(results) }, interfaces);
  const { frame } = now.thumbTiming;
  const isUnsupported = found.length > 0 && !found.includes(frame);
  const isSize = field === 'width' || field === 'height';
  if (isDynamic) {
    const supported = found.length > 0 ? pickNearest(frame, found) : frame;
    const isSlowest = supported === found[0];
    if (isSize && !isResolution && range && isSlowest) review.ranges = { [`choice.thumbTiming.${field}`]: range };
    if (!results.some(isOver) && !isUnsupported) return withNotes(review, interfaces);
    if (field === 'frame') return takeBack(review, before, results);
    const fitSide = (bounds: Bounds) => ({
      [field]: fitToStep(now.thumbTiming[field] ?? 0, bounds, stepOf(field, offer)),
    });
    if (found.length === 0) {
      // No frame rate makes it fit, so the size has to give way.
      if (!isSize || isResolution || !range || range.min > range.max) return takeBack(review, before, results);
      return reviewCorrected({ ...now, thumbTiming: { ...now.thumbTiming, ...fitSide(range) } });
    }
    const size = isSize && !isResolution && range && isSlowest ? fitSide(range) : {};
    const corrected = { ...now, thumbTiming: { ...now.thumbTiming, ...size, frame: supported } };
    return { ...(await reviewCorrected(corrected)), ranges: review.ranges };
  }

  if (!results.some(isOver)) return withNotes(review, interfaces);
  if (isCustom) return withNotes({ ...review, error: nameOverloaded(results) }, interfaces);
  if (field !== 'frame') return takeBack(review, before, results);
  const fitting = range ? rates.filter((rate) => rate >= range.min && rate <= range.max) : [];
  if (fitting.length === 0) return takeBack(review, before, results);
  return reviewCorrected({ ...now, thumbTiming: { ...now.thumbTiming, frame: pickNearest(frame, fitting) } });
}

/** Puts the old choice back into the form, and tells the operator the reason. */
function takeBack(review: TimingReview, before: TimingChoice, results: readonly TimingCheckResult[]): TimingReview {
  const warning = nameOverloaded(results) ?? formatMessage({ id: 'device-edid-timing-limit-over-max-warning' });
  return { ...review, choice: before, notes: [], warning };
}

async function reviewAdvanced({ offer, interfaces, before, now }: TimingQuestion): Promise<TimingReview> {
  const isStart = before.select !== TimingSelect.presetTiming;
  const choice = isStart
    ? { ...now, timing: withEdits(await fetchTiming(now, interfaces[0]), before.timing, now.timing) }
    : now;
  const flaws = listStepFlaws(choice.timing, offer);
  const review: TimingReview = { choice, rates: [], notes: [], ranges: {} };
  if (flaws.length > 0) return { ...review, error: flaws.join('\n') };

  const tag = (!isStart && findChangedTimingField(before.timing, choice.timing)) || TimingField.refresh;
  const { timing } = doubleTimingForSplit(choice, interfaces[0]);
  const results = await checkInterfaceGroupTiming(interfaces, { tag, timing });
  const error = describeLimit(results);
  const { tagRange } = mergeFrameAndTagRanges(results);
  const isHorizontal = TimingField[tag]?.startsWith('horizontal') ?? false;
  const range = tagRange && halveRange(tagRange, interfaces, isHorizontal);
  const suggested = error && range && suggestTiming(choice.timing, tag, range, offer);
  return withNotes(
    {
      ...review,
      notes: describeTips(results),
      error,
      ...(suggested && { suggestion: { ...choice, timing: suggested } }),
    },
    interfaces,
  );
}

/** Gives the timing with the changed field at the nearest value that all connectors allow, if there is another. */
function suggestTiming(
  timing: Timing,
  tag: TimingField,
  range: Bounds,
  { ranges: { advanceRange } }: TimingOffer,
): Timing | undefined {
  if (range.min > range.max) return undefined;
  if (tag === TimingField.refresh) {
    const refresh = clamp(timing.refresh, range);
    return refresh === timing.refresh ? undefined : { ...timing, refresh };
  }
  const [axis, length] = (TimingField[tag] ?? '').split('_') as ['horizontal' | 'vertical', AxisLength];
  const old = timing[axis]?.[length];
  if (old === undefined || old === clamp(old, range)) return undefined;
  const changed = { ...timing[axis], [length]: fitToStep(old, range, advanceRange[axis][length].step || 1) };
  const least = changed.addTime + changed.frontPorch + changed.sync;
  return { ...timing, [axis]: { ...changed, totalTime: Math.max(changed.totalTime, least) } };
}

const pickChanges = <Part extends object>(before: Part, now: Part): Partial<Part> =>
  Object.fromEntries(
    Object.entries(now).filter(([name, value]) => !isEqual(value, before[name as keyof Part])),
  ) as Partial<Part>;

/** Gives the lengths of a device with what the operator has already changed while the device was asked for them. */
const withEdits = (fetched: Timing, before: Timing, now: Timing): Timing => ({
  ...fetched,
  ...pickChanges(before, now),
  horizontal: { ...fetched.horizontal, ...pickChanges(before.horizontal, now.horizontal) },
  vertical: { ...fetched.vertical, ...pickChanges(before.vertical, now.vertical) },
});

/** Asks the device for the lengths that go with the size and rate. Without an answer the old ones stay. */
async function fetchTiming(choice: TimingChoice, connector: DeviceInterface | undefined): Promise<Timing> {
  if (!connector) return choice.timing;
  const { interfaceId, sn } = connector;
  const { thumbTiming } = doubleTimingForSplit(choice, connector);
  const reply = await postInterfaceThumbtiming2Timing([{ interfaceId, thumbTiming }], { sn });
  const timing = isSuccess(reply) ? reply.data?.[0]?.timing : undefined;
  if (!timing) return choice.timing;
  return halveTimingForSplit({ thumbTiming, timing }, connector).timing;
}

const LENGTH_TEXTS: Readonly<Record<AxisLength, MessageId>> = {
  totalTime: 'timing-total',
  addTime: 'timing-active',
  frontPorch: 'timing-front-porch',
  sync: 'timing-sync-width',
};

export const AXIS_TEXTS = { horizontal: 'timing-horizontal', vertical: 'timing-vertical' } as const;

const listStepFlaws = (timing: Timing, { ranges: { advanceRange } }: TimingOffer): string[] =>
  (['horizontal', 'vertical'] as const).flatMap((axis) =>
    getTimingStepViolations(timing[axis], advanceRange[axis]).map((length) =>
      formatMessage(
        { id: 'timing-step-error' },
        {
          field: `${formatMessage({ id: AXIS_TEXTS[axis] })}${colon()}${formatMessage({ id: LENGTH_TEXTS[length] })}`,
          step: advanceRange[axis][length].step,
        },
      ),
    ),
  );

const describeTips = (results: readonly TimingCheckResult[]) =>
  getOutputBandwidthTips(results).map(({ type, tips }) =>
    formatMessage({ id: BANDWIDTH_TIP_TEXTS[tips] }, { type: getConnectorTypeName(type) }),
  );

/** Asks once more for a choice that is about to be sent, since the colours may have changed after its review. */
export async function findOverload(interfaces: readonly DeviceInterface[], choice: TimingChoice) {
  const { select, thumbTiming, timing } = choice;
  const isAdvanced = select === TimingSelect.presetTiming;
  const wish = isAdvanced ? { tag: TimingField.refresh, timing } : { tag: 'width' as const, thumbTiming, select };
  const results = await checkInterfaceGroupTiming(interfaces, wish);
  return isAdvanced ? describeLimit(results) : nameOverloaded(results);
}

/** Says why a full timing cannot be had. It can as long as one connector of each physical group carries it. */
function describeLimit(results: readonly TimingCheckResult[]): string | undefined {
  const id = getEdidTimingLimitWarning(false, results);
  return id && formatMessage({ id });
}

/** Names every connector that cannot carry the choice. */
function nameOverloaded(results: readonly TimingCheckResult[]): string | undefined {
  const over = results.filter(isOver);
  const isShared = new Set(over.map(({ record }) => record.sn)).size > 1;
  const lines = over.map(({ record: { sn, interfaceId, type }, overBandWidthStatus }) => {
    const isTooLow = overBandWidthStatus === OverBandwidthStatus.isOverMin;
    const id = isTooLow ? 'bandwidth-exceeded-msg-edid-min-over' : 'bandwidth-exceeded-msg-edid-max-over';
    const slotNumber = nameConnector(sn, interfaceId, isShared);
    return formatMessage({ id }, { slotNumber, interfaceType: getConnectorTypeName(type) });
  });
  return lines.length > 0 ? lines.join('\n') : undefined;
}

/** Embedded audio travels in the horizontal blanking. */
function withNotes(review: TimingReview, interfaces: readonly DeviceInterface[]): TimingReview {
  const { select, timing, thumbTiming } = review.choice;
  const isAdvanced = select === TimingSelect.presetTiming;
  const blanking = isAdvanced ? timing.horizontal.totalTime - timing.horizontal.addTime : (thumbTiming.hBlank ?? 0);
  const isChosen = isAdvanced || (thumbTiming.standardType === EdidTimingStandard.CVT_RBV3 && blanking > 0);
  const value = isAdvanced
    ? getAudioHBlankThreshold(timing.vertical.totalTime, timing.refresh)
    : getAudioHBlankThreshold(thumbTiming.height, thumbTiming.frame);
  const audible = interfaces.filter(({ audio }) => audio);
  if (!isChosen || blanking >= value || audible.length === 0) return review;
  const screens = [...new Set(audible.flatMap(listScreenNames))].join(', ');
  const note = screens
    ? formatMessage({ id: 'device-attribute-screen-audio-no-support' }, { value, screens })
    : formatMessage({ id: 'device-attribute-resolution-audio-no-support' }, { value });
  return { ...review, notes: [...review.notes, note] };
}

/** Lists the names of the screens that a connector shows. An output belongs to a screen, and an input to none. */
const listScreenNames = ({ sn, interfaceId }: DeviceInterface): string[] =>
  readDeviceScreenList(sn)
    .filter(({ mosaic }) => mosaic.outputs.some((output) => output.interfaceId === interfaceId))
    .map(({ general }) => general.name);

const scaleOf = (results: readonly TimingCheckResult[]) => results[0]?.frame.scale || FRAME_RATE_SCALE;

const clamp = (value: number, { min, max }: Bounds) => Math.min(Math.max(value, min), max);

/** Gives the step in which a connector counts one side of the picture. */
export function stepOf(side: string, { ranges: { presetRanges }, custom }: TimingOffer): number {
  const [range, own] = side === 'width' ? [presetRanges.width, custom?.wStep] : [presetRanges.height, custom?.hStep];
  return Math.max(range.step, own || 1);
}

/** Rounds a length to the steps of the connector, because the limit of its bandwidth seldom is one of them. */
function fitToStep(size: number, bounds: Bounds, step: number): number {
  const limited = clamp(size, bounds);
  const below = limited - (limited % step);
  return below < bounds.min ? below + step : below;
}

/** Halves a range for connectors in Split mode, whose devices count the width of both pictures together. */
const halveRange = ({ min, max }: Bounds, [first]: readonly DeviceInterface[], isWidth: boolean): Bounds =>
  first && isWidth && isSplitConnector(first) ? { min: min / 2, max: max / 2 } : { min, max };
