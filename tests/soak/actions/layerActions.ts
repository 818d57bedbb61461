/*
 * Edits layers on the editor page as an operator would, with mouse, keys and toolbar. An action
 * first reads the canvas to pick a window or select a layer, then turns fractions of a rectangle
 * into points for the mouse. Drags are held by turn.hold and released separately, so that a step
 * can come between, such as waiting for the drag box or pressing Escape. Where the page offers
 * nothing fitting, NothingToChoose is thrown instead of an ordinary error.
 */
import type { Rectangle } from '../../../web/common/geometry/shapes';
import type { WindowScene } from '../../../web/veskos/workspace/canvas/scene/canvasScene';
import { getGroupRect, HANDLES } from '../../../web/veskos/workspace/canvas/view/hitTest';
import { toolButton } from '../../support/show/layerVerbs';
import { DIALOG, DIALOG_OK } from '../../support/show/screenVerbs';
import { onRoute, type Turn } from '../action';
import { NothingToChoose } from '../Dice';
import { activate, aim, aimWithin, hasLayers, locate, pickWindow, readCanvas, selectAnyLayer } from './aimAtCanvas';
import { TABS } from './settingActions';

const tool = (label: string) => `.work-area ${toolButton(label)}`;

/** Drops a source on the canvas, whether or not the page says that it would take it. */
async function dropSource(turn: Turn, scene: WindowScene, sn: string, area: Rectangle): Promise<void> {
  const { page, dice } = turn;
  // The window is activated before anything is aimed at, so that the target point is worked out
  // for the canvas as it then stands.
  await activate(turn, scene);
  const target = await aimWithin(turn, scene, area);
  const section = `.source-library [data-device=${sn}]`;
  // The section of this device is brought into view before its tiles are read and one of them is
  // located for the mouse.
  await turn.scrollTo('.source-library', section);
  const names = await page.$$eval(`${section} [data-name]`, (tiles) =>
    tiles.map((tile) => tile.getAttribute('data-name') ?? ''),
  );
  const name = dice.pick(names);
  turn.note(`${name} of ${sn}`);
  await turn.hold(await turn.locateTile(sn, name), target);
  // The button stays down until the drag box is there and three more frames have passed. Released
  // sooner, the mouse could end the drag before the page has taken it up.
  await turn.until('.drag-box');
  await turn.passFrames(3);
  await page.mouse.up();
}

/** Ends a drag. Sometimes the operator thinks better of it, and presses Escape first. */
async function letGo({ page, dice, note }: Turn): Promise<void> {
  if (dice.chance(0.1)) {
    note('Escape');
    await page.keyboard.press('Escape');
  }
  // The button is released even after Escape, or the mouse would stay pressed during the next
  // action.
  await page.mouse.up();
}

/**
 * Wraps an action that needs a selection: a layer is selected first, and only then does the given
 * function run with the same turn.
 */
const withSelection = (act: (turn: Turn) => Promise<unknown>) => async (turn: Turn) => {
  await selectAnyLayer(turn);
  await act(turn);
};

async function confirmIfAsked(turn: Turn): Promise<void> {
  // Gives the dialog two frames to open, since it is looked for only once. With no dialog the
  // deletion has needed no answer.
  await turn.passFrames(2);
  if ((await turn.count(DIALOG)) === 0) return;
  await turn.click(DIALOG_OK);
  await turn.untilGone(DIALOG);
}

/** Undoes a step. A switch or a load has often emptied the history, so a step is made first, which does not count. */
async function undo(turn: Turn): Promise<void> {
  if ((await turn.count(`${tool('Undo(Ctrl+Z)')}:enabled`)) === 0) {
    await selectAnyLayer(turn);
    await turn.clickAny(tool('Copy'));
    await turn.endPreparation();
  }
  await turn.clickAny(tool('Undo(Ctrl+Z)'));
}

const nudge = ({ dice, page }: Turn) =>
  page.keyboard.press(dice.pick(['ArrowLeft', 'ArrowRight', 'ArrowUp', 'ArrowDown'] as const));

