import { ScreenType } from '../../../web/veskos/foundation/enums/screen';
import { listedScreen } from '../../support/show/screenVerbs';
import { type Action, onRoute, type Turn } from '../action';
import { NothingToChoose } from '../Dice';

const MOST_OUTPUTS = 4;
const [YES, NO] = ['#deleteModal-ok', '#deleteModal-cancel'];
const OUTPUTS = '.screen-wrap-actived [data-output] .face';

/** Opens a screen on the page of outputs, and gives the number of its outputs. */
async function openAnyScreen({ page, dice, clickAny, press, passFrames, count }: Turn): Promise<number> {
  const screens = await page.evaluate(() => globalThis.dumpShow().screens.map(({ guid, type }) => ({ guid, type })));
  // Mostly a normal screen is chosen. The other types have few outputs, and little freedom to place them.
  const { guid } = dice.pick(dice.chance(0.8) ? screens.filter(({ type }) => type === ScreenType.normal) : screens);
  await clickAny(`${listedScreen(guid)} .choose`);
  await passFrames(2);
  await press('f', 'Control');
  await passFrames(2);
  return count(OUTPUTS);
}

/** A place beside the first output, so that the screen does not drift apart. */
function pickPlace({ dice, pointAt }: Turn) {
  const [across, down] = dice.shuffle([dice.between(0.3, 0.7), dice.between(1.05, 1.4)]);
  return pointAt(OUTPUTS, across, down);
}

/** Answers the questions, at times two, that come before a change which costs more than the operator may think. */
async function answerQuestions({ page, dice, note, untilCalm, click }: Turn): Promise<void> {
  for (;;) {
    // A question takes a moment to appear.
    await untilCalm();
    const button = await page.$(YES);
    if (!button) return;
    const isAgreed = dice.chance(0.7);
    note(`${isAgreed ? 'yes' : 'no'} to a question`);
    await click(isAgreed ? YES : NO);
    // The next question may already be there, so it is this button that must go.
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
