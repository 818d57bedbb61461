import { attach, findPage } from '../support/runningConsole';
import { LEFT_WING, MAIN } from '../support/showBench';
import type { Action } from './action';
import { playAction } from './playAction';
import type { Stage } from './startStage';
import { Tally } from './Tally';

const REMEMBERED_ACTIONS = 15;

/** What follows each round. It brings the page to the same view, because memory is measured next. */
const END_OF_ROUND: Action = {
  kind: 'back to the main screen',
  copies: 0,
  route: '/editor',
  reach: 'view',
  async run({ page, chooseScreens, press, pointAt, untilGone }) {
    // Going by another screen drops the selection, and with it the fields of the layer.
    await chooseScreens(LEFT_WING);
    await chooseScreens(MAIN);
    await press('f', 'Control');
    await page.mouse.move(...(await pointAt('.source-library [data-virtuoso-scroller]')));
    await page.mouse.wheel({ deltaY: -10_000 });
    await untilGone('.toast');
  },
};

/** Plays the actions, counts them and remembers the last ones. */
export class Player {
  readonly tally = new Tally();
  readonly lastActions: string[] = [];
  actionCount = 0;

  constructor(
    private readonly stage: Stage,
    private readonly seed: string,
  ) {}

  /** Plays a round over a connection of its own: every element that is touched is kept alive until that ends. */
  async playRound(actions: readonly Action[]): Promise<void> {
    const { stage, lastActions } = this;
    const browser = await attach(stage.run);
    const page = await findPage(browser, '/web/veskos/');
    const note = (detail: string) => void lastActions.push(`${lastActions.pop()}, ${detail}`);

    for (const action of [...actions, END_OF_ROUND]) {
      if (action !== END_OF_ROUND) this.actionCount++;
      lastActions.push(`${this.actionCount}. ${action.kind}`);
      if (lastActions.length > REMEMBERED_ACTIONS) lastActions.shift();
      const outcome = await playAction(action, { stage, page, note, diceName: `${this.seed} ${this.actionCount}` });
      note(outcome);
      this.tally.add(action, outcome);
    }
    await browser.disconnect();
  }
}
