import { ScreenType } from '../../../web/veskos/foundation/enums/screen';
import { listedScreen } from '../../support/show/screenVerbs';
import { type Action, onRoute, type Turn } from '../action';
import { NothingToChoose } from '../Dice';

const MOST_OUTPUTS = 4;
const [YES, NO] = ['#deleteModal-ok', '#deleteModal-cancel'];
const OUTPUTS = '.screen-wrap-actived [data-output] .face';

/** Gives the number of its outputs. */
async function openAnyScreen({ page, dice, clickAny, press, passFrames, count }: Turn): Promise<number> {
  const screens = await page.evaluate(() => globalThis.dumpShow().screens.map(({ guid, type }) => ({ guid, type })));
  // The other kinds have few outputs to choose from, and little freedom to place them.
  const { guid } = dice.pick(dice.chance(0.8) ? screens.filter(({ type }) => type === ScreenType.normal) : screens);
  await clickAny(`${listedScreen(guid)} .choose`);
  await passFrames(2);
  await press('f', 'Control');
  await passFrames(2);
  return count(OUTPUTS);
}

/** Beside the first output, so that the screen does not drift apart. */
function pickPlace({ dice, pointAt }: Turn) {
  const [across, down] = dice.shuffle([dice.between(0.3, 0.7), dice.between(1.05, 1.4)]);
  return pointAt(OUTPUTS, across, down);
}

/** A change that costs more than the operator may think is asked about, at times twice. */
async function answerQuestions({ page, dice, note, untilCalm, click }: Turn): Promise<void> {
  for (;;) {
    // A question takes a moment to appear.
    await untilCalm();
    const button = await page.$(YES);
    if (!button) return;
    const isAgreed = dice.chance(0.7);
    note(`${isAgreed ? 'yes' : 'no'} to a question`);
    await click(isAgreed ? YES : NO);
    // The next one may already be there.
    await page.waitForFunction((element) => !element.isConnected, {}, button);
  }
}

const thenAnswer = (actions: Action[]) =>
  actions.map((action) => ({
    ...action,
    async run(turn: Turn) {
      await action.run(turn);
      await answerQuestions(turn);
    },
  }));

const CHANGES: Action[] = [
  {
    kind: 'move an output',
    copies: 2,
    reach: 'air',
    async run(turn) {
      await openAnyScreen(turn);
      await turn.drag(await turn.pickControl(OUTPUTS), await pickPlace(turn));
    },
  },
  {
    kind: 'add an output',
    copies: 2,
    reach: 'air',
    async run(turn) {
      if ((await openAnyScreen(turn)) >= MOST_OUTPUTS) throw new NothingToChoose();
      if ((await turn.count('.interface-bar [data-device]')) > 1) await turn.clickAny('.interface-bar [data-device]');
      await turn.hold(await turn.pickControl('[data-connector][data-use=free]'), await pickPlace(turn));
      await turn.until('.connector-drag-box');
      await turn.page.mouse.up();
    },
  },
  {
    kind: 'remove an output',
    copies: 1,
    reach: 'air',
    async run(turn) {
      if ((await openAnyScreen(turn)) <= 1) throw new NothingToChoose();
      await turn.clickAny(OUTPUTS);
      await turn.passFrames(2);
      await turn.clickAny('.delete-output');
    },
  },
];

export const OUTPUT_ACTIONS = onRoute('/screen', thenAnswer(CHANGES));
