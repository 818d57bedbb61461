import type { ComponentProps } from 'react';
import { useProductionText } from '../runner/productionText';
import { ScannedSn, useScanObstacle } from '../shell/ScannedSn';
import { TestPage } from '../shell/TestPage';
import { isOnline, useTestedDevice } from '../shell/testedDevice';
import { DeviceChoice } from './DeviceChoice';

type DeviceTestPageProps = Omit<ComponentProps<typeof TestPage>, 'sn'>;

/** A page of tests of a connected device, which the operator scans or chooses from the list. */
export function DeviceTestPage({ header, obstacle, ...page }: DeviceTestPageProps) {
  const format = useProductionText();
  const device = useTestedDevice();
  const wrongScan = useScanObstacle();
  const missingId = device ? 'production-log1' : 'production-choose-device';
  const missing = isOnline(device) ? undefined : format({ id: missingId });
  return (
    <TestPage
      {...page}
      sn={device?.sn ?? ''}
      obstacle={missing ?? wrongScan ?? obstacle}
      header={
        <>
          <ScannedSn />
          <DeviceChoice />
          {header}
        </>
      }
    />
  );
}
