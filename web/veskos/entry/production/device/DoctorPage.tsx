import { TestPage } from '../shell/TestPage';
import { useTestedDevice } from '../shell/testedDevice';
import { DEVICE_TESTS } from './deviceTests';

/** The tests of a connected device. */
export function DoctorPage() {
  const device = useTestedDevice();
  return <TestPage tests={DEVICE_TESTS} sn={device?.sn ?? ''} />;
}
