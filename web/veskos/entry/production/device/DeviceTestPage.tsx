import type { ComponentProps } from 'react';
import type { MessageId } from '../../../foundation/messages/lookup';
import { useProductionText } from '../runner/productionText';
import { ScannedSn, useScanObstacle } from '../shell/ScannedSn';
import { TestPage } from '../shell/TestPage';
import { isOnline, useTestedDevice } from '../shell/testedDevice';
import { DeviceChoice } from './DeviceChoice';

interface DeviceTestPageProps extends Omit<ComponentProps<typeof TestPage>, 'sn'> {
  /** What the field for the scanner is called, where that is not "SN". */
  scanId?: MessageId;
  /** Why a device cannot be tested that was chosen and then lost. */
  offlineId?: MessageId;
}

/** A page of tests of a connected device, which the operator scans or chooses from the list. */
export function DeviceTestPage({
  header,
  obstacle,
  scanId,
  offlineId = 'production-log1',
  ...page
}: DeviceTestPageProps) {
  const format = useProductionText();
  const device = useTestedDevice();
  const wrongScan = useScanObstacle();
  const missingId = device ? offlineId : 'production-choose-device';
  const missing = isOnline(device) ? undefined : format({ id: missingId });
  return (
    <TestPage
      {...page}
      sn={device?.sn ?? ''}
      obstacle={missing ?? wrongScan ?? obstacle}
      header={
        <>
          <ScannedSn labelId={scanId} />
          <DeviceChoice />
          {header}
        </>
      }
    />
  );
}
