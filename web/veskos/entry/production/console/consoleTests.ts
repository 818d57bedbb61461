// The tests of a hardware console, in the order in which the factory takes them.
import { ProductionTestItem as Item } from '../../../foundation/enums/productionTests';
import type { MessageId } from '../../../foundation/messages/lookup';
import type { ProductionTest } from '../runner/productionTest';
import { consoleAgeingTest } from './ageingTest';
import { networkTest, timecodeTest } from './cableTests';
import { connectorTest } from './connectorTest';
import { fanTest } from './fanTest';
import { appearanceTest, hingeTest } from './handTests';
import { keyboardTest, physicalKeyTest } from './keyTests';
import { brightnessTest, lampTest } from './lightTests';
import { faderTest, knobTest } from './midiTests';
import { startOnConsole } from './openConsoleTest';
import { deadPixelTest, touchTest } from './screenTests';
import { selfCheckTest } from './selfCheckTest';
import { usbPlugTest, usbReadWriteTest, usbSquareTest } from './usbTests';

/** Every run begins with a notice that has the console get ready. */
const onConsole = (test: ProductionTest): ProductionTest => ({
  ...test,
  async run(run) {
    await startOnConsole(run, Item.startConsole);
    await test.run(run);
  },
});

/** Tells the log which part of a series begins with the test of this key. */
const announcing = (parts: Readonly<Record<string, MessageId>>) => (test: ProductionTest) => ({
  ...test,
  partId: parts[test.key],
});

/** The tests for a console that was repaired, each of which can be taken by itself. */
export const MAINTENANCE_TESTS: readonly ProductionTest[] = [
  ...[usbPlugTest, usbReadWriteTest, usbSquareTest, networkTest, keyboardTest, deadPixelTest, touchTest],
  ...[timecodeTest, physicalKeyTest, connectorTest, brightnessTest, fanTest, selfCheckTest],
  ...[knobTest, faderTest, lampTest, hingeTest, appearanceTest],
].map(onConsole);

/** The tests of the finished console. */
export const MACHINE_TESTS: readonly ProductionTest[] = MAINTENANCE_TESTS.map(
  announcing({
    [usbPlugTest.key]: 'production-machine-test-start',
    [deadPixelTest.key]: 'production-machine-test-screen',
  }),
);

/** The tests of a board before it is built in, without screens and keys. */
export const BARE_METAL_TESTS: readonly ProductionTest[] = [
  ...[selfCheckTest, usbPlugTest, usbReadWriteTest, usbSquareTest, networkTest, timecodeTest, connectorTest, fanTest],
]
  .map(onConsole)
  .map(announcing({ [selfCheckTest.key]: 'production-bare-metal-test-start' }));

export const AGEING_TESTS: readonly ProductionTest[] = [consoleAgeingTest].map(onConsole);
