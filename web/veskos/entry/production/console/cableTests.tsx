import { MachineTestState, UsbLinkState } from '../../../foundation/enums/diagnostics';
import { ProductionTestItem as Item } from '../../../foundation/enums/productionTests';
import type { FormatMessage } from '../../../foundation/messages/lookup';
import type { CableReading } from '../../../foundation/types/consoleTests';
import { productionTest } from '../runner/productionTest';
import { formatProductionText, useProductionText } from '../runner/productionText';
import { openConsoleTest } from './openConsoleTest';
import { areAllLinked, isLinked, PortList } from './PortList';

/** How long the console may take to send data through the cable and back. */
const LOOP_LIMIT_MS = 30_000;

/** The test of the two Ethernet ports, which one cable joins. */
export const networkTest = productionTest<MachineTestState>({
  key: 'newwork_link',
  titleId: 'production-test-network',
  stepIds: ['production-network-interface-step1', 'production-network-interface-step2'],
  startId: 'production-network-interface-test-start',
  passId: 'production-network-interface-test-pass',
  failId: 'production-network-interface-test-fail',
  runningId: 'production-network-interface-testing',
  judge: 'test',
  cables: 1,
  async run(run) {
    const { pass, fail } = MachineTestState;
    const follow = await openConsoleTest(run, Item.newwork_link);
    const { state } = await run.until(follow, (reading) => [pass, fail].includes(reading.state), LOOP_LIMIT_MS);
    run.show(state);
    run.note(describeNetworkResult(state, formatProductionText));
    if (state === fail) run.fail('');
  },
  Live: function NetworkResult({ state }) {
    const format = useProductionText();
    return state !== undefined && <p>{describeNetworkResult(state, format)}</p>;
  },
});

function describeNetworkResult(state: MachineTestState, format: FormatMessage): string {
  const resultId = state === MachineTestState.pass ? 'production-test-result-pass' : 'production-test-result-fail';
  return `${format({ id: 'production-network-interface-test-completed' })} ${format({ id: resultId })}`;
}

/**
 * The test of the timecode connectors. There is one input for all outputs, so an output stays green once its signal has
 * come in.
 */
export const timecodeTest = productionTest<readonly CableReading[]>({
  key: 'ltc_mtc',
  titleId: 'production-test-ltc-mtc',
  stepIds: [
    'production-ltc-mtc-step1',
    'production-ltc-mtc-step2',
    'production-ltc-mtc-step3',
    'production-ltc-mtc-step4',
  ],
  judge: 'test',
  waitsForOperator: true,
  cables: 2,
  async run(run) {
    const found = new Set<string>();
    const follow = await openConsoleTest(run, Item.ltc_mtc);
    await run.until(follow, ({ ports }) => {
      for (const { name } of ports.filter(isLinked)) found.add(name);
      const seen = ports.map((port) => (found.has(port.name) ? { ...port, linkState: UsbLinkState.link } : port));
      run.show(seen);
      return areAllLinked(seen);
    });
  },
  Live: ({ state }) => state && <PortList ports={state} />,
});