export const LAYER_ACTIONS = onRoute('/editor', [
  {
    kind: 'drop a source',
    copies: 5,
    reach: 'edit',
    async run(turn) {
      const scene = await pickWindow(turn, () => true);
      // A window may span several outputs. One is picked, and its device supplies the source as
      // well as its layout the target area, so the two belong together.
      const { sn, layout } = turn.dice.pick(scene.window.outputs);
      await dropSource(turn, scene, sn, layout);
    },
  },
  {
    kind: 'replace a source',
    copies: 3,
    reach: 'edit',
    async run(turn) {
      const scene = await pickWindow(turn, hasLayers);
      const { sn, window } = turn.dice.pick(scene.layers);
      await dropSource(turn, scene, sn, window);
    },
  },
  {
    kind: 'drag a layer',
    copies: 5,
    reach: 'edit',
    async run(turn) {
      const { dice } = turn;
      const scene = await pickWindow(turn, hasLayers);
      const from = await aimWithin(turn, scene, dice.pick(scene.layers).window);
      // The target is any point within the bounds of the window, from 0 at one edge to 1 at the
      // other, so a layer may be dropped over others or at the very border.
      await turn.hold(from, await locate(turn, scene, scene.window.bounds, dice.between(0, 1), dice.between(0, 1)));
      await letGo(turn);
    },
  },
  {
    kind: 'resize a layer',
    copies: 4,
    reach: 'edit',
    run: withSelection(async (turn) => {
      const { dice } = turn;
      // The canvas is read after the selection was made. Windows without selected layers are left
      // out, because the frame is drawn around the selected ones.
      const scene = dice.pick((await readCanvas(turn)).filter(({ selected }) => selected.length > 0));
      const frame = getGroupRect(scene.selected);
      const handle = dice.pick(HANDLES);
      // Turns a handle's coordinates from the range -1 to 1 into fractions of the frame: -1
      // becomes 0, 0 becomes 0.5 and 1 becomes 1.
      const [across, down] = [(handle.x + 1) / 2, (handle.y + 1) / 2];
      const from = await aim(turn, scene, frame, across, down);
      // Each call draws anew, so the two directions stray independently by up to half the frame. A
      // handle at fraction 1 is thus dragged to somewhere between 0.5 and 1.5.
      const stray = () => dice.between(-0.5, 0.5);
      await turn.hold(from, await locate(turn, scene, frame, across + stray(), down + stray()));
      await letGo(turn);
    }),
  },
  {
    kind: 'type a position',
    copies: 3,
    reach: 'edit',
    run: withSelection(async (turn) => {
      const field = turn.dice.pick(['x', 'y', 'width', 'height'] as const);
      const value = turn.dice.whole(0, 1500);
      turn.note(`${field} ${value}`);
      // The position fields are on the first tab, while an earlier action may have left another
      // one open.
      if ((await turn.count(TABS)) > 0) await turn.clickAny(`${TABS}:first-child`);
      await turn.passFrames(2);
      if ((await turn.count(`#layer-${field}:enabled`)) === 0) throw new NothingToChoose();
      await turn.typeLayerField(field, String(value));
    }),
  },
  {
    kind: 'nudge by keys',
    copies: 1,
    reach: 'edit',
    async run(turn) {
      const scene = await pickWindow(turn, hasLayers);
      await turn.page.mouse.click(...(await aimWithin(turn, scene, turn.dice.pick(scene.layers).window)));
      for (let strokes = turn.dice.whole(1, 5); strokes > 0; strokes--) await nudge(turn);
    },
  },
  { kind: 'order layers', copies: 2, reach: 'edit', run: withSelection(({ useMenu }) => useMenu(tool('Order'))) },
  {
    kind: 'align or fill',
    copies: 2,
    reach: 'edit',
    run: withSelection(({ useMenu }) => useMenu(`${tool('Align')}, ${tool('Fill')}`)),
  },
  {
    kind: 'copy or mirror',
    copies: 3,
    reach: 'edit',
    run: withSelection(({ clickAny }) => clickAny(`${tool('Copy')}, ${tool('Mirror Horizontally')}`)),
  },
  {
    kind: 'delete a layer',
    copies: 3,
    reach: 'edit',
    run: withSelection(async (turn) => {
      // Button and key are equally likely, and either way may lead to the dialog that is confirmed
      // next.
      await (turn.dice.chance(0.5) ? turn.clickAny(tool('Delete')) : turn.page.keyboard.press('Delete'));
      await confirmIfAsked(turn);
    }),
  },
  {
    kind: 'undo',
    copies: 3,
    reach: 'edit',
    async run(turn) {
      await undo(turn);
      for (let more = turn.dice.whole(0, 2); more > 0; more--) await turn.press('z', 'Control');
    },
  },
  {
    kind: 'redo',
    copies: 2,
    reach: 'edit',
    async run(turn) {
      // A step is undone first, because nearly every other action leaves nothing to redo.
      await undo(turn);
      // Marks the undo itself as preparation too. The mark within undo() is set only when a step
      // had to be made first.
      await turn.endPreparation();
      await turn.clickAny(tool('Redo(Ctrl+Y)'));
    },
  },
  {
    kind: 'apply a layout',
    copies: 2,
    reach: 'edit',
    async run(turn) {
      await activate(turn, await pickWindow(turn, hasLayers));
      await turn.clickAny(tool('Layout'));
      await turn.until('.tool-panel:focus-within');
      try {
        await turn.clickAny('.layout-tiles .apply');
      } catch (error) {
        // When no layout can be clicked, Escape closes the panel. Otherwise the wait in the
        // finally block would not end, and its own failure would replace the error that is thrown
        // on.
        await turn.page.keyboard.press('Escape');
        throw error;
      } finally {
        await turn.untilGone('.tool-panel');
      }
    },
  },
]);
