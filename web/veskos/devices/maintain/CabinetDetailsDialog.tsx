/*
 * Shows one cabinet by combining its table row with the fuller record in the device's store. The
 * row alone is enough to open the dialog: facts that need the record show NO_VALUE until it is
 * found.
 */
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { useDeviceValue } from '../../foundation/stores/useDeviceValue';
import { FactList } from '../../foundation/ui/FactList';
import { InfoDialog } from '../../foundation/ui/InfoDialog';
import { formatSize } from '../../foundation/utils/formatTiming';
import { NO_VALUE } from './CabinetTable';
import type { CabinetMaintenanceRow } from './cabinetRows';

/** The dialog with the details of a cabinet for which the table has no room. */
export function CabinetDetailsDialog({ row, onClose }: { row: CabinetMaintenanceRow; onClose(): void }) {
  // The stored value can also be an object with a bcpList, which has no find method, so it is
  // treated like a list that is not there.
  const cabinet = useDeviceValue(row.sn, DeviceStoreKey.cabinetList, (list) =>
    list && !('bcpList' in list) ? list.find(({ cabinetID }) => cabinetID === row.cabinetID) : undefined,
  );
  const { fpgaVersion, mcuVersion, remark } = cabinet?.cabinetBaseInfo ?? {};
  // The size is formatted only when there is a cabinet, and empty strings count as missing too.
  const facts = [
    ['cabinet-location', row.position],
    ['cabinet-modelName', row.modelName],
    ['cabinet-resolution', cabinet && formatSize(cabinet)],
    ['cabinet-detail-FGPA-ver', fpgaVersion],
    ['cabinet-detail-MCU-ver', mcuVersion],
    ['cabinet-detail-remark', remark],
  ] as const;
  return (
    <InfoDialog titleId="cabinet-detail" onClose={onClose}>
      <FactList className="cabinet-facts" facts={facts.map(([id, value]) => [id, value || NO_VALUE])} />
    </InfoDialog>
  );
}
