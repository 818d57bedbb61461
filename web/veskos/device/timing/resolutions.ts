// The standard resolutions of a connector, with their frame rates. A device lists them in its description.
import { ConnectorCapacity } from '../../foundation/enums/deviceData';
import { EdidTimingStandard, InterlaceMode } from '../../foundation/enums/timing';
import { logger } from '../../foundation/logging/logger';
import { resolutionPresets } from '../../foundation/tables/resolutionPresets';
import type { InterfaceRecord, ThumbTiming } from '../../foundation/types/interface';
import type { Description, DeviceXmlReader } from '../utils/xml/readers';

/** The factor between the rates of resolution lists, which count hundredths of a hertz, and hertz. */
export const FRAME_RATE_SCALE = 100;

export interface ResolutionEntry {
  width: number;
  height: number;
  /** The least capacity of a connector that carries the resolution. */
  capacity: ConnectorCapacity;
  /** Whether the device works out the frame rates, because they depend on the other settings. */
  autoRefresh: boolean;
  /** The frame rates in hundredths of a hertz. */
  refreshList: readonly number[];
  /** The name of the entry, which is only compared and never read. */
  key: string;
  interlaced: InterlaceMode;
  standardType: EdidTimingStandard;
}

export type TimedInterface = Pick<InterfaceRecord, 'auxiliaryInfo'>;

const KEY_ATTRIBUTES = ['Width', 'Height', 'Interlaced', 'AutoRefresh', 'StandardType'];

const keyOf = (entry: DeviceXmlReader) => KEY_ATTRIBUTES.map((name) => entry.text(name) ?? '').join('-');

export const toResolutionEntry = (entry: DeviceXmlReader, capacity: ConnectorCapacity): ResolutionEntry => ({
  width: entry.number('Width') ?? 0,
  height: entry.number('Height') ?? 0,
  capacity,
  autoRefresh: Boolean(entry.number('AutoRefresh')),
  refreshList: entry.numbers('Enum'),
  key: keyOf(entry),
  interlaced: entry.number('Interlaced') ?? InterlaceMode.LineByLine,
  standardType: entry.number('StandardType') ?? EdidTimingStandard.NoStandard,
});

export const listAllResolutions = (description: Description): ResolutionEntry[] =>
  (description?.connector('resolutionratio')?.list() ?? []).flatMap((group) =>
    group
      .list('ResolutionRatio')
      .map((entry) => toResolutionEntry(entry, group.number('Value') ?? ConnectorCapacity._4k)),
  );

/** Finds the usual resolutions of such a connector in the first series of devices that has one. */
function findResolutionPresets({ auxiliaryInfo: { connectorInfo } }: TimedInterface): ResolutionEntry[] {
  const { type, interfaceType, capacity } = connectorInfo;
  const fitting = resolutionPresets.filter(
    (preset) => preset.interfaceType === type && preset.inputType === interfaceType && preset.capacity === capacity,
  );
  return fitting
    .filter(({ deviceType }) => deviceType === fitting[0]?.deviceType)
    .map(({ width, height, interlaced, standardType, refreshList }) => ({
      width,
      height,
      capacity,
      interlaced,
      standardType,
      autoRefresh: false,
      refreshList: refreshList.map((rate) => Math.round(rate * FRAME_RATE_SCALE)),
      key: [width, height, interlaced, standardType].join('-'),
    }));
}

/** Finds the resolutions that the connector's card describes for this work mode. */
export function getInterfaceResolutionXml(
  description: Description,
  workMode: number | undefined,
  { auxiliaryInfo }: TimedInterface,
): DeviceXmlReader | undefined {
  const { subCardModelId, type, interfaceType, capacity } = auxiliaryInfo.connectorInfo;
  const mode = description?.subcard(subCardModelId)?.find('Connectors.DeviceMode', workMode);
  const entry = mode
    ?.find('Timing.Connector', type, 'Type')
    ?.list('Interface')
    .findLast((one) => ((one.number('Type') ?? 0) & interfaceType) === interfaceType);
  const modes = entry?.list('CapacityMode') ?? [];
  const own = modes.length > 1 ? entry?.find('CapacityMode', capacity) : modes[0];
  return own?.child('ResolutionRatios');
}

const getDisabledResolutions = (ratios: DeviceXmlReader | undefined): Map<string, number[]> =>
  new Map((ratios?.list('Disables.ResolutionRatio') ?? []).map((entry) => [keyOf(entry), entry.numbers('Enum')]));

