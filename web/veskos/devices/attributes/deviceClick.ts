import { ownedBy } from '../../api/stores/owners';
import type { DeviceTreeClickEvent } from '../../foundation/enums/interface';
import { createAtom } from '../../foundation/stores/atom';

/** What the operator clicked on the device page: a card, a connector or another part of a device. */
export interface DeviceTreeClick {
  type: DeviceTreeClickEvent;
  /** The ids of the thing. Its panel reads from the device's data how it is now. */
  payload: {
    sn: string;
    interfaceId?: number;
    slotId?: number;
    /** The model of a clicked card. Where a card sits on another, both are in the same slot. */
    modelId?: number;
  };
}

/** The last click. The attribute area shows the panel that belongs to it. */
export const lastDeviceClickAtom = ownedBy(
  'project',
  createAtom<DeviceTreeClick | undefined>('device-tree-click', undefined),
);

export const isSameClick = (a: DeviceTreeClick | undefined, b: DeviceTreeClick) =>
  a?.type === b.type &&
  a.payload.sn === b.payload.sn &&
  a.payload.interfaceId === b.payload.interfaceId &&
  a.payload.slotId === b.payload.slotId &&
  a.payload.modelId === b.payload.modelId;
