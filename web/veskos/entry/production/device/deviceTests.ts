import type { ProductionTest } from '../runner/productionTest';
import { inputTest } from './inputTest';
import { outputTest } from './outputTest';

/** The tests of a device, in the order of the menu. */
export const DEVICE_TESTS: readonly ProductionTest[] = [inputTest, outputTest];
