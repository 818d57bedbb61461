/*
 * Runs two tests that fill the screen, one judged by the operator and one that passes by itself.
 * In both, `run.show` hands the view its data together with a callback, and the view's presses or
 * touches come back through that callback into the `run.until` that waits for them. The console is
 * told of each test through `startOnConsole`, which also has it end the test with the run.
 */
import type { PointerEvent } from 'react';
import { ProductionTestItem as Item } from '../../../foundation/enums/productionTests';
import type { LightRecord } from '../../../foundation/types/consoleSettings';
import { toCssColour } from '../../../foundation/utils/cssColours';
import { type Follow, productionTest } from '../runner/productionTest';
import { useProductionText } from '../runner/productionText';
import { STRIP_COLOURS } from './lights';
import { startOnConsole } from './openConsoleTest';
import './console.css';

/**
 * Black comes last, after red, green, blue and white, so the run takes five presses.
 */
const COLOURS: readonly LightRecord['color'][] = [...STRIP_COLOURS.map(([, colour]) => colour), { R: 0, G: 0, B: 0 }];

interface ShownColour {
  colour: string;
  next(): void;
}

/** The test for dead pixels. Each colour fills the screens for as long as the operator looks. */
export const deadPixelTest = productionTest<ShownColour>({
  key: 'screen_bad_spot',
  titleId: 'production-test-screen-bad-spot',
  stepIds: ['production-screen-bad-spot-step1', 'production-screen-bad-spot-step2'],
  startId: 'production-screen-bad-spot-test-start',
  passId: 'production-screen-bad-spot-test-pass',
  failId: 'production-screen-bad-spot-test-fail',
  judge: 'operator',
  fillsScreen: true,
  async run(run) {
    // A colour gives way to the next only when the operator has pressed and the console has dealt
    // with the start, whichever comes last. A press made before the console answers still counts,
    // as `run.until` is called first. The five starts share one run, so `startOnConsole` registers
    // the ending only once.
    for (const color of COLOURS) {
      const press: Follow<true> = (onPress) => {
        run.show({ colour: toCssColour(color), next: () => onPress(true) });
        // There is nothing to undo, since the next colour's `run.show` replaces `next`.
        return () => {};
      };
      // The console fills its other screens, which this page does not reach.
      await Promise.all([run.until(press, () => true), startOnConsole(run, Item.screen_bad_spot, { color })]);
    }
    run.log('production-screen-badspot-success');
  },
  Live: ({ state }) =>
    state && (
      <button
        type="button"
        className="dead-pixels"
        data-colour={state.colour}
        style={{ background: state.colour }}
        onClick={() => state.next()}
        aria-label={state.colour}
      />
    ),
});

const TOUCH_LIMIT_MS = 120_000;
const [COLUMNS, ROWS] = [16, 9];
/**
 * Gives 144 blocks, numbered from 0 along the rows: block 17 is the second one in the second row.
 */
const BLOCKS = Array.from({ length: COLUMNS * ROWS }, (_, block) => block);

interface TouchState {
  touched: ReadonlySet<number>;
  touch(block: number): void;
}

/** The test of a touch screen, which passes when every block was touched. A mouse says nothing of a touch screen. */
export const touchTest = productionTest<TouchState>({
  key: 'screen_touch',
  titleId: 'production-test-screen-touch',
  stepIds: ['production-screen-calibration-desc-step1', 'production-screen-calibration-desc-step2'],
  startId: 'production-screen-touch-test-start',
  passId: 'production-screen-touch-test-pass',
  failId: 'production-screen-touch-test-fail',
  judge: 'test',
  fillsScreen: true,
  async run(run) {
    await startOnConsole(run, Item.screen_touch);
    const touched = new Set<number>();
    const touches: Follow<number> = (onTouch) => {
      const touch = (block: number) => {
        // A finger that moves within a block reports it again and again. Leaving early here makes
        // the count one of different blocks.
        if (touched.has(block)) return;
        touched.add(block);
        // `touched` is changed in place, so the view gets a copy that later touches leave as it
        // is.
        run.show({ touched: new Set(touched), touch });
        onTouch(touched.size);
      };
      run.show({ touched, touch });
      return () => {};
    };
    // The time runs from when the start on the console is done. The count is read when the time is
    // up, so the failure may say `143 / 144`.
    const isTooLate = run.wait(TOUCH_LIMIT_MS).then(() => run.fail(`${touched.size} / ${BLOCKS.length}`));
    await Promise.race([run.until(touches, (count) => count === BLOCKS.length), isTooLate]);
  },
  Live: function TouchBlocks({ state }) {
    const format = useProductionText();
    if (!state) return null;
    function followTouch({ pointerType, clientX, clientY }: PointerEvent): void {
      if (pointerType === 'mouse') return;
      // A touch pointer stays captured by the element where it went down, so the event's target
      // would remain the first block. The position tells which block the finger is on now.
      const block = document.elementFromPoint(clientX, clientY)?.getAttribute('data-block');
      // Block 0 passes this check, as its attribute is the non-empty string `0`. Places outside
      // the blocks give nothing.
      if (block) state?.touch(Number(block));
    }
    return (
      <div
        className="touch-blocks"
        style={{ gridTemplateColumns: `repeat(${COLUMNS}, 1fr)` }}
        onPointerDown={followTouch}
        onPointerMove={followTouch}
      >
        {BLOCKS.map((block) => (
          <span key={block} data-block={block} data-touched={state.touched.has(block)} />
        ))}
        <output>
          {format({ id: 'production-test-screen-touch' })} {state.touched.size} / {BLOCKS.length}
        </output>
      </div>
    );
  },
});
