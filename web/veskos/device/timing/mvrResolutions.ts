// The resolutions that the card of a multiviewer can send, and what else can be set on that card.

import { ModelId } from '../../foundation/enums/device';
import { ConnectorCapacity } from '../../foundation/enums/deviceData';
import { logger } from '../../foundation/logging/logger';
import type { DeviceRecord } from '../../foundation/types/device';
import { formatSize } from '../../foundation/utils/formatTiming';
import type { Description } from '../utils/xml/readers';
import {
  FRAME_RATE_SCALE,
  isCarriedBy,
  joinRepeated,
  listAllResolutions,
  type ResolutionEntry,
  sortResolutions,
  type TimedInterface,
  toResolutionEntry,
  withoutDisabled,
} from './resolutions';

/** A multiviewer card with its own connectors. */
export interface MvrCard {
  modelId: number;
  connectors?: readonly Partial<TimedInterface>[];
}

export interface MvrTimingSupport {
  timingSupport: boolean;
  mvrActionValue?: number;
  mvrActionSupport?: boolean;
  workModes?: { Value: number }[];
  /** The only resolution of a card whose device does not describe it. */
  mvrResolution?: Pick<ResolutionEntry, 'width' | 'height'>;
}

type MvrDevice = Pick<DeviceRecord, 'mode'> | undefined;

/** The models whose multiviewer has a timing although they do not describe it. */
const UNDESCRIBED_MODELS: readonly number[] = [ModelId.Morv, ModelId.Tavik, ModelId.Fyrn3];

const getConnector = (card: MvrCard | undefined) => card?.connectors?.[0]?.auxiliaryInfo?.connectorInfo;

/** Leaves out the resolutions that the connector cannot carry. Without a card nothing is left out. */
export function filterResolutionsByCapacity(
  card: MvrCard | undefined,
  entries: readonly ResolutionEntry[],
  capacity = getConnector(card)?.capacity,
): readonly ResolutionEntry[] {
  if (!card) return entries;
  return sortResolutions(entries.filter((entry) => isCarriedBy(capacity ?? ConnectorCapacity.invalid, entry)));
}

/** Finds the resolutions and rates that the card cannot send in the present work mode of its device. */
export function getMvrDisabledResolutions(
  description: Description,
  card: MvrCard,
  device: MvrDevice,
  capacity = getConnector(card)?.capacity,
): ResolutionEntry[] {
  try {
    const described = description?.subcard(card.modelId);
    if (!described?.child('Connectors.DeviceMode') && !device)
      logger.error('MVR获取子卡上disabled分辨率列表为空', device, card.modelId);
    const connector = getConnector(card);
    const interfaces = described
      ?.find('Connectors.DeviceMode', device?.mode?.workMode)
      ?.find('Timing.Connector', connector?.type, 'Type')
      ?.list('Interface');
    return (interfaces ?? [])
      .filter((one) => one.number('Type') === (connector?.interfaceType ?? 0))
      .flatMap((one) => one.find('CapacityMode', capacity)?.list('ResolutionRatios.Disables.ResolutionRatio') ?? [])
      .map((entry) => toResolutionEntry(entry, capacity ?? ConnectorCapacity.invalid));
  } catch (error) {
    logger.error('MVR 从 xml 获取接口不支持的分辨率列表失败', error);
    return [];
  }
}

/** Lists the resolutions that a multiviewer card offers, or without a card all that its device knows. */
export function getMvrResolutionList(
  description: Description,
  device: MvrDevice,
  capacity?: ConnectorCapacity,
  card?: MvrCard,
): readonly ResolutionEntry[] {
  try {
    const all = listAllResolutions(description);
    if (!card) {
      logger.info('MVR 接口获取全量的 xml 分辨率数据', all);
      return sortResolutions(all);
    }
    const disabled = getMvrDisabledResolutions(description, card, device, capacity);
    const rates = new Map(disabled.map(({ key, refreshList }) => [key, refreshList]));
    return joinRepeated(filterResolutionsByCapacity(card, withoutDisabled(all, rates), capacity));
  } catch (error) {
    logger.error('MVR 接口初始化分辨率列表异常', error);
    return [];
  }
}

/** Formats a rate in hundredths of a hertz for the operator. */
export function formatRate(rate: number): string {
  const hertz = rate / FRAME_RATE_SCALE;
  return `${Number.isInteger(hertz) ? hertz.toFixed(2) : hertz}Hz`;
}

export const toResolutionOptions = (entries: readonly ResolutionEntry[]) =>
  entries.map((entry) => ({
    label: formatSize(entry),
    value: entry.key,
    rates: entry.refreshList.map(formatRate).map((rate) => ({ label: rate, value: rate })),
  }));

/** Finds the settings that a multiviewer card has besides its windows. */
export function getMvrTimingSupport(
  description: Description,
  card: MvrCard,
  modelId: number | undefined,
): MvrTimingSupport {
  const action = description?.feature()?.child('Features.MVR.MVRLayerAction');
  const ofAction = { mvrActionValue: action?.number('Value'), mvrActionSupport: Boolean(action?.number('Support')) };
  const connector = getConnector(card);
  const timing = description
    ?.subcard(card.modelId)
    ?.find('Connectors.Types.Connector', connector?.type, 'Type')
    ?.child('PresetThumbTiming');
  const support = timing?.number('Support');
  if (support === undefined && modelId !== undefined && UNDESCRIBED_MODELS.includes(modelId)) {
    return {
      ...ofAction,
      timingSupport: true,
      workModes: [{ Value: 0 }, { Value: 1 }],
      mvrResolution: { width: 1920, height: 1080 },
    };
  }
  if (!support) return { ...ofAction, timingSupport: false };
  const modes = timing?.find('Interface', connector?.interfaceType, 'Type')?.list('WorkModes.WorkMode') ?? [];
  return { ...ofAction, timingSupport: true, workModes: modes.map((mode) => ({ Value: mode.number('Value') ?? 0 })) };
}
