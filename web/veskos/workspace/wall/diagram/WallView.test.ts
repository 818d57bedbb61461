// @vitest-environment happy-dom
import { expect, onTestFinished, test, vi } from 'vitest';
import type { createWallRenderer, WallSheet } from './createWallRenderer';
import { PLAIN_LOOK } from './paintWall';
import { WallView } from './WallView';
import type { WallScene } from './wallScene';

type Draw = Awaited<ReturnType<typeof createWallRenderer>>['draw'];
/**
 * Vitest lifts `vi.mock` above the imports, so the mock has to be hoisted too, or the factory
 * could not refer to it.
 */
const draw = vi.hoisted(() => vi.fn<Draw>());
vi.mock('./createWallRenderer', () => ({
  createWallRenderer: async () => ({ canvas: document.createElement('canvas'), draw, destroy() {} }),
}));

const CABINET = 200;

/** Opens a large wall with a single cabinet, which is small when all of the wall is shown. */
function openWall(): WallView {
  const element = document.createElement('div');
  Object.defineProperties(element, { clientWidth: { value: 400 }, clientHeight: { value: 200 } });
  vi.stubGlobal(
    'ResizeObserver',
    class {
      constructor(private readonly tell: () => void) {}
      /**
       * The callback runs only after `observe` has returned, as with a real observer.
       */
      observe = () => queueMicrotask(this.tell);
      disconnect() {}
    },
  );
  const record = { cabinetDisplayParam: {}, cabinetBaseInfo: { modelName: 'Q2' } };
  const cabinet = { key: 'A_1', cabinetID: 1, x: 0, y: 0, width: CABINET, height: CABINET, portPlace: '1-1', record };
  // The wall is ten times as wide and as high as the element, so when fitted the cabinet is about
  // 20 pixels wide, below the 42 that a label needs.
  const canvas = { x: 0, y: 0, width: 4000, height: 2000, isOnline: true };
  const scene = { canvases: [canvas], cabinets: [cabinet], chains: [], areas: [] } as unknown as WallScene;
  const view = new WallView(element);
  onTestFinished(() => view.stop());
  view.show(scene, PLAIN_LOOK);
  return view;
}

/** Counts the rectangles and letters of the next frame. */
async function countQuads(): Promise<number> {
  // Frames from before the change are forgotten, so the poll waits for a new one.
  draw.mockClear();
  await expect.poll(() => draw).toHaveBeenCalled();
  const sheets = draw.mock.lastCall?.[0] ?? [];
  // The sheet of pictures has no quads and counts as 0.
  return sheets.reduce((sum, sheet) => sum + ((sheet as WallSheet).quads?.count ?? 0), 0);
}

test('a cabinet has the letters that can be read at its size, as the view options were chosen last', async () => {
  const view = openWall();
  // `zoom` takes a factor, not a size: at a scale of 0.1 the cabinet is 20 pixels wide, and
  // reaching 60 takes a factor of 3.
  const zoomTo = (cabinetPx: number) => view.zoom(cabinetPx / (CABINET * view.viewport.scale));
  const bare = await countQuads();
  zoomTo(60);
  expect(await countQuads()).toBe(bare + '1-1'.length);
  zoomTo(120);
  expect(await countQuads()).toBe(bare + '1-1200 × 200Q2'.length);
  view.fitAll();
  expect(await countQuads()).toBe(bare);
  // The details are not listed at this size, so the new look must still reach them at the next
  // zoom.
  view.show(view.scene, { ...PLAIN_LOOK, showsSizes: false });
  expect(await countQuads()).toBe(bare);
  zoomTo(120);
  expect(await countQuads()).toBe(bare + '1-1'.length);
});
