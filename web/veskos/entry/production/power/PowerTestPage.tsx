/*
 * Shows the power test on the common device test page. The plan is checked at each change of its
 * atom, and the text of the first flaw is handed over as the obstacle.
 */
import { useAtomValue } from '../../../foundation/stores/useAtomValue';
import { DeviceTestPage } from '../device/DeviceTestPage';
import { useProductionText } from '../runner/productionText';
import { ProductionRoute } from '../shell/ProductionRoute';
import { findPlanFlaw, powerPlanAtom } from './powerPlan';
import { POWER_TEST } from './powerTest';

const TESTS = [POWER_TEST];

/** Cycles the power of a device, by time or by count. */
export function PowerTestPage() {
  const format = useProductionText();
  const flaw = findPlanFlaw(useAtomValue(powerPlanAtom));
  return <DeviceTestPage page={ProductionRoute.powerTest} tests={TESTS} obstacle={flaw && format({ id: flaw })} />;
}
