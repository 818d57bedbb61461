/*
 * Turns a timing offer into the rows of a form that edits one TimingEntry. The chosen type decides
 * which rows are offered, and the offer supplies their options and ranges. Changing the type, the
 * resolution or reduced blanking also runs a completing step, which rewrites dependent parts of
 * the choice so that they fit together. The frame rates come from the last review held in the
 * entry, so they are only as fresh as that review.
 */
import type { Field, Option } from '../../../kit/form/section';
import type { Draft, DraftSection } from '../../../kit/form/useDraft';
import { EdidTimingStandard, TimingSelect } from '../../foundation/enums/timing';
import type { MessageId } from '../../foundation/messages/lookup';
import { formatHertz, formatSize } from '../../foundation/utils/formatTiming';
import { stepOf, type TimingReview } from './reviewTiming';
import { chooseResolution, startCustom, startStandard, type TimingChoice, type TimingOffer } from './timingChoice';
import { type AxisLength, getAdvancedTimingRanges } from './timingRanges';

/** The contents of the form: the choice, and the result of its last review. */
export interface TimingEntry {
  choice: TimingChoice;
  found: Pick<TimingReview, 'rates' | 'notes' | 'suggestion'>;
  /** What file the stored timing came from. An EDID has no name. */
  file?: string | boolean;
}

type TimingFormField = Field<Draft<TimingEntry>, TimingEntry>;
export type TimingSection = DraftSection<TimingEntry>;

interface FieldRules {
  offer: TimingOffer;
  /** Whether one of the connectors takes advanced values. */
  hasAdvanced: boolean;
  /** Whether the frame rate is typed in a field of its own. */
  hasFreeRate?: boolean;
  /** The reason why nothing can be changed now. */
  obstacle?: MessageId;
}

const { presetThumbTiming, custom, presetTiming } = TimingSelect;

/**
 * Returns the id unchanged; its parameter type makes the compiler reject a string that is no
 * message id.
 */
const textId = (id: MessageId) => id;

