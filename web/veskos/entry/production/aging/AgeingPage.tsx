import { DeviceStoreKey } from '../../../foundation/stores/deviceStoreKey';
import { useDeviceSection } from '../../../foundation/stores/useDeviceSection';
import { DeviceTestPage } from '../device/DeviceTestPage';
import { useProductionText } from '../runner/productionText';
import { useTestedDevice } from '../shell/testedDevice';
import { SourceDropStatistics } from './AgeingView';
import { AGEING_AUTO_TEST, AGEING_TESTS } from './ageingTests';
import { AGEING_SET_UP } from './setUpAgeing';
import { isSetUp } from './setUpPresets';

/** Why an ageing run cannot start on the device under test. */
function useAgeingObstacle(): string | undefined {
  const format = useProductionText();
  const presets = useDeviceSection(useTestedDevice()?.sn, DeviceStoreKey.presetList) ?? [];
  return isSetUp(presets) ? undefined : format({ id: 'production-aging-not-set-up' });
}

/** Ages a device: its set-up, then a single run or a loop. */
export function AgeingPage() {
  const sn = useTestedDevice()?.sn ?? '';
  const obstacle = useAgeingObstacle();
  return (
    <DeviceTestPage
      tests={AGEING_TESTS}
      isInOrder
      findObstacle={({ key }) => (key === AGEING_SET_UP.key ? undefined : obstacle)}
      statistics={<SourceDropStatistics sn={sn} />}
    />
  );
}

const AUTO_TESTS = [AGEING_AUTO_TEST];

/** Checks the connectors of a device that is set up, and ages it until it is stopped. */
export function AgeingAutoTestPage() {
  const sn = useTestedDevice()?.sn ?? '';
  return (
    <DeviceTestPage tests={AUTO_TESTS} obstacle={useAgeingObstacle()} statistics={<SourceDropStatistics sn={sn} />} />
  );
}