export const withoutDisabled = (
  entries: readonly ResolutionEntry[],
  disabled: ReadonlyMap<string, readonly number[]>,
) =>
  entries.flatMap((entry) => {
    const rates = disabled.get(entry.key);
    if (!rates) return entry;
    const refreshList = entry.refreshList.filter((rate) => !rates.includes(rate));
    return refreshList.length > 0 ? { ...entry, refreshList } : [];
  });

/** Whether a connector of this capacity carries a resolution. One of unknown capacity gets all resolutions. */
export const isCarriedBy = (capacity: ConnectorCapacity, entry: Pick<ResolutionEntry, 'capacity'>) => {
  if (capacity === ConnectorCapacity.SL) return entry.capacity === ConnectorCapacity.SL;
  return capacity !== ConnectorCapacity.DL || entry.capacity !== ConnectorCapacity._4k;
};

/** Lists the resolutions that the connector's capacity admits, the smallest first and without repetitions. */
export function filterResolutionOptionsByCapacity(
  interfaceRecord: TimedInterface | undefined,
  entries: readonly ResolutionEntry[],
): ResolutionEntry[] {
  const capacity = interfaceRecord?.auxiliaryInfo.connectorInfo.capacity ?? ConnectorCapacity.invalid;
  return sortResolutions(joinRepeated(entries.filter((one) => isCarriedBy(capacity, one))));
}

/** Joins the entries of one resolution, which a device may list once more with the rates that a dual link adds. */
export function joinRepeated(entries: readonly ResolutionEntry[]): ResolutionEntry[] {
  const byKey = new Map<string, ResolutionEntry>();
  for (const entry of entries) {
    const refreshList = [...new Set([...(byKey.get(entry.key)?.refreshList ?? []), ...entry.refreshList])];
    byKey.set(entry.key, { ...entry, refreshList: refreshList.sort((a, b) => a - b) });
  }
  return [...byKey.values()];
}

export const sortResolutions = (entries: readonly ResolutionEntry[]) =>
  entries.toSorted((a, b) => a.width - b.width || a.height - b.height || a.interlaced - b.interlaced);

interface ResolutionQuestion {
  description: Description;
  workMode?: number;
  /** The interface whose resolutions are wanted. Without one, all resolutions of the device are meant. */
  interface?: TimedInterface;
  isProgressiveOnly?: boolean;
}

/**
 * Lists the resolutions that an interface offers. Where the device lists none, the usual ones of its kind of connector
 * serve.
 */
export function getSuperScreenEdidResolutions(question: ResolutionQuestion): ResolutionEntry[] {
  const { description, workMode, interface: record, isProgressiveOnly } = question;
  try {
    const all = listAllResolutions(description);
    const listed = all.length > 0 ? all : record ? findResolutionPresets(record) : [];
    const ratios = record && getInterfaceResolutionXml(description, workMode, record);
    const disabled = getDisabledResolutions(ratios);
    if (!record) logger.info('EDID: 超级屏 - 获取全量的xml分辨率数据: ', listed);
    else if (disabled.size > 0) logger.info('interfaceInfo: ', JSON.stringify(record));
    const own = withoutDisabled(listed, disabled);
    const entries = filterResolutionOptionsByCapacity(record, own);
    return isProgressiveOnly ? entries.filter(({ interlaced }) => interlaced === InterlaceMode.LineByLine) : entries;
  } catch (error) {
    logger.error('[EDID/common] 超级屏初始化分辨率列表异常', error);
    return [];
  }
}

/** Finds the entry of a timing. Unless only the size counts, the rate, scan and standard must be the same, too. */
export function findResolutionEntry(
  timing: ThumbTiming,
  entries: readonly ResolutionEntry[],
  isSizeOnly = true,
): ResolutionEntry | undefined {
  const sameSize = entries.filter(({ width, height }) => width === timing.width && height === timing.height);
  if (isSizeOnly) return sameSize[0];
  return sameSize.find(
    ({ autoRefresh, refreshList, interlaced, standardType }) =>
      !autoRefresh &&
      interlaced === timing.interlaced &&
      standardType === timing.standardType &&
      refreshList.includes(Math.round(timing.frame * FRAME_RATE_SCALE)),
  );
}

const DECISIVE_FIELDS = ['width', 'height', 'interlaced', 'standardType'] as const;

/** Finds the frame rates, in hundredths of a hertz, of a timing that is a standard resolution of its connector. */
export function checkStandardResolution(
  timing: ThumbTiming,
  question: ResolutionQuestion,
): { isStandard: boolean; frameList: readonly number[] } {
  const found = getSuperScreenEdidResolutions(question).find((entry) =>
    DECISIVE_FIELDS.every((field) => entry[field] === timing[field]),
  );
  return { isStandard: found !== undefined, frameList: found?.refreshList ?? [] };
}
