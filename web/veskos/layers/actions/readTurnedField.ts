import { deviceManager } from '../../device/core/DeviceManager';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import type { LayerRecord } from '../../foundation/types/layer';
import { isLiving, type LayerRef } from './layerRefs';

/** Gives a field of a layer for a press that turns it over, by what its operator had seen. A layer that is gone has none. */
export const readTurnedField = <Field extends keyof LayerRecord>(ref: LayerRef, field: Field, seenUntilMs?: number) =>
  deviceManager.readTurned(
    ref.sn,
    DeviceStoreKey.layerList,
    `${ref.name} ${field}`,
    (layers): LayerRecord[Field] | undefined =>
      isLiving(ref) ? layers.find(({ layerId }) => layerId === ref.layerId)?.[field] : undefined,
    seenUntilMs,
  );
