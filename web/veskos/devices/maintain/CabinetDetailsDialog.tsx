import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { useDeviceValue } from '../../foundation/stores/useDeviceValue';
import { InfoDialog } from '../../foundation/ui/InfoDialog';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { NO_VALUE } from './CabinetTable';
import type { CabinetMaintenanceRow } from './cabinetRows';

/** What the table has no room for. */
export function CabinetDetailsDialog({ row, onClose }: { row: CabinetMaintenanceRow; onClose(): void }) {
  const formatMessage = useFormatMessage();
  const cabinet = useDeviceValue(row.sn, DeviceStoreKey.cabinetList, (list) =>
    list && !('bcpList' in list) ? list.find(({ cabinetID }) => cabinetID === row.cabinetID) : undefined,
  );
  const { fpgaVersion, mcuVersion, remark } = cabinet?.cabinetBaseInfo ?? {};
  const facts = [
    ['cabinet-location', row.position],
    ['cabinet-modelName', row.modelName],
    ['cabinet-resolution', cabinet && `${cabinet.width} × ${cabinet.height}`],
    ['cabinet-detail-FGPA-ver', fpgaVersion],
    ['cabinet-detail-MCU-ver', mcuVersion],
    ['cabinet-detail-remark', remark],
  ] as const;
  return (
    <InfoDialog titleId="cabinet-detail" onClose={onClose}>
      <dl className="cabinet-facts">
        {facts.map(([id, value]) => (
          <div key={id}>
            <dt>{formatMessage({ id })}</dt>
            <dd>{value || NO_VALUE}</dd>
          </div>
        ))}
      </dl>
    </InfoDialog>
  );
}
