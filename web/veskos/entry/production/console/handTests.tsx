import { StateMark } from '../../../../kit/controls/smallControls';
import { ProductionTestItem as Item } from '../../../foundation/enums/productionTests';
import { OnOff } from '../../../foundation/enums/screen';
import { productionTest } from '../runner/productionTest';
import { useProductionText } from '../runner/productionText';
import { openConsoleTest } from './openConsoleTest';

interface HingeState {
  isClosed: boolean;
  /** Whether the screen was closed since the test began. `isOpeningFound` says whether it was opened after that. */
  isClosureFound: boolean;
  isOpeningFound: boolean;
}

/** The test of the hinge, whose angle the operator measures. The console only tells whether its screen is closed. */
export const hingeTest = productionTest<HingeState>({
  key: 'shaft',
  titleId: 'production-test-shaft',
  stepIds: ['production-test-rotation-shaft-step1', 'production-test-rotation-shaft-step2'],
  startId: 'production-rotation-shaft-test-start',
  passId: 'production-rotation-shaft-test-pass',
  failId: 'production-rotation-shaft-test-fail',
  judge: 'operator',
  waitsForOperator: true,
  async run(run) {
    let state: HingeState = { isClosed: false, isClosureFound: false, isOpeningFound: false };
    const follow = await openConsoleTest(run, Item.startConsole);
    await run.until(follow, (reading) => {
      const isClosed = reading.isClosed === OnOff.on;
      state = {
        isClosed,
        isClosureFound: state.isClosureFound || isClosed,
        isOpeningFound: state.isOpeningFound || (state.isClosureFound && !isClosed),
      };
      run.show(state);
      return state.isOpeningFound;
    });
  },
  Live: function HingeMarks({ state }) {
    const format = useProductionText();
    if (!state) return null;
    const marks = [
      ['production-shaft-closed', state.isClosureFound],
      ['production-shaft-opened', state.isOpeningFound],
    ] as const;
    return marks.map(([id, isFound]) => (
      <StateMark key={id} tone={isFound ? 'good' : 'quiet'}>
        {format({ id })}
      </StateMark>
    ));
  },
});

/** The test of the looks, about which only the operator can say anything. So it asks at once. */
export const appearanceTest = productionTest({
  key: 'appearance',
  titleId: 'production-test-item-lcdTest',
  stepIds: ['production-test-card-buttonTestConfirm'],
  judge: 'operator',
  run: async () => {},
});
