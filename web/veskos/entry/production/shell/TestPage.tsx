import { type ReactNode, useEffect, useRef, useState } from 'react';
import { StateMark, type Tone } from '../../../../kit/controls/smallControls';
import { toast } from '../../../../kit/toast/toast';
import { ProductionTestStatus, TestResultStatus } from '../../../foundation/enums/productionTests';
import type { MessageId } from '../../../foundation/messages/lookup';
import { NoSelectionView } from '../../../foundation/ui/NoSelectionView';
import { logProduction } from '../runner/productionLog';
import type { ProductionTest } from '../runner/productionTest';
import { useProductionText } from '../runner/productionText';
import { isTestItemPassed, openTestResults, type TestResultEntry, useTestResults } from '../runner/testResults';
import { startTest, useTestRun } from '../runner/testRunner';
import { ResultPanels } from './ResultPanels';
import { ResultQuestion, type TestVerdict } from './ResultQuestion';
import { TestLayout } from './TestLayout';
import { TestView } from './TestView';

interface TestPageProps {
  tests: readonly ProductionTest[];
  /** The device or console under test. Its results are kept under this number. */
  sn: string;
  /** Whether one test leads to the next. */
  isInOrder?: boolean;
  /** Whether a passed test also starts the next one, until one fails or the operator stops it. */
  runsOn?: boolean;
  /** What stands above the tests, such as the number of the device. */
  header?: ReactNode;
  /** What stands below the page's statistics. */
  statistics?: ReactNode;
  /** Why nothing can be tested now. */
  obstacle?: string;
  /** Why this one test cannot start now. */
  findObstacle?(test: ProductionTest): string | undefined;
}

/** A page of tests, each of which is a row of its table. */
export function TestPage({ tests, sn, isInOrder, runsOn, header, statistics, obstacle, findObstacle }: TestPageProps) {
  const format = useProductionText();
  const [chosenKey, choose] = useState(tests[0]?.key);
  const [verdict, setVerdict] = useState<TestVerdict>();
  const { isRunning, test: ranLast } = useTestRun();
  const results = useTestResults(sn);
  const keys = tests.map(({ key }) => key).join();
  useEffect(() => void openTestResults(sn, keys.split(',')), [sn, keys]);

  // The chosen test may be missing, when a device without it has taken the place of one that had it. While it runs,
  // perhaps on a card that was pulled out, its buttons are needed.
  const chosen = tests.find(({ key }) => key === chosenKey) ?? (isRunning ? ranLast : tests[0]);

  const findNext = (from: ProductionTest) => tests[tests.findIndex(({ key }) => key === from.key) + 1];
  const findReason = (test: ProductionTest) => obstacle ?? findObstacle?.(test);

  function goOn(from: ProductionTest): void {
    if (!isInOrder) return;
    const next = findNext(from);
    if (next && runsOn) testNow(next);
    else if (next) choose(next.key);
    else if (runsOn) logProduction('production-test-log-autoTestDone');
  }

  // A test lasts long, and is still put back while the operator leaves the page. What follows it goes by the page as it
  // is then: the device may have gone, or another one may have come.
  const onEnded = useRef<(test: ProductionTest, isPassed: boolean, testedSn: string) => void>(undefined);
  useEffect(() => {
    onEnded.current = (test, isPassed, testedSn) => {
      if (!isInOrder || testedSn !== sn) return;
      const isToBeSeen = !runsOn && findNext(test) !== undefined && hasFoundByItself(test);
      if (isPassed && !isToBeSeen) goOn(test);
      else setVerdict({ test, isPassed, reason: useTestRun.getState().reason });
    };
    return () => {
      onEnded.current = undefined;
    };
  });

  async function start(test: ProductionTest): Promise<void> {
    const outcome = await startTest(test, sn);
    if (outcome !== 'stopped') onEnded.current?.(test, outcome === 'passed', sn);
  }

  function testNow(test: ProductionTest): void {
    choose(test.key);
    // The device may have gone meanwhile.
    if (!findReason(test)) void start(test);
  }

  function begin(test: ProductionTest): void {
    if (runsOn) logProduction('production-test-log-startAutoTest');
    void start(test);
  }

  function chooseTest(key: string): void {
    if (isRunning) toast.warning(format({ id: 'production-test-card-testing' }));
    else choose(key);
  }

  return (
    <TestLayout
      left={
        <>
          {header}
          <ul className="test-list">
            {tests.map(({ key, titleId }) => (
              <li key={key}>
                <button
                  type="button"
                  className="list-row"
                  data-test={key}
                  aria-current={key === chosen?.key}
                  onClick={() => chooseTest(key)}
                >
                  <span className="name ellipsis" title={format({ id: titleId })}>
                    {format({ id: titleId })}
                  </span>
                  <TestMark status={toTestStatus(results.find(({ testKey }) => testKey === key))} />
                </button>
              </li>
            ))}
          </ul>
        </>
      }
      center={
        chosen ? (
          <TestView key={chosen.key} test={chosen} obstacle={findReason(chosen)} onStart={() => begin(chosen)} />
        ) : (
          <NoSelectionView message={obstacle ?? format({ id: 'production-no-test-chosen' })} />
        )
      }
      right={
        <>
          <ResultPanels sn={sn}>{statistics}</ResultPanels>
          {verdict && (
            <ResultQuestion
              {...verdict}
              onContinue={() => {
                setVerdict(undefined);
                goOn(verdict.test);
              }}
              onAgain={() => {
                setVerdict(undefined);
                testNow(verdict.test);
              }}
            />
          )}
        </>
      }
    />
  );
}

/**
 * Whether a test has found its result while nobody had a hand in it. Then it stays in view until the operator has seen
 * it.
 */
const hasFoundByItself = ({ judge, waitsForOperator, fillsScreen, Live }: ProductionTest) =>
  judge === 'test' && !waitsForOperator && !fillsScreen && Live !== undefined;

function toTestStatus(entry: TestResultEntry | undefined): ProductionTestStatus {
  if (!entry) return ProductionTestStatus.notStarted;
  if (entry.testStatus === TestResultStatus.testing) return ProductionTestStatus.inProgress;
  if (isTestItemPassed(entry)) return ProductionTestStatus.testSuccess;
  return entry.testStatus === TestResultStatus.failed
    ? ProductionTestStatus.testFailed
    : ProductionTestStatus.notStarted;
}

const MARKS: Readonly<Record<ProductionTestStatus, readonly [Tone, MessageId]>> = {
  [ProductionTestStatus.notStarted]: ['quiet', 'production-check-results-not-started'],
  [ProductionTestStatus.inProgress]: ['active', 'production-check-results-testing'],
  [ProductionTestStatus.testSuccess]: ['good', 'production-test-result-pass'],
  [ProductionTestStatus.testFailed]: ['error', 'production-test-result-fail'],
};

function TestMark({ status }: { status: ProductionTestStatus }) {
  const [tone, id] = MARKS[status];
  return <StateMark tone={tone}>{useProductionText()({ id })}</StateMark>;
}
