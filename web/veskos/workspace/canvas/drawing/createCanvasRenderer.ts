import { Container } from 'pixi.js';
import type { Size } from '../../../../common/geometry/shapes';
import type { Sheet } from '../paint/paintCanvas';
import type { Picture } from '../paint/quads';
import { openWebGlRenderer } from './openWebGlRenderer';
import { PictureTextures } from './PictureTextures';
import { SheetNode } from './SheetNode';

export type CanvasRenderer = Awaited<ReturnType<typeof createCanvasRenderer>>;

/** It asks for a frame when a live picture has moved on. */
export async function createCanvasRenderer(requestFrame: () => void) {
  const renderer = await openWebGlRenderer();
  const stage = new Container();
  const nodes: SheetNode[] = [];
  let isStale = true;
  const textures = new PictureTextures(() => {
    isStale = true;
    requestFrame();
  });

  function reconcile(sheets: readonly Sheet[]): boolean {
    let hasChanged = nodes.length > sheets.length;
    for (const node of nodes.splice(sheets.length)) node.destroy();
    sheets.forEach((sheet, at) => {
      if (!nodes[at]) {
        nodes[at] = new SheetNode(textures.get);
        stage.addChild(nodes[at].container);
      }
      if (nodes[at].show(sheet)) hasChanged = true;
    });
    return hasChanged;
  }

  function resize({ width, height }: Size): void {
    const old = `${renderer.canvas.width} ${renderer.canvas.height} ${renderer.resolution}`;
    const pixels = (length: number) => Math.round(length * devicePixelRatio);
    if (old === `${pixels(width)} ${pixels(height)} ${devicePixelRatio}`) return;
    renderer.resize(width, height, devicePixelRatio);
    isStale = true;
  }

  return {
    canvas: renderer.canvas,
    /** Draws only when the result would differ from what is there. */
    draw(sheets: readonly Sheet[], size: Size): void {
      resize(size);
      if (!reconcile(sheets) && !isStale) return;
      isStale = false;
      renderer.render(stage);
      const used = new Set<Picture | undefined>();
      for (const { quads } of sheets) for (const { picture } of quads) used.add(picture);
      textures.keepOnly(used);
    },
    destroy(): void {
      reconcile([]);
      stage.destroy();
      renderer.destroy({ removeView: true, releaseGlobalResources: true });
      textures.keepOnly(new Set());
    },
  };
}
