// What the operator does on the panels of the page in several moments, between which anything may happen.
import { serviceConnectionAtom } from '../../../../web/veskos/api/stores/serviceConnection';
import { OnOff } from '../../../../web/veskos/foundation/enums/screen';
import type { MeantValue, Stage, StepTable } from '../Stage';
import type { Panel } from '../virtualPanels';
import { haveSelection, selectText } from './selectLayer';

const PARTS = [0.1, 0.3, 0.6, 0.9];
const PLACES = ['x', 'y', 'width', 'height'] as const;
/** Of a section with many sliders only the first ones move. Others would go wrong in the same way. */
const SLIDER_COUNT = 2;

function openPanel(stage: Stage, panel: Panel): void {
  if (panel === 'layer') stage.panels.draw(() => haveSelection(stage));
  stage.panels.open(panel);
}

/** Grips a slider of the panel and moves it. The one that is in the hand already is moved on. */
const slide = (panel: Panel) => (stage: Stage) => {
  const { panels, lots } = stage;
  panels.leaveField();
  openPanel(stage, panel);
  const part = lots.pick(PARTS) ?? 0;
  if (!panels.isHolding()) {
    const { section, rows } = lots.pick(panels.listControls(({ state }) => state.kind === 'slider')) ?? {};
    const row = lots.pick(rows?.slice(0, SLIDER_COUNT) ?? []);
    if (!section || !row) return;
    panels.grip(section, row);
  }
  const meant = panels.slide(part);
  if (!meant) return;
  tellMeant(stage, meant);
};

function tellMeant({ note, wish }: Stage, meant: MeantValue): void {
  note(`   ${meant.section}, ${meant.field} of ${meant.things} to ${JSON.stringify(meant.value)}`);
  wish('set', meant);
}

type Choose = (stage: Stage, old: unknown, options: readonly { value: unknown; obstacle?: string }[]) => unknown;

const CHOICES: Record<string, Choose | undefined> = {
  switch: (_, old) => (old ? OnOff.off : OnOff.on),
  buttons: ({ lots }, _, options) => lots.pick(options.filter(({ obstacle }) => !obstacle))?.value,
  colour: ({ lots }) => ({ R: 50 * lots.below(6), G: 0, B: 0 }),
};

/** Switches a section on or off, or makes another choice in it. */
const choose =
  (panel: Panel, kinds = Object.keys(CHOICES)) =>
  (stage: Stage) => {
    const { panels, lots, wish } = stage;
    panels.letGo();
    panels.leaveField();
    openPanel(stage, panel);
    const { section = '', rows = [] } = lots.pick(panels.listControls(({ state }) => kinds.includes(state.kind))) ?? {};
    const row = lots.pick(rows);
    if (!row) return;
    const { kind, unique: field, id: things, value: old, options } = row.state;
    const value = CHOICES[kind]?.(stage, old, options ?? []);
    tellMeant(stage, { section, field, things, value });
    return wish('edit', row.actions.set(value));
  };

const switchTestPattern = (enable: OnOff) => (stage: Stage) => {
  const { panels, note, wish } = stage;
  panels.letGo();
  openPanel(stage, 'screen');
  const row = panels.find('device-attribute-testPattern', 'enable');
  if (!row || (row.state.value === Boolean(enable) && !row.state.mixed)) return undefined;
  // Without a connection no control can be used.
  if (serviceConnectionAtom.get().state === 'lost') return undefined;
  note(`   ${row.state.obstacle ?? 'possible'}`);
  tellMeant(stage, { section: 'device-attribute-testPattern', field: 'enable', things: row.state.id, value: enable });
  const result = row.state.obstacle ? Promise.resolve(false) : row.actions.set(enable);
  return enable ? result : wish('uncover', result);
};

export const HAND_STEPS: StepTable = {
  slideLayer: slide('layer'),
  slideScreen: slide('screen'),
  slideInput: slide('input'),
  chooseLayer: choose('layer'),
  paintLayer: choose('layer', ['colour']),
  chooseScreen: choose('screen'),
  chooseInput: choose('input'),
  letGo: ({ panels }) => panels.letGo(),
  cover: switchTestPattern(OnOff.on),
  /** Takes the test pattern off the screen, which must be possible wherever it is shown. */
  uncover: switchTestPattern(OnOff.off),

  /** Types a number for the place of the selected layers. It counts only when the field is left. */
  type(stage) {
    const { panels, lots, note, wish } = stage;
    panels.letGo();
    openPanel(stage, 'layer');
    const [name, text] = [lots.pick(PLACES) ?? 'x', String(100 + lots.below(50) * 10)];
    if (!panels.type(name, text)) return;
    note(`   ${name} ${text}`);
    wish('hold');
  },
  /** Types a name for the selected layer. */
  typeName(stage) {
    const { panels, lots, note, wish } = stage;
    panels.letGo();
    openPanel(stage, 'layer');
    const name = lots.name();
    if (!panels.type('name', name)) return;
    note(`   "${name}"`);
    wish('hold');
  },
  /** Types words into a text that lies over the programme. They go on air when the field is left. */
  typeWords(stage) {
    const { panels, lots, note, wish } = stage;
    panels.letGo();
    panels.draw(() => selectText());
    openPanel(stage, 'text');
    const words = lots.name();
    if (!panels.type('words', words)) return;
    note(`   "${words}"`);
    wish('hold');
  },
  enter({ panels, wish }) {
    if (!panels.isTyping()) return;
    const isNews = panels.hasTyped();
    panels.pressKey('Enter');
    if (isNews) wish('edit');
  },
  escape: ({ panels }) => panels.pressKey('Escape'),
  holdStep(stage) {
    const { panels, lots, note, wish } = stage;
    panels.leaveField();
    openPanel(stage, 'layer');
    const [name, at] = [lots.pick(PLACES) ?? 'x', lots.below(2) as 0 | 1];
    if (!panels.holdStepButton(name, at)) return;
    note(`   ${name} ${at ? 'smaller' : 'greater'}`);
    wish('edit');
  },
};