/** Makes the rows of the timing form, one section for the picture and one for each axis of an advanced timing. */
export function createTimingSections({ offer, hasAdvanced, hasFreeRate, obstacle }: FieldRules): TimingSection[] {
  // The offer's custom size is renamed because custom already names the TimingSelect member that
  // the rows below compare with.
  const { entries, ranges, custom: ownSize } = offer;
  const { presetRanges } = ranges;
  // Every row shares this function, so an obstacle applies to the whole form at once.
  const findObstacle = () => obstacle;
  const toRates = (rates: readonly number[]): Option[] =>
    rates.map((rate) => ({ value: rate, labelId: formatHertz(rate) }));
  // Lifts a change of the choice to the whole entry. The review result and the file stay as they
  // were.
  const withChoice = (change: (choice: TimingChoice) => TimingChoice) => (entry: TimingEntry) => ({
    ...entry,
    choice: change(entry.choice),
  });
  const isSelected =
    (...modes: TimingSelect[]) =>
    ({ choice }: TimingEntry) =>
      modes.includes(choice.select);

  // A type is listed only if the offer supports it. Without standard resolutions or a custom size,
  // but with advanced values, presetTiming is the sole option.
  const modes: Option[] = [
    ...(entries.length > 0 ? [{ value: presetThumbTiming, labelId: textId('device-attribute-standard') }] : []),
    ...(ownSize ? [{ value: custom, labelId: textId('device-attribute-custom') }] : []),
    ...(hasAdvanced ? [{ value: presetTiming, labelId: textId('device-attribute-edid-advanced') }] : []),
  ];

  const picture: TimingFormField[] = [
    {
      kind: 'select',
      path: 'choice.select',
      labelId: textId('device-attribute-type'),
      findObstacle,
      options: () => modes,
      complete: withChoice((choice) => {
        // A new type needs a timing that suits it, so standard and custom each start from the
        // offer. Advanced keeps the present lengths.
        if (choice.select === presetThumbTiming) return startStandard(choice, offer);
        return choice.select === custom ? startCustom(choice, offer) : choice;
      }),
    },
    {
      kind: 'select',
      path: 'choice.resolution',
      labelId: textId('device-attribute-resolution'),
      findObstacle,
      isOffered: isSelected(presetThumbTiming),
      options: () => entries.map((entry) => ({ value: entry.key, labelId: formatSize(entry) })),
      complete: withChoice((choice) => chooseResolution(choice, offer)),
    },
    ...(['width', 'height'] as const).map(
      (side): TimingFormField => ({
        kind: 'number',
        path: `choice.thumbTiming.${side}`,
        isExact: true,
        findObstacle,
        labelId: textId(side === 'width' ? 'input-edid-width' : 'input-edid-height'),
        isOffered: isSelected(custom),
        // The step comes last in the spread, so it replaces the one in the connector's range.
        range: () => ({ ...presetRanges[side], step: stepOf(side, offer) }),
      }),
    ),
    {
      kind: 'select',
      path: 'choice.thumbTiming.frame',
      labelId: textId('device-attribute-hz'),
      findObstacle,
      isOffered: (entry) => !hasFreeRate && isSelected(presetThumbTiming, custom)(entry),
      options: ({ value: { choice, found } }) => {
        const { frame } = choice.thumbTiming;
        const { min, max } = presetRanges.frame;
        const rates = found.rates.filter((rate) => rate >= min && rate <= max);
        // The current rate stays selectable even if the review or the range leaves it out. With a
        // range of 23.98 to 120, rates of 24, 60 and 144 and a current 50, the list is 24, 50, 60.
        return toRates(rates.includes(frame) ? rates : [...rates, frame].sort((a, b) => a - b));
      },
    },
    {
      kind: 'switch',
      path: 'choice.thumbTiming.standardType',
      labelId: textId('timing-reduced-blanking'),
      findObstacle,
      isOffered: isSelected(custom),
      // The field stores a standard, not a boolean, so the switch counts as on only for CVT_RBV3.
      standIn: ({ choice }) => choice.thumbTiming.standardType === EdidTimingStandard.CVT_RBV3,
      complete: withChoice(({ thumbTiming: { hBlank: _old, ...thumbTiming }, ...choice }) => {
        const isOn = Boolean(thumbTiming.standardType);
        const { CVT_RBV3, NoStandard } = EdidTimingStandard;
        // The old blanking was dropped above. Turning the switch on starts it at the minimum, 80
        // by default; turning it off spreads false, which adds nothing and leaves the timing
        // without hBlank.
        const blanking = isOn && { hBlank: presetRanges.hBlank.min };
        return { ...choice, thumbTiming: { ...thumbTiming, standardType: isOn ? CVT_RBV3 : NoStandard, ...blanking } };
      }),
    },
    {
      kind: 'number',
      path: 'choice.thumbTiming.hBlank',
      labelId: textId('timing-hblank'),
      findObstacle,
      isOffered: ({ choice: { select, thumbTiming } }) =>
        select === custom && thumbTiming.standardType === EdidTimingStandard.CVT_RBV3,
      range: () => presetRanges.hBlank,
    },
    {
      kind: 'number',
      path: 'choice.timing.refresh',
      labelId: textId('device-attribute-hz'),
      findObstacle,
      unit: { suffix: 'Hz', step: 0.01 },
      isOffered: isSelected(presetTiming),
      range: () => ranges.advanceRange.refresh,
    },
    {
      kind: 'switch',
      path: 'choice.timing.interlaced',
      labelId: textId('device-attribute-interlaced'),
      findObstacle,
      isOffered: isSelected(presetTiming),
    },
  ];

  const toLength =
    (axis: 'horizontal' | 'vertical') =>
    (length: AxisLength, labelId: MessageId): TimingFormField => ({
      kind: 'number',
      path: `choice.timing.${axis}.${length}`,
      labelId,
      findObstacle,
      isOffered: isSelected(presetTiming),
      // Worked out from the current choice, because each length limits the others. With a total of
      // 2200, active 1920, front porch 88 and sync 44, the front porch may reach 2200 - 1920 - 44
      // = 236, and the total may not fall below 2052, unless the connector's own range is tighter.
      range: ({ choice }) => getAdvancedTimingRanges(choice.timing, ranges.advanceRange)[axis][length],
    });

  const toAxis = (axis: 'horizontal' | 'vertical', titleId: MessageId): TimingSection => {
    const field = toLength(axis);
    return {
      titleId,
      fields: [
        field('totalTime', 'timing-total'),
        field('addTime', 'timing-active'),
        field('frontPorch', 'timing-front-porch'),
        field('sync', 'timing-sync-width'),
        {
          kind: 'switch',
          path: `choice.timing.${axis}.syncPolarity`,
          labelId: textId('timing-sync-polarity'),
          findObstacle,
          isOffered: isSelected(presetTiming),
        },
      ],
    };
  };

  // All three sections are returned whatever the type, but the rows of both axes are offered only
  // for presetTiming.
  return [
    { titleId: textId('device-attribute-edid'), fields: picture },
    toAxis('horizontal', 'timing-horizontal'),
    toAxis('vertical', 'timing-vertical'),
  ];
}
