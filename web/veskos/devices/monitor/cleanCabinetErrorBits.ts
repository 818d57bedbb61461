import { repeatChange } from '../../api/changes/repeatChange';
import { listRefusals } from '../../api/changes/tellRefusal';
import type { Failure } from '../../api/client/serviceReply';
import { postMonitorCabinetErrorBitDelete } from '../../api/endpoints/monitoring';

interface DeviceCabinets {
  sn: string;
  cabinetIDs: readonly number[];
}

/**
 * Sets the bit errors of the shown cabinets back to zero, or only those of the chosen ones. Gives the reasons of the
 * devices that have refused.
 */
export function cleanCabinetErrorBits(
  shown: readonly DeviceCabinets[],
  chosen: readonly DeviceCabinets[] = [],
): Promise<Failure | string | undefined> {
  const isChosen = (sn: string, id: number) =>
    chosen.length === 0 || chosen.some((one) => one.sn === sn && one.cabinetIDs.includes(id));
  const wanted = new Map(
    shown
      .map(({ sn, cabinetIDs }) => [sn, cabinetIDs.filter((id) => isChosen(sn, id))] as const)
      .filter(([, cabinetIDs]) => cabinetIDs.length > 0),
  );
  return listRefusals([...wanted.keys()], (sn) =>
    repeatChange(() => postMonitorCabinetErrorBitDelete({ list: [{ sn, cabinetIDs: wanted.get(sn) ?? [] }] })),
  );
}
