import { useEffect, useMemo } from 'react';
import { useSearchParams } from 'react-router';
import { toast } from '../../../../kit/toast/toast';
import { describeRefusal } from '../../../api/changes/tellRefusal';
import { DeviceStoreKey } from '../../../foundation/stores/deviceStoreKey';
import { useDeviceValue } from '../../../foundation/stores/useDeviceValue';
import { useBenchSession } from '../runner/benchSession';
import { ProductionRoute } from '../shell/ProductionRoute';
import { takeUnderTest, useTestedDevice } from '../shell/testedDevice';
import { DeviceTestPage } from './DeviceTestPage';
import { DEVICE_TESTS } from './deviceTests';
import { SELF_CHECK } from './selfCheck';

/** The tests of a connected device: its self check, then whatever it has connectors for. */
export function DoctorPage() {
  const device = useTestedDevice();
  const [parameters] = useSearchParams();
  const wanted = parameters.get('Sn');
  useEffect(() => {
    // The way back from the ageing names the device that is under test already.
    if (!wanted || wanted === useBenchSession.getState().sn) return;
    void takeUnderTest(wanted).then((failure) => failure && toast.error(describeRefusal(failure)));
  }, [wanted]);

  // The list of tests follows the device's connectors, which are loaded after its record and change with its cards.
  const offered = useDeviceValue(device?.sn, DeviceStoreKey.interfaceList, () => {
    const fitting = DEVICE_TESTS.filter(({ isOffered }) => device && (isOffered?.(device) ?? true));
    return fitting.map(({ key }) => key).join();
  });
  const tests = useMemo(
    () => [SELF_CHECK, ...DEVICE_TESTS.filter(({ key }) => offered.split(',').includes(key))],
    [offered],
  );
  return <DeviceTestPage page={ProductionRoute.doctor} tests={tests} isInOrder />;
}
