import { LayerSourceType } from '../../foundation/enums/source';
import type { InterfaceRecord } from '../../foundation/types/interface';

/** Gives the name of an input or a crop of one device. The name is empty when there is no such source. */
export function getSourceName(interfaces: readonly InterfaceRecord[], id: number, type: LayerSourceType): string {
  if (type === LayerSourceType.crop) {
    return interfaces.flatMap(({ crops }) => crops ?? []).findLast(({ cropId }) => cropId === id)?.name ?? '';
  }
  const input = interfaces.findLast(({ interfaceId }) => interfaceId === id);
  return input?.general?.name || input?.auxiliaryInfo?.alias || '';
}
