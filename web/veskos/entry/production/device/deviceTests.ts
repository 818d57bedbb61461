import type { ProductionTest } from '../runner/productionTest';

/** The tests of a device, in the order of the menu. */
export const DEVICE_TESTS: readonly ProductionTest[] = [];
