import type { Rectangle } from '../../../web/common/geometry/shapes';
import { RegionFlag } from '../../../web/veskos/foundation/enums/deviceData';
import type { WindowScene } from '../../../web/veskos/workspace/canvas/scene/canvasScene';
import { sayScene } from '../../support/show/facts';
import type { Spot } from '../../support/show/hands';
import { viewWindow } from '../../support/show/layerVerbs';
import type { Turn } from '../action';
import { NothingToChoose } from '../Dice';

export const readCanvas = async ({ page }: Turn): Promise<WindowScene[]> =>
  JSON.parse(await page.evaluate(() => JSON.stringify(globalThis.dumpShow().canvas)));

const selectorOf = ({ window }: WindowScene) => viewWindow(window.guid, sayScene(window.sceneType));

/** Picks a window of the canvas. Now and then it is a programme that is closed to edits, which must stay as it is. */
export async function pickWindow(turn: Turn, suits: (scene: WindowScene) => boolean): Promise<WindowScene> {
  const isCareless = turn.dice.chance(0.1);
  const isOpen = ({ window }: WindowScene) =>
    window.sceneType === RegionFlag.PVW || window.isPgmEdit || !window.hasPreview;
  const scene = turn.dice.pick((await readCanvas(turn)).filter((one) => suits(one) && (isCareless || isOpen(one))));
  turn.note(`${scene.window.name} ${sayScene(scene.window.sceneType)}`);
  return scene;
}

export const hasLayers = ({ layers }: WindowScene) => layers.length > 0;

/** Finds a point of a rectangle, given in device pixels, by shares of its size. */
export function locate(turn: Turn, scene: WindowScene, area: Rectangle, across: number, down: number): Promise<Spot> {
  const { x, y, width, height } = scene.window.bounds;
  const [atX, atY] = [area.x + area.width * across, area.y + area.height * down];
  return turn.pointAt(selectorOf(scene), (atX - x) / width, (atY - y) / height);
}

/** Finds a point like `locate`, but one that the mouse can reach: the view is fitted if that is needed. */
export async function aim(...target: Parameters<typeof locate>): Promise<Spot> {
  const [turn] = target;
  const isOnCanvas = (spot: Spot) =>
    turn.page.evaluate((x, y) => document.elementFromPoint(x, y)?.closest('.layer-canvas .surface') != null, ...spot);
  if (!(await isOnCanvas(await locate(...target)))) {
    await turn.press('f', 'Control');
    await turn.passFrames(3);
  }
  const spot = await locate(...target);
  if (!(await isOnCanvas(spot))) throw new NothingToChoose();
  return spot;
}

export const aimWithin = (turn: Turn, scene: WindowScene, area: Rectangle) =>
  aim(turn, scene, area, turn.dice.between(0.2, 0.8), turn.dice.between(0.2, 0.8));

/** Selects a layer in the list beside the canvas, which also has covered ones and those far outside. */
export async function selectAnyLayer(turn: Turn): Promise<void> {
  const scene = await pickWindow(turn, hasLayers);
  await activate(turn, scene);
  await turn.clickAny('.scene-layers [data-layer]');
  await turn.passFrames(1);
  const others = '.scene-layers [data-layer][aria-pressed=false]';
  if (turn.dice.chance(0.8) || (await turn.count(others)) === 0) return;
  await turn.withKey('Control', () => turn.clickAny(others));
  await turn.passFrames(1);
}

export async function activate(turn: Turn, scene: WindowScene): Promise<void> {
  if (scene.window.isActive) return;
  await turn.press('f', 'Control');
  await turn.passFrames(3);
  await turn.clickAny(`${selectorOf(scene)} .title`);
  await turn.until(`${selectorOf(scene)}[data-active=true]`);
}
