// Finds in the answer of a plug-in how much of its output cards each region of a screen uses.
import { isRecord } from '../../../../common/isRecord';
import { ConnectorCapacity, RegionFlag } from '../../../foundation/enums/deviceData';
import { businessLogger } from '../../../foundation/logging/logger';
import type { NamedRegionResources } from '../../editorTypes';
import { toNumber } from '../layerReading';
import { readCardName } from './deviceFacts';

const REGION_NAMES: Readonly<Record<string, RegionFlag>> = {
  PGM: RegionFlag.PGM,
  PROGRAM: RegionFlag.PGM,
  MAIN: RegionFlag.PGM,
  PVW: RegionFlag.PVW,
  PREVIEW: RegionFlag.PVW,
};

type Entry = Record<string, unknown>;

const log = (text: string, data: object) => businessLogger.info(`[资源评估插件][运行时] ${text}`, data);
const entriesOf = (value: unknown): Entry[] => (Array.isArray(value) ? value.filter(isRecord) : []);
const textOf = (value: unknown) => (value === undefined || value === null ? '' : String(value).trim());

export const normalizeSceneType = (value: unknown): number | undefined =>
  (typeof value === 'string' ? REGION_NAMES[value.trim().toUpperCase()] : undefined) ?? toNumber(value);

function parseText(value: unknown): unknown {
  if (typeof value !== 'string') return value;
  try {
    return JSON.parse(value);
  } catch {
    return undefined;
  }
}

const dataOf = (value: unknown) => (isRecord(value) ? parseText(value.data) : undefined);
const isDeviceEntry = ({ resourceLayerInfo }: Entry) => entriesOf(resourceLayerInfo).length > 0;
const isScreenEntry = ({ resources }: Entry) =>
  entriesOf(resources).some(
    ({ sceneType, subcards }) => normalizeSceneType(sceneType) !== undefined || entriesOf(subcards).length > 0,
  );

/**
 * Finds the figures of devices in an answer. Plug-ins wrap them differently: in records of records, as text, with or
 * without the device around them.
 */
function findDeviceEntries(output: unknown): Entry[] {
  const top = parseText(output);
  const first = dataOf(top);
  for (const candidate of [top, first, dataOf(first)]) {
    const isListed = isRecord(candidate) && Array.isArray(candidate.list);
    const entries = isRecord(candidate) && !isListed ? [candidate] : entriesOf(isListed ? candidate.list : candidate);
    const devices = entries.filter(isDeviceEntry);
    if (devices.length > 0) return devices;
    const screens = isListed ? [] : entries.filter(isScreenEntry);
    if (screens.length > 0) return [{ resourceLayerInfo: screens }];
  }
  return [];
}

function findRegions(output: unknown, sn: string, guid: string): Entry[] {
  const regions = findDeviceEntries(output)
    .filter((device) => ['', sn].includes(textOf(device.sn)))
    .flatMap(({ resourceLayerInfo }) => entriesOf(resourceLayerInfo))
    .filter(({ screenGuid }) => textOf(screenGuid) === guid)
    .flatMap(({ resources }) => entriesOf(resources));
  if (regions.length > 0) return regions;
  // Older plug-ins list only the regions, for all screens together.
  const top = parseText(output);
  return entriesOf(Array.isArray(top) ? top : dataOf(top));
}

/** Gives the cards that carry a region of a screen, each once and in the order of their slots. */
function listCards(regions: readonly Entry[], sn: string, sceneType: RegionFlag) {
  const cards = regions
    .filter((region) => normalizeSceneType(region.sceneType) === sceneType)
    .flatMap(({ subcards }) => entriesOf(subcards))
    .map((card) => ({
      slotId: toNumber(card.slotId) ?? 0,
      totalCount: toNumber(card.totalCount) ?? 0,
      usedCount: toNumber(card.usedCount) ?? 0,
      mainUsedCount: toNumber(card.mainUsedCount) ?? 0,
      capacityMode: toNumber(card.capacityMode) ?? ConnectorCapacity.invalid,
    }));
  return cards
    .filter(({ slotId }, at) => cards.findIndex((card) => card.slotId === slotId) === at)
    .sort((a, b) => a.slotId - b.slotId)
    .map((card) => ({ ...card, slotName: readCardName(sn, card.slotId) }));
}

const areUsed = (cards: readonly { usedCount: number }[]) => cards.some(({ usedCount }) => usedCount > 0);

/**
 * Gives how much of its cards a region of a screen uses: as the plug-in has answered, or as the device has reported
 * where the plug-in counts nothing.
 */
export function readRegionUsage(
  output: unknown,
  { sn, guid }: { sn: string; guid: string },
  reported: NamedRegionResources,
): NamedRegionResources {
  const { sceneType } = reported;
  const subcards = listCards(findRegions(output, sn, guid), sn, sceneType);
  const details = { sn, guid, sceneType, fallback: reported.subcards };
  if (subcards.length === 0) {
    if (reported.subcards.length === 0) {
      if (output) log('资源展示插件返回空 subcards', details);
      log('资源展示仅有模型空数据', details);
    }
    return reported;
  }
  // Some plug-ins do not count the preview at all.
  if (sceneType === RegionFlag.PVW && !areUsed(subcards) && areUsed(reported.subcards)) {
    log('资源展示 PVW 插件占用为 0，回退模型数据', details);
    return reported;
  }
  return { ...reported, subcards };
}
