import { repeatChange } from '../../api/changes/repeatChange';
import type { Failure } from '../../api/client/serviceReply';
import { postMonitorCabinetErrorBitDelete } from '../../api/endpoints/monitoring';

interface DeviceCabinets {
  sn: string;
  cabinetIDs: readonly number[];
}

/** Sets the bit errors of the shown cabinets back to zero, or only those of the chosen ones. */
export async function cleanCabinetErrorBits(
  shown: readonly DeviceCabinets[],
  chosen: readonly DeviceCabinets[] = [],
): Promise<Failure | undefined> {
  const isChosen = (sn: string, id: number) =>
    chosen.length === 0 || chosen.some((one) => one.sn === sn && one.cabinetIDs.includes(id));
  const list = shown
    .map(({ sn, cabinetIDs }) => ({ sn, cabinetIDs: cabinetIDs.filter((id) => isChosen(sn, id)) }))
    .filter(({ cabinetIDs }) => cabinetIDs.length > 0);
  if (list.length === 0) return undefined;
  return repeatChange(() => postMonitorCabinetErrorBitDelete({ list }));
}
