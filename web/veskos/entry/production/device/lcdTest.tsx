import { StateMark, type Tone } from '../../../../kit/controls/smallControls';
import { postNodeLcdTest } from '../../../api/endpoints/productionTests';
import { ProductionTestCommand } from '../../../foundation/enums/consoleSettings';
import { ModelId } from '../../../foundation/enums/device';
import { MachineTestState } from '../../../foundation/enums/diagnostics';
import { colon } from '../../../foundation/messages/colon';
import type { MessageId } from '../../../foundation/messages/lookup';
import { productionTest } from '../runner/productionTest';
import { formatProductionText, useProductionText } from '../runner/productionText';
import { readUntil } from './followDevice';

const { testing, pass } = MachineTestState;

const STATES: Partial<Record<MachineTestState, readonly [Tone, MessageId]>> = {
  [pass]: ['good', 'production-yeijing-test-complete'],
  [MachineTestState.fail]: ['error', 'production-yeijing-test-abnormal'],
};
const BUSY = ['active', 'production-yeijing-testing'] as const;

const describeState = (state: MachineTestState) => STATES[state] ?? BUSY;

const POLLING_MS = 500;

/** Somebody at the device takes the steps that its front LCD asks for. */
export const lcdTest = productionTest<readonly MachineTestState[]>({
  key: 'lcd',
  titleId: 'production-menu-yejing',
  stepIds: [
    'production-yeijing-step1',
    'production-yeijing-step2',
    'production-yeijing-step3',
    'production-yeijing-step4',
  ],
  runningId: 'production-yeijing-testing-status',
  busyId: 'production-yeijing-testing',
  judge: 'operator',
  waitsForOperator: true,
  isOffered: ({ modelId }) => modelId !== ModelId.OrlanMini,
  async run({ sn, need, atEnd, log, tell, note, show, wait, fail }) {
    const ask = async (action?: ProductionTestCommand) => (await need(postNodeLcdTest({ action }, { sn }))).steps;
    const name = (at: number) => `${formatProductionText({ id: 'production-yeijing-test' })} ${at + 1}`;
    atEnd(() => postNodeLcdTest({ action: ProductionTestCommand.stop }, { sn }));
    let steps = await ask(ProductionTestCommand.start);
    if (steps.length === 0) fail(formatProductionText({ id: 'production-test-no-answer' }));
    log('production-yeijing-start-test-guide');
    for (show(steps); steps.includes(testing); show(steps)) {
      await wait(POLLING_MS);
      const before = steps;
      steps = await readUntil({ wait }, ask, () => true, 0);
      // The device was restarted, or another tool has ended the round.
      if (steps.length < before.length) fail(formatProductionText({ id: 'production-yeijing-test-abnormal' }));
      for (const [at, state] of steps.entries()) {
        if (state !== before[at]) note(`${name(at)}${colon()}${formatProductionText({ id: describeState(state)[1] })}`);
      }
    }
    tell('production-yeijing-test-round-end');
    const faulty = [...steps.keys()].filter((at) => steps[at] !== pass);
    if (faulty.length > 0) fail(faulty.map(name).join(', '));
  },
  Live: function LcdSteps({ state: steps }) {
    const format = useProductionText();
    return (
      <ol className="tested-ports">
        {steps?.map((state, at) => {
          const [tone, id] = describeState(state);
          return (
            <li key={at}>
              <StateMark tone={tone}>
                {format({ id: 'production-yeijing-test' })} {at + 1}
                {colon()}
                {format({ id })}
              </StateMark>
            </li>
          );
        })}
      </ol>
    );
  },
});
