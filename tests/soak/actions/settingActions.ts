// Changes the settings of the selected layers, by mouse, by keys and on the desk.
import type { Spot } from '../../support/show/hands';
import { type Action, onRoute, type Turn } from '../action';
import { NothingToChoose } from '../Dice';
import { selectAnyLayer } from './aimAtCanvas';

/** Of the settings of the selected layers. The first has the place and size too. */
export const TABS = '.layer-attr-tab button';
const PANEL = '.scroller:has(.layer-attr-tab)';
const SLIDER = `${PANEL} .ant-slider:not(.ant-slider-disabled)`;
const SWITCH = `${PANEL} [role=switch]`;

/** Picks any control, also one for which the panel has to be scrolled. */
async function pickSetting(turn: Turn, selector: string): Promise<Spot> {
  const lot = turn.dice.between(0, 1);
  const scroll = (all: Element[], lot: number) =>
    all[Math.floor(lot * all.length)]?.scrollIntoView({ block: 'center' });
  await turn.page.$$eval(selector, scroll, lot);
  await turn.passFrames(2);
  return turn.pickControl(selector);
}

const clickSetting = async (turn: Turn, selector: string) =>
  turn.page.mouse.click(...(await pickSetting(turn, selector)));

/** All tabs have switches and sliders. The page remembers the last one. */
async function openSettings(turn: Turn): Promise<void> {
  await selectAnyLayer(turn);
  if (turn.dice.chance(0.5)) await turn.clickAny(TABS);
  await turn.passFrames(2);
}

/** Many fields are there only while their section is on, and some sections have none. */
async function openSliders(turn: Turn): Promise<void> {
  await openSettings(turn);
  for (let tries = 0; tries < 3 && (await turn.count(SLIDER)) === 0; tries++) {
    await clickSetting(turn, `${SWITCH}[aria-checked=false]`);
    await turn.untilCalm();
  }
  if ((await turn.count(SLIDER)) === 0) throw new NothingToChoose();
  await turn.endPreparation();
}

const moveOnDesk =
  (kind: 'knobs' | 'faders', move: (turn: Turn, control: number) => void) =>
  async (turn: Turn): Promise<void> => {
    const { dice, note, simulator } = turn;
    await openSliders(turn);
    const bound = simulator.desk.read()[kind].flatMap(({ boundTo }, index) => (boundTo ? [{ boundTo, index }] : []));
    const { boundTo, index } = dice.pick(bound);
    note(boundTo);
    for (let steps = dice.whole(1, 6); steps > 0; steps--) {
      move(turn, index + 1);
      await turn.passFrames(1);
    }
  };

const SETTINGS: Action[] = [
  {
    kind: 'switch a setting',
    copies: 3,
    reach: 'edit',
    async run(turn) {
      await openSettings(turn);
      await clickSetting(turn, SWITCH);
    },
  },
  {
    kind: 'drag a setting',
    copies: 3,
    reach: 'edit',
    async run(turn) {
      await openSliders(turn);
      const [x, y] = await pickSetting(turn, SLIDER);
      await turn.drag([x, y], [x + turn.dice.whole(-60, 120), y]);
    },
  },
  {
    kind: 'turn a knob',
    copies: 3,
    reach: 'edit',
    run: moveOnDesk('knobs', ({ dice, simulator: { desk } }, knob) => desk.turnKnob(knob, dice.pick([-3, -1, 1, 3]))),
  },
  {
    kind: 'push a fader',
    copies: 3,
    reach: 'edit',
    run: moveOnDesk('faders', ({ dice, simulator: { desk } }, fader) => desk.pushFader(fader, dice.whole(0, 100))),
  },
];

export const SETTING_ACTIONS = onRoute('/editor', SETTINGS);
