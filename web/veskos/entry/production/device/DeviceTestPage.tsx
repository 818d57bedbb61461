import type { ComponentProps } from 'react';
import { useDeviceListStore } from '../../../api/stores/deviceListStore';
import type { MessageId } from '../../../foundation/messages/lookup';
import { useAtomValue } from '../../../foundation/stores/useAtomValue';
import { useBenchSession } from '../runner/benchSession';
import { useProductionText } from '../runner/productionText';
import { ScannedSn, useScanObstacle } from '../shell/ScannedSn';
import { TestPage } from '../shell/TestPage';
import { isOnline, takingAtom, useTestedDevice } from '../shell/testedDevice';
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
  // A device that has left its project, as after a reset, can still be handed in. The number may also be that of a
  // console.
  const benchSn = useBenchSession(({ sn }) => sn);
  const isListed = useDeviceListStore(({ allDeviceList }) => allDeviceList.some(({ sn }) => sn === benchSn));
  const wrongScan = useScanObstacle();
  const taking = useAtomValue(takingAtom) ? format({ id: 'production-test-link-statusLoading' }) : undefined;
  const missingId = device ? offlineId : 'production-choose-device';
  const missing = isOnline(device) ? undefined : format({ id: missingId });
  return (
    <TestPage
      {...page}
      sn={device?.sn ?? (isListed ? benchSn : '')}
      obstacle={missing ?? taking ?? wrongScan ?? obstacle}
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
