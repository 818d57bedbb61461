import { type ReactNode, useEffect, useRef, useState } from 'react';
import { StateMark, type Tone } from '../../../../kit/controls/smallControls';
import { toast } from '../../../../kit/toast/toast';
import { ProductionTestStatus, TestResultStatus } from '../../../foundation/enums/productionTests';
import type { MessageId } from '../../../foundation/messages/lookup';
import { NoSelectionView } from '../../../foundation/ui/NoSelectionView';
import {
  forgetResults,
  hasVerdict,
  isTestItemPassed,
  listTests,
  type TestResultEntry,
  useBenchSession,
} from '../runner/benchSession';
import { describeResults } from '../runner/describeResults';
import { logProduction, ProductionMessageType, writeProductionLog } from '../runner/productionLog';
import type { ProductionTest } from '../runner/productionTest';
import { useProductionText } from '../runner/productionText';
import { startTest, useTestRun } from '../runner/testRunner';
import { ResultPanels } from './ResultPanels';
import { ResultQuestion, type TestVerdict } from './ResultQuestion';
import { TestLayout } from './TestLayout';
import { TestView } from './TestView';

interface TestPageProps {
  /** The name of the page, under which its results are kept. */
  page?: string;
  tests: readonly ProductionTest[];
  /** The device or console under test. */
  sn: string;
  /** Whether one test leads to the next. */
  isInOrder?: boolean;
  /**
   * Whether all tests are one run, which always begins with the first. Each starts the next one, until one fails or the
   * operator stops it.
   */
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

const NO_RESULTS: readonly TestResultEntry[] = [];

/** A page of tests, each of which is a row of its table. */
export function TestPage({
  page,
  tests,
  sn,
  isInOrder,
  runsOn,
  header,
  statistics,
  obstacle,
  findObstacle,
}: TestPageProps) {
  const format = useProductionText();
  const [chosenKey, choose] = useState(tests[0]?.key);
  const [verdict, setVerdict] = useState<TestVerdict>();
  const { isRunning, test: ranLast } = useTestRun();
  const sessionId = useBenchSession(({ id }) => id);
  const results = useBenchSession((session) => (session.sn === sn ? session.results : NO_RESULTS));
  const findResult = (key: string) => results.find((entry) => entry.testKey === key && entry.page === page);
  const keys = tests.map(({ key }) => key).join();
  // While the next device is being taken, the page still shows the one before, whose tests may be others.
  const isOwnSession = useBenchSession((session) => session.sn === '' || session.sn === sn);
  useEffect(() => {
    if (isOwnSession) listTests(page, tests);
  }, [isOwnSession, sessionId, page, keys]);

  // Each device begins with the first test, and with no question about the one before.
  const subject = `${sessionId} ${sn}`;
  const [lastSubject, setLastSubject] = useState(subject);
  if (subject !== lastSubject) {
    setLastSubject(subject);
    choose(tests[0]?.key);
    setVerdict(undefined);
  }

  const list = useRef<HTMLUListElement>(null);
  useEffect(() => {
    list.current?.querySelector('[aria-current=true]')?.scrollIntoView?.({ block: 'nearest' });
  }, [chosenKey]);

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
    else if (runsOn) endRun();
  }

  /** Says how the run has gone, and shows the first test that was not passed. */
  function endRun(): void {
    const own = useBenchSession.getState().results.filter((entry) => entry.page === page);
    const failed = own.find((entry) => hasVerdict(entry) && !isTestItemPassed(entry));
    const { failed: failedType, passed } = ProductionMessageType;
    writeProductionLog(`${format({ id: 'production-test-log-autoTestDone' })} ${describeResults(own)}`, {
      msgType: failed ? failedType : passed,
    });
    if (failed) choose(failed.testKey);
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
    const outcome = await startTest(test, sn, page);
    if (outcome !== 'stopped') onEnded.current?.(test, outcome === 'passed', sn);
  }

  function testNow(test: ProductionTest): void {
    choose(test.key);
    // The device may have gone meanwhile.
    if (!findReason(test)) void start(test);
  }

  function begin(test: ProductionTest): void {
    const [first = test] = tests;
    if (!runsOn) {
      void start(test);
      return;
    }
    logProduction('production-test-log-startAutoTest');
    void forgetResults(page);
    testNow(first);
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
          <ul className="test-list" ref={list}>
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
                  <TestMark status={toTestStatus(findResult(key))} />
                </button>
              </li>
            ))}
          </ul>
        </>
      }
      center={
        chosen ? (
          <TestView
            key={chosen.key}
            page={page}
            test={chosen}
            result={findResult(chosen.key)}
            obstacle={findReason(chosen)}
            onStart={() => begin(chosen)}
          />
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
