// Sums up the timing checks of several connectors for the operator.
import { InterfaceType } from '../../foundation/enums/interface';
import { OverBandwidthStatus } from '../../foundation/enums/timing';
import type { MessageId } from '../../foundation/messages/lookup';
import { intersectLists } from '../lists/listComparison';
import type { TimingCheckResult } from './groupTiming';
import type { Bounds } from './timingRanges';

/** The fault of the connectors of one type. */
export enum BandwidthTip {
  allNoOutput = 0,
  someNoOutput = 1,
  allOverBandwidth = 2,
  someOverBandwidth = 3,
}

export const BANDWIDTH_TIP_TEXTS: Readonly<Record<BandwidthTip, MessageId>> = {
  [BandwidthTip.allNoOutput]: 'device-attribute-error-tips-0',
  [BandwidthTip.someNoOutput]: 'device-attribute-error-tips-1',
  [BandwidthTip.allOverBandwidth]: 'device-attribute-error-tips-2',
  [BandwidthTip.someOverBandwidth]: 'device-attribute-error-tips-3',
};

const isOver = ({ overBandWidthStatus }: TimingCheckResult) => overBandWidthStatus !== OverBandwidthStatus.notOver;

function groupBy<Key>(results: readonly TimingCheckResult[], keyOf: (result: TimingCheckResult) => Key) {
  const groups = new Map<Key, TimingCheckResult[]>();
  for (const result of results) groups.set(keyOf(result), [...(groups.get(keyOf(result)) ?? []), result]);
  return groups;
}

/** Groups results by physical group, because the connectors of a group share their bandwidth. */
const byPhysicalGroup = (results: readonly TimingCheckResult[]) => [
  ...groupBy(results, ({ record: { sn, interfaceId, auxiliaryInfo } }) =>
    auxiliaryInfo.group.physicalGroupId ? `group ${auxiliaryInfo.group.physicalGroupId} ${sn}` : `${interfaceId} ${sn}`,
  ).values(),
];

export function countInterfaceGroups(results: readonly TimingCheckResult[]) {
  const groups = byPhysicalGroup(results);
  const over = groups.flat().filter(isOver);
  return {
    groupLength: groups.length,
    overBandwithNumber: over.length,
    overBandWidthStatus: over.at(-1)?.overBandWidthStatus ?? OverBandwidthStatus.notOver,
    groupAllOverBandWithNumber: groups.filter((group) => group.every(isOver)).length,
  };
}

const LIMIT_WARNINGS: Readonly<Record<OverBandwidthStatus, MessageId | undefined>> = {
  [OverBandwidthStatus.notOver]: undefined,
  [OverBandwidthStatus.isOverMax]: 'device-edid-timing-limit-over-max-warning',
  [OverBandwidthStatus.isOverMin]: 'device-edid-timing-limit-over-min-warning',
};

/**
 * Gives the warning that a timing cannot be used. It applies when a whole group cannot carry the timing or, if only the
 * connector itself counts, when its HDMI 2.0 side cannot.
 */
export function getEdidTimingLimitWarning(
  isConnectorOnly: boolean,
  results: readonly TimingCheckResult[],
): MessageId | undefined {
  const own = results.find((result) => result.record.type === InterfaceType.HDMI_2_0 && isOver(result));
  if (isConnectorOnly && own) return LIMIT_WARNINGS[own.overBandWidthStatus];
  const { groupAllOverBandWithNumber, overBandWidthStatus } = countInterfaceGroups(results);
  return groupAllOverBandWithNumber > 0 ? LIMIT_WARNINGS[overBandWidthStatus] : undefined;
}

/** Finds the fault of each type of connector, if it has one. */
export function getOutputBandwidthTips(
  results: readonly TimingCheckResult[],
): { type: InterfaceType; tips: BandwidthTip }[] {
  return [...groupBy(results, ({ record }) => record.type)]
    .sort(([a], [b]) => a - b)
    .flatMap(([type, group]) => {
      const silentCount = group.filter(({ isStandard }) => !isStandard).length;
      const overCount = group.filter((result) => result.isStandard && isOver(result)).length;
      if (silentCount > 0) {
        return { type, tips: silentCount === group.length ? BandwidthTip.allNoOutput : BandwidthTip.someNoOutput };
      }
      if (overCount === 0) return [];
      return {
        type,
        tips: overCount === group.length ? BandwidthTip.allOverBandwidth : BandwidthTip.someOverBandwidth,
      };
    });
}

const NO_LIMIT = 1_000_000;

export interface AllowedValues {
  /** The frame rates in hertz times the scale, in rising order. */
  frameList: number[];
  frameMax: number;
  /** The allowed range of the changed field. */
  tagRange?: Bounds;
}

/** Finds the values that all connectors allow. In a group the best connector counts, and among groups the tightest. */
export function mergeFrameAndTagRanges(results: readonly TimingCheckResult[]): AllowedValues {
  let frameMax = NO_LIMIT;
  let [min, max] = [0, NO_LIMIT];
  const rates: number[][] = [];
  for (const group of byPhysicalGroup(results)) {
    const counting = pickCounting(group);
    const ranges = counting.flatMap(({ tagInfo }) => tagInfo ?? []);
    const own = new Set(counting.flatMap(({ frame }) => frame.value));
    if (own.size > 0) rates.push([...own]);
    const ownMax = Math.max(0, ...counting.map(({ frame }) => frame.max));
    if (ownMax > 0) frameMax = Math.min(frameMax, ownMax);
    if (ranges.length > 0) {
      min = Math.max(min, Math.min(...ranges.map(({ tagValueMin }) => tagValueMin)));
      max = Math.min(max, Math.max(...ranges.map(({ tagValueMax }) => tagValueMax)));
    }
  }
  const hasRange = results.some(({ tagInfo }) => tagInfo);
  return {
    frameList: intersectLists(rates).sort((a, b) => a - b),
    frameMax,
    ...(hasRange && { tagRange: { min, max } }),
  };
}

/** Leaves out the connectors whose range does not contain the value. If none contains it, the tightest range counts. */
function pickCounting(group: readonly TimingCheckResult[]): readonly TimingCheckResult[] {
  const valued = group.filter(({ value, tagInfo }) => value !== undefined && tagInfo);
  const rest = group.filter((result) => !valued.includes(result));
  const inRange = valued.filter(
    ({ value = 0, tagInfo }) => tagInfo && value >= tagInfo.tagValueMin && value <= tagInfo.tagValueMax,
  );
  const [first] = valued;
  if (!first || inRange.length > 0) return [...inRange, ...rest];
  const isAbove = (first.value ?? 0) > (first.tagInfo?.tagValueMax ?? 0);
  const tightest = valued.toSorted((a, b) =>
    isAbove
      ? (a.tagInfo?.tagValueMax ?? 0) - (b.tagInfo?.tagValueMax ?? 0)
      : (b.tagInfo?.tagValueMin ?? 0) - (a.tagInfo?.tagValueMin ?? 0),
  );
  return [...tightest.slice(0, 1), ...rest];
}
