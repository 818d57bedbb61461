import type { DeviceBusinessState } from '../../../web/veskos/foundation/enums/device';
import type { CabinetRecord } from '../../../web/veskos/foundation/types/cabinet';
import { workFor } from '../deviceStatus';
import type { DeviceState } from '../state';
import type { Step } from '../transact';
import { type CabinetShare, idsOf, shareOf } from './lookups';
import { canvasesToChange, finishChange } from './placement';

/** Whatever has to reach the receiving cards takes this long. */
export const CABINET_WORK_MS = 1000;

/** Holds the device in a state, and changes the cabinets at the end of it. */
export function workOnCabinets(
  step: Step,
  { device, cabinets }: CabinetShare,
  status: DeviceBusinessState,
  finish: (step: Step, share: CabinetShare) => void,
): void {
  const ids = idsOf(cabinets);
  workFor(step, device, status, CABINET_WORK_MS, (then, held) => finish(then, shareOf(held, ids)));
}

/** The same for a change that shows in the topology. */
export function reshapeCabinets(
  step: Step,
  share: CabinetShare,
  status: DeviceBusinessState,
  change: (device: DeviceState, cabinet: CabinetRecord) => void,
): void {
  // A locked screen is refused now, while there is still a reply to tell it in.
  canvasesToChange(share);
  workOnCabinets(step, share, status, (then, held) => {
    for (const cabinet of held.cabinets) change(held.device, cabinet);
    finishChange(then, held.device, canvasesToChange(held));
  });
}
