import { useEffect, useState } from 'react';
import { KitButton } from '../../../../kit/controls/buttonAndCollapse';
import { ActionDialog } from '../../../api/changes/ActionDialog';
import { colon } from '../../../foundation/messages/colon';
import type { MessageId } from '../../../foundation/messages/lookup';
import { hasVerdict, isTestItemPassed, type TestResultEntry } from '../runner/benchSession';
import type { ProductionTest } from '../runner/productionTest';
import { useProductionText } from '../runner/productionText';
import { confirmNextStep, judgeTest, mayJudge, stopTest, useTestRun } from '../runner/testRunner';

interface TestViewProps {
  page?: string;
  test: ProductionTest;
  /** What came of the test when it ran last. */
  result?: TestResultEntry;
  obstacle?: string;
  onStart(): unknown;
}

/** A test with its instructions, what it shows, and the buttons that run and judge it. */
export function TestView(props: TestViewProps) {
  const { page, test, result } = props;
  const format = useProductionText();
  const run = useTestRun();
  const isOwn = run.test?.key === test.key && run.page === page;
  const isRunning = isOwn && run.isRunning;
  const { Live } = test;
  const live = Live && <Live state={isOwn ? run.live : undefined} />;
  return (
    <section className="test-view" aria-busy={isRunning}>
      <h2>{format({ id: test.titleId })}</h2>
      {test.stepIds.length > 0 && <TestSteps ids={test.stepIds} />}
      {isRunning ? <RunState test={test} /> : <LastResult test={test} result={result} />}
      <TestButtons {...props} isRunning={isRunning} />
      {test.fillsScreen && isRunning && !run.isJudged ? <WholeScreen>{live}</WholeScreen> : !test.fillsScreen && live}
    </section>
  );
}

const BEGINS_WITH_NUMBER = /^[\d①]/;

function TestSteps({ ids }: { ids: readonly MessageId[] }) {
  const format = useProductionText();
  const texts = ids.map((id) => format({ id }));
  // The texts of some tests bring their own numbers, and leave a heading or a remark among them without one.
  const areNumbered = texts.some((text) => BEGINS_WITH_NUMBER.test(text));
  return (
    <div>
      <h3 className="group-title">{format({ id: 'production-operation-instructions' })}</h3>
      <ol className="test-steps" data-numbered={areNumbered}>
        {ids.map((id, index) => texts[index] && <li key={id}>{texts[index]}</li>)}
      </ol>
    </div>
  );
}

function RunState({ test }: { test: ProductionTest }) {
  const format = useProductionText();
  const { isEnding, isJudged, isNextAsked, toldId } = useTestRun();
  // Whether the operator has to plug in or press something. They are then not told to leave the device alone.
  const isOperated = test.waitsForOperator || isNextAsked;
  const id = isEnding
    ? 'production-test-loading-reset'
    : isJudged
      ? 'production-test-result-select'
      : (toldId ?? test.runningId ?? (isOperated ? 'production-check-results-testing' : 'production-test-running'));
  return (
    <div role="status">
      {isJudged && toldId && <p>{format({ id: toldId })}</p>}
      <p className="test-state">{format({ id })}</p>
    </div>
  );
}

function LastResult({ test, result }: Pick<TestViewProps, 'test' | 'result'>) {
  const format = useProductionText();
  const { passId, failId, tips, promptId } = test;
  if (!result || !hasVerdict(result)) return promptId ? <p>{format({ id: promptId })}</p> : null;
  const isPassed = isTestItemPassed(result);
  const id = isPassed
    ? (tips?.passId ?? passId ?? 'production-test-result-pass')
    : (tips?.failId ?? failId ?? 'production-test-result-fail');
  return (
    <div role="status">
      <p className="test-state" data-outcome={isPassed ? 'passed' : 'failed'}>
        {format({ id })}
      </p>
      {result.reason && (
        <p>
          {format({ id: 'production-fail-reason' })}
          {colon()}
          {result.reason}
        </p>
      )}
    </div>
  );
}

/**
 * The buttons of a test. The one that starts it stays in its place while the test runs, so that no other one comes under
 * the second half of a double click.
 */
function TestButtons({ test, result, obstacle, onStart, isRunning }: TestViewProps & { isRunning: boolean }) {
  const format = useProductionText();
  const run = useTestRun();
  const draw = (id: MessageId, command: string, onClick: () => unknown, props: object = {}) => (
    <KitButton size="large" data-command={command} onClick={() => void onClick()} {...props}>
      {format({ id })}
    </KitButton>
  );
  const busyId = isRunning && !run.isJudged ? test.busyId : undefined;
  const startId = result && hasVerdict(result) ? 'production-btn-reset' : (test.buttonId ?? 'production-btn-start');
  return (
    <div className="test-buttons">
      {draw(busyId ?? startId, 'start-test', onStart, {
        type: isRunning ? undefined : 'primary',
        disabled: run.isRunning || obstacle !== undefined,
        loading: busyId !== undefined,
      })}
      {/* A touch screen shows no tooltip. */}
      {!run.isRunning && obstacle && <span>{obstacle}</span>}
      {isRunning && (
        <>
          {run.isNextAsked && draw('production-test-next', 'next-step', confirmNextStep, { type: 'primary' })}
          {test.judge === 'operator' &&
            draw('production-operation-ok', 'pass-test', () => judgeTest(true), {
              type: 'primary',
              disabled: run.isEnding || !mayJudge(test, true),
            })}
          {(test.judge === 'operator' || test.waitsForOperator) &&
            draw('production-operation-cancel', 'fail-test', () => judgeTest(false), {
              danger: true,
              disabled: run.isEnding || !mayJudge(test, false),
            })}
          <StopButton test={test} isEnding={run.isEnding} />
        </>
      )}
    </div>
  );
}

/** The button that stops the run that is under way. Its question ends with that run, and is not about the next one. */
function StopButton({ test, isEnding }: { test: ProductionTest; isEnding: boolean }) {
  const format = useProductionText();
  const [isAsked, ask] = useState(false);
  return (
    <>
      <KitButton
        size="large"
        data-command="stop-test"
        disabled={isEnding}
        onClick={() => (test.confirmsStop ? ask(true) : stopTest())}
      >
        {format({ id: test.stopButtonId ?? 'production-btn-stop' })}
      </KitButton>
      {isAsked && (
        <ActionDialog
          titleId="production-stop-test"
          okId="common-action-yes"
          cancelId="common-action-no"
          act={async () => {
            stopTest();
            return undefined;
          }}
          onClose={() => ask(false)}
        >
          {format({ id: 'production-aging-stop-confirm' })}
        </ActionDialog>
      )}
    </>
  );
}

/** Covers the whole display with a test, window frames included. Escape ends the test, because no button is in view. */
function WholeScreen({ children }: { children: React.ReactNode }) {
  useEffect(() => {
    // The browser may refuse the whole display. Then the test fills the page.
    void document.documentElement.requestFullscreen?.().catch(() => {});
    const onKey = ({ key }: KeyboardEvent) => {
      if (key === 'Escape') stopTest();
    };
    // The browser keeps the Escape with which it leaves the whole display to itself.
    const onChange = () => {
      if (!document.fullscreenElement) stopTest();
    };
    window.addEventListener('keydown', onKey);
    document.addEventListener('fullscreenchange', onChange);
    return () => {
      window.removeEventListener('keydown', onKey);
      document.removeEventListener('fullscreenchange', onChange);
      if (document.fullscreenElement) void document.exitFullscreen().catch(() => {});
    };
  }, []);
  return <div className="test-screen">{children}</div>;
}
