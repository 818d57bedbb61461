import { LayerSourceType } from '../../foundation/enums/source';
import type { InterfaceRecord } from '../../foundation/types/interface';
import type { SourceReference } from '../../foundation/types/layer';
import type { DeviceScreenInfo } from '../../foundation/types/screen';
import { isScreenSource, isWholeInput } from './sourceKinds';

/** What has the names of a device's sources. */
export interface NamedSources {
  interfaceList: readonly InterfaceRecord[];
  screenList: readonly DeviceScreenInfo[];
}

/**
 * Gives the name that a source has today. Nothing for one that is neither an input nor a screen: a picture, for example,
 * is named by its layer alone.
 */
export function findSourceName(
  { interfaceList, screenList }: NamedSources,
  { sourceId, sourceType }: SourceReference,
): string | undefined {
  if (isScreenSource(sourceType)) return screenList.find(({ screenId }) => screenId === sourceId)?.general.name ?? '';
  const isOfInterface = isWholeInput(sourceType) || sourceType === LayerSourceType.crop;
  return isOfInterface ? getSourceName(interfaceList, sourceId, sourceType) : undefined;
}

/** Gives the name of an input or a crop of one device. The name is empty when there is no such source. */
export function getSourceName(interfaces: readonly InterfaceRecord[], id: number, type: LayerSourceType): string {
  if (type === LayerSourceType.crop) {
    return interfaces.flatMap(({ crops }) => crops ?? []).findLast(({ cropId }) => cropId === id)?.name ?? '';
  }
  const input = interfaces.findLast(({ interfaceId }) => interfaceId === id);
  return input?.general?.name || input?.auxiliaryInfo?.alias || '';
}
