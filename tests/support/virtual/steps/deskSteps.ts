// What the operator does on the hardware desk. A key that is dark, or missing on this model, does nothing.
import { isSavingPreset } from '../../../../web/veskos/scenes/panel/presetDialog';
import type { Stage, StepTable, Wish } from '../Stage';
import { isConfirmingSave } from './ownSteps';

type ObjectArea = 'screens' | 'layers' | 'sources' | 'presets';

type Hands = Pick<Stage, 'desk' | 'smallDesk'>;

const pressObject =
  (area: ObjectArea, findWishes: (stage: Stage) => Wish[], use: 'press' | 'hold' = 'press', on: keyof Hands = 'desk') =>
  (stage: Stage) => {
    const { [on]: desk, lots, note, wish, withoutReportFaults } = stage;
    const key = lots.pick(desk.read().keys[area].filter(({ label }) => label));
    if (!key) return;
    note(`   key ${area} "${key.label}"`);
    for (const one of findWishes(stage)) wish(one);
    withoutReportFaults(() => desk[use](area, key.position));
  };

const pressFunction =
  (label: string, wished?: Wish, use: 'press' | 'hold' = 'press', on: keyof Hands = 'desk') =>
  ({ [on]: desk, wish, withoutReportFaults }: Stage) => {
    if (!desk.read().keys.functions.some((key) => key.label === label)) return;
    if (wished) wish(wished);
    withoutReportFaults(() => desk[use]('functions', label));
  };

const isLit = ({ desk }: Stage, label: string) => (desk.readLitKeys('functions')[label] ?? 'off') !== 'off';

const pressPreset = pressObject('presets', (stage) => (isSavingPreset() || isLit(stage, 'SAVE') ? [] : ['load']));

export const DESK_STEPS: StepTable = {
  screen: pressObject('screens', () => []),
  /** After DEL, the key deletes its layer. */
  layer: pressObject('layers', (stage) => (isLit(stage, 'DEL') ? ['edit'] : ['edit', 'select'])),
  source: pressObject('sources', () => ['create', 'edit']),
  /** While the page asks what to save, the key only names the preset to save over. */
  preset: (stage) => {
    // The dialog closes in a moment, and a key that is on its way then may mean either.
    if (!isConfirmingSave()) pressPreset(stage);
  },
  holdLayer: pressObject('layers', () => ['edit'], 'hold'),

  cut: pressFunction('CUT', 'cut'),
  take: pressFunction('TAKE', 'take'),
  match: pressFunction('MATCH PGM', 'match'),
  swap: pressFunction('SWAP'),
  freeze: pressFunction('FREEZE', 'freeze'),
  black: pressFunction('BLACK', 'black'),
  save: pressFunction('SAVE'),
  loadToPgm: pressFunction('LOAD TO PGM'),
  pgmEdit: pressFunction('PGM EDIT', 'pgmEdit'),
  del: pressFunction('DEL'),
  /** Has the next key clear its whole area. */
  holdDel: pressFunction('DEL', undefined, 'hold'),
  full: pressFunction('FULL', 'edit'),
  top: pressFunction('TOP', 'edit'),
  bottom: pressFunction('BOTTOM', 'edit'),
  copy: pressFunction('COPY', 'edit'),
  backup: pressFunction('BACKUP'),
  /** Has the source keys show the sources of the next device. */
  device: pressFunction('DEVICE'),

  knob({ desk, lots, note, wish, withoutReportFaults }) {
    const knob = lots.pick(desk.read().knobs.flatMap(({ boundTo }, at) => (boundTo ? { boundTo, at } : [])));
    const turn = (lots.below(2) ? 1 : -1) * (5 + lots.below(40));
    if (!knob) return;
    note(`   knob of ${knob.boundTo} by ${turn}`);
    wish('edit');
    withoutReportFaults(() => desk.turnKnob(knob.at + 1, turn));
  },
  fader({ desk, lots, note, wish, withoutReportFaults }) {
    const fader = lots.pick(desk.read().faders.flatMap(({ boundTo }, at) => (boundTo ? { boundTo, at } : [])));
    const percent = lots.below(11) * 10;
    if (!fader) return;
    note(`   fader of ${fader.boundTo} to ${percent} %`);
    wish('edit');
    withoutReportFaults(() => desk.pushFader(fader.at + 1, percent));
  },
  tbar({ desk, lots, wish, withoutReportFaults }) {
    const percent = lots.pick([0, 40, 100, 100]) ?? 0;
    wish('tbar');
    withoutReportFaults(() => desk.moveTbar(percent));
  },

  /** The small desk selects by itself, and only tells the page of it. */
  smallScreen: pressObject('screens', () => [], 'press', 'smallDesk'),
  smallLayer: pressObject('layers', () => ['select'], 'press', 'smallDesk'),
  smallFreeze: pressFunction('FREEZE', 'freeze', 'press', 'smallDesk'),
  smallBlack: pressFunction('BLACK', 'black', 'press', 'smallDesk'),
};
