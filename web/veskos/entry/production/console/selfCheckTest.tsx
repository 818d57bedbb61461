/*
 * Has the console check its parts, shows each reading as it comes, and waits until every part has
 * a verdict. The run then fails with a list of the parts that did not pass, or ends normally if
 * there are none. The view draws from the same readings, so it shows the parts while the check is
 * still going on.
 */
import { StateMark } from '../../../../kit/controls/smallControls';
import { MachineTestState } from '../../../foundation/enums/diagnostics';
import { ProductionTestItem as Item } from '../../../foundation/enums/productionTests';
import type { ConsoleReading } from '../../../foundation/types/consoleTests';
import { productionTest } from '../runner/productionTest';
import { useProductionText } from '../runner/productionText';
import { openConsoleTest } from './openConsoleTest';
import './console.css';

/**
 * Counts from the first reading, which `openConsoleTest` has already waited for under its own
 * limit.
 */
const CHECK_LIMIT_MS = 60_000;

/** The test in which the console checks its own parts. */
export const selfCheckTest = productionTest<ConsoleReading<Item.device_self_check>>({
  key: 'device_self_check',
  titleId: 'production-test-item-parameterSelfCheck',
  buttonId: 'production-device-check-start',
  stepIds: ['production-device-check-click-self-check-enter-test'],
  startId: 'production-device-check-start-detection',
  passId: 'production-device-check-self-check-normal',
  failId: 'production-device-check-self-check-abnormal',
  runningId: 'production-device-check-self-checking-wait',
  tips: {
    passId: 'production-device-check-self-check-pass',
    failId: 'production-device-check-self-check-abnormal',
  },
  failure: { titleId: 'production-modal-title-unusual', againId: 'production-modal-cancel-recheck' },
  judge: 'test',
  async run(run) {
    const { pass, fail } = MachineTestState;
    const follow = await openConsoleTest(run, Item.device_self_check);
    // An empty list is not a finished check, though `every` alone would say so. With one part
    // passed and another still without a verdict, the wait goes on.
    const isOver = ({ items }: ConsoleReading<Item.device_self_check>) =>
      items.length > 0 && items.every(({ state }) => state === pass || state === fail);
    const { items } = await run.until(
      follow,
      (reading) => {
        // Shown before it is judged, so that the last reading, with all its verdicts, reaches the
        // view too.
        run.show(reading);
        return isOver(reading);
      },
      CHECK_LIMIT_MS,
    );
    // The empty array drops a part that passed, while a string stays as one entry. If the second
    // of two parts fails and has no name, the result is `#1`: the index counts from 0 over all
    // items, as in the view, so both name the part alike.
    const abnormal = items.flatMap(({ name, state }, index) => {
      if (state === pass) return [];
      if (!name) run.log('production-device-check-self-check-index-error');
      return name || `#${index}`;
    });
    if (abnormal.length > 0) run.fail(abnormal.join(', '));
  },
  Live: function CheckedParts({ state }) {
    const format = useProductionText();
    if (!state) return null;
    return (
      <section className="port-list">
        <h3 className="group-title">{format({ id: 'production-device-check-self-check-item' })}</h3>
        <ul>
          {state.items.map(({ name, state: verdict }, index) => (
            <li key={index}>
              <span className="name">{name || `#${index}`}</span>
              <PartState verdict={verdict} />
            </li>
          ))}
        </ul>
      </section>
    );
  },
});

function PartState({ verdict }: { verdict: MachineTestState }) {
  // Whatever is neither pass nor fail is drawn as still being tested, which matches the states for
  // which `isOver` keeps waiting.
  const format = useProductionText();
  if (verdict === MachineTestState.pass)
    return <StateMark tone="good">{format({ id: 'production-test-result-pass' })}</StateMark>;
  if (verdict === MachineTestState.fail)
    return <StateMark tone="error">{format({ id: 'production-yeijing-test-abnormal' })}</StateMark>;
  return <StateMark tone="active">{format({ id: 'production-check-results-testing' })}</StateMark>;
}
