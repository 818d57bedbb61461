import { isRecord } from '../../../../common/isRecord';
import { RegionFlag } from '../../../foundation/enums/deviceData';
import { businessLogger } from '../../../foundation/logging/logger';
import { toNumber } from '../layerReading';

export interface SubcardResourceUsage {
  slotId: number;
  slotName: string;
  totalCount: number;
  usedCount: number;
  mainUsedCount: number;
  mainTotalCount: number;
  capacityMode: number;
}

/** How much of its cards each device uses for the regions of a screen. */
export interface ScreenResourceInfo {
  guid: string;
  deviceList: {
    sn: string;
    deviceName: string;
    resourceList: { screenId: number; resources: { sceneType: number; subcards: SubcardResourceUsage[] }[] }[];
  }[];
}

interface DisplayFlags {
  resourceSwitch?: unknown;
  isMainLayer?: unknown;
  showOutputSlot?: unknown;
}

export interface ScreenResourceDisplayRequest extends DisplayFlags {
  sn: string;
  /** The guid of the screen. Without it, all screens are meant. */
  guid?: string;
  deviceName?: string;
  /** What the device itself reported. It is shown where the plug-in has nothing. */
  fallbackScreenResourceData?: ScreenResourceInfo;
}

export interface SceneResourceDisplayData extends DisplayFlags {
  deviceRes: { sn: string; deviceName: string; subCardsData: SubcardResourceUsage[] }[];
  label?: string;
}

type Origin = 'plugin' | 'model' | 'none';

export interface ScreenResourceDisplayData {
  pgm?: SceneResourceDisplayData;
  pvw?: SceneResourceDisplayData;
  source: Origin | 'mixed';
}

type CardName = (sn: string, slotId: number) => string;
type Entry = Record<string, unknown>;

export const CAPACITY_MODE_INVALID = 255;
const CAPACITY_MODE_LABELS: Readonly<Record<number, string>> = {
  0: 'SL',
  1: 'DL',
  2: '4K',
  [CAPACITY_MODE_INVALID]: 'Invalid',
};

const REGION_NAMES: Readonly<Record<string, RegionFlag>> = {
  PGM: RegionFlag.PGM,
  PROGRAM: RegionFlag.PGM,
  MAIN: RegionFlag.PGM,
  PVW: RegionFlag.PVW,
  PREVIEW: RegionFlag.PVW,
};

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

/** Describes for the log of which screens and regions a plug-in told. */
const summarizeDeviceEntry = ({ sn, resourceLayerInfo }: Entry) => ({
  sn,
  screens: entriesOf(resourceLayerInfo).map(({ screenGuid, screenId, resources }) => ({
    ...{ screenGuid, screenId },
    sceneTypes: entriesOf(resources).map(({ sceneType }) => sceneType),
  })),
});

const toSubcards = (sn: string, value: unknown, getCardName: CardName): SubcardResourceUsage[] =>
  entriesOf(value).map((card) => {
    const slotId = toNumber(card.slotId) ?? 0;
    return {
      ...card,
      slotId,
      slotName: String(card.slotName || getCardName(sn, slotId)),
      totalCount: toNumber(card.totalCount) ?? 0,
      usedCount: toNumber(card.usedCount) ?? 0,
      mainUsedCount: toNumber(card.mainUsedCount) ?? 0,
      mainTotalCount: toNumber(card.mainTotalCount) ?? 0,
      capacityMode: toNumber(card.capacityMode) ?? CAPACITY_MODE_INVALID,
    };
  });

const toScenes = (sn: string, value: unknown, getCardName: CardName) =>
  entriesOf(value).flatMap((scene) => {
    const sceneType = normalizeSceneType(scene.sceneType);
    return sceneType === undefined ? [] : [{ sceneType, subcards: toSubcards(sn, scene.subcards, getCardName) }];
  });

/** Finds the figures of a screen in what a plug-in answered. */
export function buildScreenResourceInfo(
  request: ScreenResourceDisplayRequest,
  output: unknown,
  getCardName: CardName,
): ScreenResourceInfo | undefined {
  const { sn, guid = '', deviceName } = request;
  const entries = findDeviceEntries(output);
  const deviceList = entries.flatMap((device) => {
    const deviceSn = textOf(device.sn);
    if (deviceSn && deviceSn !== sn.trim()) return [];
    const resourceList = entriesOf(device.resourceLayerInfo)
      .filter(({ screenGuid }) => guid === '' || textOf(screenGuid) === guid)
      .map(({ screenId, resources }) => ({
        screenId: toNumber(screenId) ?? 0,
        resources: toScenes(sn, resources, getCardName),
      }))
      .filter(({ resources }) => resources.length > 0);
    const name = textOf(device.deviceName) || deviceName || '--';
    return resourceList.length > 0 ? [{ sn, deviceName: name, resourceList }] : [];
  });
  if (deviceList.length > 0) return { guid, deviceList };
  if (entries.length > 0) {
    const resourceLayer = entries.map(summarizeDeviceEntry);
    log('resource-layer 数据未匹配当前屏幕', { sn, guid, listCount: entries.length, resourceLayer });
  }

  // Older plug-ins list only the regions, for all screens together.
  const top = parseText(output);
  const resources = toScenes(sn, Array.isArray(top) ? top : dataOf(top), getCardName);
  if (resources.length === 0) return undefined;
  return {
    guid,
    deviceList: [{ sn, deviceName: deviceName || '--', resourceList: [{ screenId: 0, resources }] }],
  };
}

