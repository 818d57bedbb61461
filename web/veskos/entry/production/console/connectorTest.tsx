import { useRef } from 'react';
import { createQueue } from '../../../../common/createQueue';
import { KitButton } from '../../../../kit/controls/buttonAndCollapse';
import { StateMark } from '../../../../kit/controls/smallControls';
import { isSuccess } from '../../../api/client/serviceReply';
import {
  getVideoStationSystemMvrStateList,
  putVideoStationSystemMvrSrcSwitch,
} from '../../../api/endpoints/productionTests';
import { ProductionTestItem as Item } from '../../../foundation/enums/productionTests';
import { OnOff } from '../../../foundation/enums/screen';
import type { MvrSource } from '../../../foundation/types/consoleTests';
import { SvgIcon } from '../../../foundation/ui/SvgIcon';
import { productionTest, type TestRun } from '../runner/productionTest';
import { useProductionText } from '../runner/productionText';
import { useTestRun } from '../runner/testRunner';
import { classifySwipeDirection, SwipeDirection } from './classifySwipeDirection';
import { openConsoleTest } from './openConsoleTest';
import './console.css';

const WANTED_SWIPES = 3;
const REREAD_MS = 1000;

interface ConnectorState {
  sources: readonly MvrSource[];
  mainSwipes: number;
  smartSwipes: number;
  /** Shows the next picture, as `switchSource` does. */
  swipe(): void;
  switchSource(): void;
}

/** Follows what comes in, and changes the picture by swipes and the button, until the operator judges. */
async function runConnectorTest(run: TestRun<ConnectorState>): Promise<void> {
  const follow = await openConsoleTest(run, Item.interface_test);
  const inTurn = createQueue();
  const readSources = async () => (await run.need(getVideoStationSystemMvrStateList())).list;
  let state: ConnectorState = {
    sources: await readSources(),
    mainSwipes: 0,
    smartSwipes: 0,
    swipe() {
      show({ mainSwipes: state.mainSwipes + 1 });
      state.switchSource();
    },
    // The next picture is known only once the one before is shown.
    switchSource: () => void inTurn(showNext),
  };
  function show(change: Partial<ConnectorState>): void {
    state = { ...state, ...change };
    run.show(state);
    if (Math.min(state.mainSwipes, state.smartSwipes) >= WANTED_SWIPES) run.askForVerdict();
  }
  async function showNext(): Promise<void> {
    // The pictures stay in view after the run, and no longer change what the console shows.
    if (run.signal.aborted) return;
    const { sources } = state;
    const next = sources[(sources.findIndex(({ isShown }) => isShown === OnOff.on) + 1) % sources.length];
    if (!next) return;
    const reply = await putVideoStationSystemMvrSrcSwitch({ index: next.index });
    if (isSuccess(reply) || reply.isUnanswered) await reread();
    else run.log('production-source-switch-fail');
  }
  // An answer that is lost says nothing of the console, so the last sources stay.
  const reread = async () => show({ sources: await readSources().catch(() => state.sources) });

  const swipes = run.until(follow, ({ swipeCount }) => {
    show({ smartSwipes: swipeCount });
    return false;
  });
  const keepReading = async () => {
    for (;;) {
      await run.wait(REREAD_MS);
      // What is read while the picture changes may still be the one before.
      await inTurn(reread);
    }
  };
  await Promise.race([swipes, keepReading()]);
}

export const connectorTest = productionTest<ConnectorState>({
  key: 'interface_test',
  titleId: 'production-test-interface',
  buttonId: 'production-interface-test-start-detect',
  // The steps in the order of the numbers in their texts.
  stepIds: [
    'production-interface-test-step1',
    'production-interface-test-step2',
    'production-interface-test-step3',
    'production-interface-test-step7',
    'production-interface-test-step4',
    'production-interface-test-step5',
    'production-interface-test-step6',
  ],
  startId: 'production-interface-test-start',
  passId: 'production-interface-test-pass',
  failId: 'production-interface-test-fail',
  judge: 'operator',
  waitsForOperator: true,
  cables: 3,
  run: runConnectorTest,
  Live: ConnectorPictures,
});

function ConnectorPictures({ state }: { state: ConnectorState | undefined }) {
  const format = useProductionText();
  const isRunning = useTestRun((run) => run.isRunning);
  const start = useRef<{ x: number; y: number }>(undefined);
  if (!state) return null;
  const { sources, mainSwipes, smartSwipes, swipe, switchSource } = state;
  const shown = sources.find(({ isShown }) => isShown === OnOff.on);
  return (
    <div className="connector-test">
      <KitButton data-command="switch-source" disabled={!isRunning} onClick={() => switchSource()}>
        {format({ id: 'production-interface-test-switch-source' })}
      </KitButton>
      <div
        className="swipe-area"
        onPointerDown={({ clientX: x, clientY: y, currentTarget, pointerId }) => {
          start.current = { x, y };
          currentTarget.setPointerCapture(pointerId);
        }}
        onPointerUp={({ clientX: x, clientY: y }) => {
          const from = start.current;
          start.current = undefined;
          if (from && classifySwipeDirection(from, { x, y }) === SwipeDirection.previous) swipe();
        }}
        onPointerCancel={() => {
          start.current = undefined;
        }}
      >
        <SvgIcon src="interface-test-icon" width={96} height={96} />
        <strong>{shown?.name}</strong>
      </div>
      <ul className="port-list">
        {sources.map(({ index, name, timing }) => (
          <li key={index} data-port={name} data-linked={timing !== ''}>
            <span className="name">{name}</span>
            <StateMark tone={timing ? 'good' : 'quiet'}>{timing || format({ id: 'device-io-nosignal' })}</StateMark>
          </li>
        ))}
        {(
          [
            ['production-screen-wisdom', smartSwipes],
            ['production-screen-main', mainSwipes],
          ] as const
        ).map(([id, count]) => (
          <li key={id} data-linked={count >= WANTED_SWIPES}>
            <span className="name">{format({ id })}</span>
            <StateMark tone={count >= WANTED_SWIPES ? 'good' : 'quiet'}>
              ← {count} / {WANTED_SWIPES}
            </StateMark>
          </li>
        ))}
      </ul>
    </div>
  );
}
