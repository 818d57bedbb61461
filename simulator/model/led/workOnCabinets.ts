import type { DeviceBusinessState } from '../../../web/veskos/foundation/enums/device';
import type { CabinetRecord } from '../../../web/veskos/foundation/types/cabinet';
import { workFor } from '../deviceStatus';
import type { DeviceState } from '../state';
import type { Step } from '../transact';
import { type CabinetShare, idsOf, shareOf } from './lookups';
import { canvasesToChange, finishChange } from './placement';

/** How long it takes until something has reached the receiving cards. */
export const CABINET_WORK_MS = 1000;

/** Keeps the device busy in this state, and changes the cabinets at the end. */
export function workOnCabinets(
  step: Step,
  { device, cabinets }: CabinetShare,
  status: DeviceBusinessState,
  finish: (step: Step, share: CabinetShare) => void,
): void {
  const ids = idsOf(cabinets);
  workFor(step, device, status, CABINET_WORK_MS, (then, held) => finish(then, shareOf(held, ids)));
}

/** Changes cabinets like `workOnCabinets`, and reports the topology, where the change shows. */
export function reshapeCabinets(
  step: Step,
  share: CabinetShare,
  status: DeviceBusinessState,
  change: (device: DeviceState, cabinet: CabinetRecord) => void,
): void {
  // A locked screen is refused now, while the reply can still say so.
  canvasesToChange(share);
  workOnCabinets(step, share, status, (then, held) => {
    for (const cabinet of held.cabinets) change(held.device, cabinet);
    finishChange(then, held.device, canvasesToChange(held));
  });
}
