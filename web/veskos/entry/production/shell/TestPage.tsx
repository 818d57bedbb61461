import { type ReactNode, useEffect, useState } from 'react';
import { StateMark, type Tone } from '../../../../kit/controls/smallControls';
import { toast } from '../../../../kit/toast/toast';
import { ActionDialog } from '../../../api/changes/ActionDialog';
import { ProductionTestStatus, TestResultStatus } from '../../../foundation/enums/productionTests';
import type { MessageId } from '../../../foundation/messages/lookup';
import { NoSelectionView } from '../../../foundation/ui/NoSelectionView';
import { logProduction } from '../runner/productionLog';
import type { ProductionTest } from '../runner/productionTest';
import { useProductionText } from '../runner/productionText';
import { isTestItemPassed, openTestResults, type TestResultEntry, useTestResults } from '../runner/testResults';
import { startTest, useTestRun } from '../runner/testRunner';
import { ResultPanels } from './ResultPanels';
import { TestLayout } from './TestLayout';
import { TestView } from './TestView';

interface TestPageProps {
  tests: readonly ProductionTest[];
  /** The device or console under test. Its results are kept under this number. */
  sn: string;
  /** One test leads to the next. */
  isInOrder?: boolean;
  /** It also starts the next one, until one fails or the operator stops it. */
  runsOn?: boolean;
  /** Above the tests: what is under test. */
  header?: ReactNode;
  /** Below the page's statistics. */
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
  const [failed, setFailed] = useState<{ key: string; reason?: string }>();
  const { test: last, isRunning } = useTestRun();
  const results = useTestResults(sn);
  const keys = tests.map(({ key }) => key).join();
  useEffect(() => void openTestResults(sn, keys.split(',')), [sn, keys]);

  // A device that lacks the chosen test may have taken the place of one that has it.
  const chosen = tests.find(({ key }) => key === chosenKey) ?? tests[0];

  function goOn(from: string): void {
    if (!isInOrder) return;
    const next = tests[tests.findIndex(({ key }) => key === from) + 1];
    if (next) choose(next.key);
    if (next && runsOn) void start(next);
    else if (runsOn) logProduction('production-test-log-autoTestDone');
  }

  async function start(test: ProductionTest): Promise<void> {
    const outcome = await startTest(test, sn);
    if (outcome === 'passed') goOn(test.key);
    if (outcome === 'failed' && isInOrder) setFailed({ key: test.key, reason: useTestRun.getState().reason });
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
          <TestView
            key={chosen.key}
            test={chosen}
            obstacle={obstacle ?? findObstacle?.(chosen)}
            onStart={() => begin(chosen)}
          />
        ) : (
          <NoSelectionView message={obstacle ?? format({ id: 'production-no-test-chosen' })} />
        )
      }
      right={
        <>
          <ResultPanels sn={sn}>{statistics}</ResultPanels>
          {failed && (
            <ActionDialog
              titleId={last?.failure?.titleId ?? 'production-modal-title-result-abnormal'}
              okId="production-modal-confirm-continue"
              cancelId={last?.failure?.againId ?? 'production-operation-restart'}
              act={async () => {
                goOn(failed.key);
                return undefined;
              }}
              onClose={() => setFailed(undefined)}
            >
              <p>
                {format({ id: 'production-modal-tips-unusual' })}: {last && format({ id: last.titleId })}
              </p>
              {failed.reason && <p>{failed.reason}</p>}
              {last?.failure && <p>{format({ id: 'production-device-check-confirm-continue' })}</p>}
            </ActionDialog>
          )}
        </>
      }
    />
  );
}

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
