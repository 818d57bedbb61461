import type { MessageId } from '../../../foundation/messages/lookup';
import { DeviceStoreKey } from '../../../foundation/stores/deviceStoreKey';
import { useDeviceSection } from '../../../foundation/stores/useDeviceSection';
import { DeviceTestPage } from '../device/DeviceTestPage';
import { useProductionText } from '../runner/productionText';
import { ProductionRoute } from '../shell/ProductionRoute';
import { useTestedDevice } from '../shell/testedDevice';
import { SourceDropStatistics } from './AgeingView';
import { AGEING_AUTO_TEST, AGEING_TESTS } from './ageingTests';
import { AGEING_SET_UP } from './setUpAgeing';
import { isSetUp } from './setUpPresets';

/** Why an ageing run cannot start on the device under test. */
function useAgeingObstacle(id: MessageId): string | undefined {
  const format = useProductionText();
  const presets = useDeviceSection(useTestedDevice()?.sn, DeviceStoreKey.presetList) ?? [];
  return isSetUp(presets) ? undefined : format({ id });
}

/** Ages a device: its set-up, then a single run or a loop. */
export function AgeingPage() {
  const obstacle = useAgeingObstacle('production-aging-not-set-up');
  return (
    <DeviceTestPage
      page={ProductionRoute.aging}
      tests={AGEING_TESTS}
      isInOrder
      findObstacle={({ key }) => (key === AGEING_SET_UP.key ? undefined : obstacle)}
      statistics={<SourceDropStatistics />}
    />
  );
}

const AUTO_TESTS = [AGEING_AUTO_TEST];

/** Checks the connectors of a device that is set up, and ages it until it is stopped. */
export function AgeingAutoTestPage() {
  // The set-up has a page of its own.
  const obstacle = useAgeingObstacle('production-aging-not-set-up-here');
  return (
    <DeviceTestPage
      page={ProductionRoute.agingAutoTest}
      tests={AUTO_TESTS}
      obstacle={obstacle}
      statistics={<SourceDropStatistics />}
    />
  );
}
