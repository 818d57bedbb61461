import { Container, ImageSource } from 'pixi.js';
import type { Point, Size } from '../../../../common/geometry/shapes';
import type { Viewport } from '../../../../common/geometry/viewport';
import { measurePictures } from '../../canvas/drawing/createCanvasRenderer';
import { closeWebGlRenderer, fitRenderer, openWebGlRenderer } from '../../canvas/drawing/openWebGlRenderer';
import { PictureTextures } from '../../canvas/drawing/PictureTextures';
import { SheetNode } from '../../canvas/drawing/SheetNode';
import { isCollage, type Quad } from '../../canvas/paint/quads';
import type { Letters } from './Letters';
import { QuadMesh } from './QuadMesh';
import type { Quads } from './Quads';

export interface WallSheet {
  quads: Quads;
  /** How far the sheet is dragged, in the pixels of the wall. */
  offset?: Point;
  /** The factor for shifts. Edges get thinner where the cabinets are tiny. */
  shiftScale?: number;
  /** How dark the ground of the letters is, so that they can be read on any picture. Without it they have none. */
  shade?: number;
}

/** The live pictures under the cabinets, in the pixels of the view. */
export interface WallPictures {
  pictures: readonly Quad[];
}

interface LetterTexture {
  letters: Letters;
  source: ImageSource;
}

/** The texture of the diagram that was left last. The next one has the same letters, and need not wait for them. */
let keptTexture: LetterTexture | undefined; // @owner page

/** Makes what draws sheets of quads on top of one another. It asks for a frame when a live picture has moved on. */
export async function createWallRenderer(requestFrame: () => void, firstSize: Size) {
  const renderer = await openWebGlRenderer(firstSize);
  const stage = new Container();
  const textures = new PictureTextures(requestFrame);
  let nodes: (QuadMesh | SheetNode)[] = [];
  let letterTexture = keptTexture;
  keptTexture = undefined;

  function useLetters(letters: Letters): ImageSource {
    if (letterTexture?.letters !== letters) {
      clear();
      letterTexture?.source.destroy();
      letterTexture = { letters, source: new ImageSource({ resource: letters.canvas }) };
    } else if (letters.hasGrown) {
      letterTexture.source.update();
    }
    letters.hasGrown = false;
    return letterTexture.source;
  }

  function clear(): void {
    for (const node of nodes) node.destroy();
    nodes = [];
  }

  function place(sheets: readonly (WallSheet | WallPictures)[], letters: Letters, { x, y, scale }: Viewport): void {
    const source = useLetters(letters);
    if (sheets.some((sheet, at) => at < nodes.length && nodes[at] instanceof SheetNode !== 'pictures' in sheet))
      clear();
    for (const node of nodes.splice(sheets.length)) node.destroy();
    for (const [at, sheet] of sheets.entries()) {
      if ('pictures' in sheet) {
        const node = nodes[at];
        const shown =
          node instanceof SheetNode
            ? node
            : new SheetNode((picture) => textures.find(picture && !isCollage(picture) ? picture : undefined));
        if (shown !== node) stage.addChildAt(shown.container, at);
        nodes[at] = shown;
        shown.show({ quads: sheet.pictures, alpha: 1 });
        continue;
      }
      const node = nodes[at];
      const mesh = node instanceof QuadMesh ? node : new QuadMesh(source);
      if (mesh !== node) stage.addChildAt(mesh, at);
      nodes[at] = mesh;
      const { quads, offset = { x: 0, y: 0 }, shiftScale = 1, shade = 0 } = sheet;
      mesh.show(quads, shiftScale, shade);
      mesh.position.set(x + offset.x * scale, y + offset.y * scale);
      mesh.scale.set(scale);
    }
  }

  return {
    canvas: renderer.canvas,
    draw(sheets: readonly (WallSheet | WallPictures)[], letters: Letters, viewport: Viewport, size: Size): void {
      fitRenderer(renderer, size);
      place(sheets, letters, viewport);
      const scales = measurePictures(sheets.flatMap((sheet) => ('pictures' in sheet ? sheet.pictures : [])));
      textures.renew(scales);
      renderer.render({ container: stage, clear: true });
      textures.keepOnly(scales);
    },
    destroy(): void {
      clear();
      stage.destroy();
      keptTexture?.source.destroy();
      keptTexture = letterTexture;
      textures.destroy();
      closeWebGlRenderer(renderer);
    },
  };
}
