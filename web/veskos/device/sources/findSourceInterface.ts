import { LayerSourceType } from '../../foundation/enums/source';
import type { InterfaceRecord } from '../../foundation/types/interface';

/** Finds the input that a source is, or is cut out of. */
export const findSourceInterface = (
  sourceId: number,
  sourceType: LayerSourceType,
  interfaces: readonly InterfaceRecord[],
) =>
  interfaces.find(({ interfaceId, crops }) =>
    sourceType === LayerSourceType.crop ? crops.some(({ cropId }) => cropId === sourceId) : interfaceId === sourceId,
  );