/** Lists each card once, in the order of the slots. */
function toCards(sn: string, cards: readonly SubcardResourceUsage[], getCardName: CardName): SubcardResourceUsage[] {
  const isFirst = ({ slotId }: SubcardResourceUsage, place: number) =>
    cards.findIndex((card) => card.slotId === slotId) === place;
  return cards
    .filter(isFirst)
    .sort((a, b) => a.slotId - b.slotId)
    .map((card) => ({ ...card, slotName: getCardName(sn, card.slotId) }));
}

function toDisplayData(
  { resourceSwitch, isMainLayer, showOutputSlot }: ScreenResourceDisplayRequest,
  sceneType: RegionFlag,
  info: ScreenResourceInfo | undefined,
  getCardName: CardName,
): SceneResourceDisplayData | undefined {
  if (!info) return undefined;
  const deviceRes = info.deviceList.map(({ sn, deviceName, resourceList }) => {
    const scenes = resourceList.flatMap(({ resources }) => resources).filter((scene) => scene.sceneType === sceneType);
    const cards = scenes.flatMap(({ subcards }) => subcards);
    return { sn, deviceName, subCardsData: toCards(sn, cards, getCardName) };
  });
  const firstScene = info.deviceList[0]?.resourceList[0]?.resources.find((scene) => scene.sceneType === sceneType);
  const firstCard = [...(firstScene?.subcards ?? [])].sort((a, b) => a.slotId - b.slotId)[0];
  const label = firstCard && CAPACITY_MODE_LABELS[firstCard.capacityMode];
  return { resourceSwitch, isMainLayer, showOutputSlot, deviceRes, label };
}

const cardsOf = (data: SceneResourceDisplayData | undefined) =>
  (data?.deviceRes ?? []).flatMap(({ subCardsData }) => subCardsData);
const countUsed = (data: SceneResourceDisplayData | undefined) =>
  cardsOf(data).reduce((sum, { usedCount }) => sum + usedCount, 0);

function chooseSide(
  { sn, guid }: ScreenResourceDisplayRequest,
  sceneType: RegionFlag,
  plugin: SceneResourceDisplayData | undefined,
  model: SceneResourceDisplayData | undefined,
): { data?: SceneResourceDisplayData; origin: Origin } {
  const details = { sn, guid, sceneType, plugin, fallback: model };
  const hasModel = cardsOf(model).length > 0;
  if (cardsOf(plugin).length > 0) {
    // Some plug-ins do not count the preview at all.
    const isUncounted = sceneType === RegionFlag.PVW && hasModel && countUsed(plugin) === 0 && countUsed(model) > 0;
    if (!isUncounted) return { data: plugin, origin: 'plugin' };
    log('资源展示 PVW 插件占用为 0，回退模型数据', details);
  } else if (!hasModel) {
    if (plugin) log('资源展示插件返回空 subcards', details);
    log(model ? '资源展示仅有模型空数据' : '资源展示插件和模型均无数据', details);
  }
  return model ? { data: model, origin: 'model' } : { origin: 'none' };
}

/** Gives what a view of a screen shows of the resources, for the programme and the preview. */
export function buildScreenResourceDisplay(
  request: ScreenResourceDisplayRequest,
  pluginInfo: ScreenResourceInfo | undefined,
  getCardName: CardName,
): ScreenResourceDisplayData {
  const [pgm, pvw] = ([RegionFlag.PGM, RegionFlag.PVW] as const).map((sceneType) =>
    chooseSide(
      request,
      sceneType,
      toDisplayData(request, sceneType, pluginInfo, getCardName),
      toDisplayData(request, sceneType, request.fallbackScreenResourceData, getCardName),
    ),
  );
  const origins = [pgm?.origin ?? 'none', pvw?.origin ?? 'none'] as const;
  const known = new Set(origins.filter((origin) => origin !== 'none'));
  const source = known.size > 1 ? 'mixed' : ([...known][0] ?? 'none');
  return { pgm: pgm?.data, pvw: pvw?.data, source };
}
