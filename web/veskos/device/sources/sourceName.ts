import { LayerSourceType } from '../../foundation/enums/source';
import type { InterfaceRecord } from '../../foundation/types/interface';

/** Of an input or a crop, among the interfaces of one device. Empty when there is none. */
export function getSourceName(interfaces: readonly InterfaceRecord[], id: number, type: LayerSourceType): string {
  if (type === LayerSourceType.crop) {
    return interfaces.flatMap(({ crops }) => crops ?? []).findLast(({ cropId }) => cropId === id)?.name ?? '';
  }
  const input = interfaces.findLast(({ interfaceId }) => interfaceId === id);
  return input?.general?.name || input?.auxiliaryInfo?.alias || '';
}
