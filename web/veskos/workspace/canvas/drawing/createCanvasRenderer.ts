import { Container } from 'pixi.js';
import { getBoundingRect } from '../../../../common/geometry/rectangles';
import type { Rectangle, Size } from '../../../../common/geometry/shapes';
import { isEqual } from '../../../../common/isEqual';
import { limitPictureSide } from '../../../device/pictures/devicePictures';
import type { CanvasPaint, Sheet } from '../paint/paintCanvas';
import { grow, intersect, isCollage, listPictures, type Picture, type Quad } from '../paint/quads';
import { CollageTextures } from './CollageTextures';
import { drawArea } from './drawArea';
import { getMaxTextureSize } from './getMaxTextureSize';
import { closeWebGlRenderer, fitRenderer, openWebGlRenderer } from './openWebGlRenderer';
import { type PictureScales, PictureTextures, type TextureArea } from './PictureTextures';
import { SheetNode } from './SheetNode';
import { VideoCanvas } from './VideoCanvas';

/** Makes what draws the canvas. It asks for a frame when a live picture has moved on. */
export async function createCanvasRenderer(requestFrame: () => void, firstSize: Size) {
  const renderer = await openWebGlRenderer(firstSize);
  limitPictureSide(getMaxTextureSize(renderer));
  const stage = new Container();
  const nodes: SheetNode[] = [];
  const textures = new PictureTextures(requestFrame);
  const findTexture = (picture: Picture | undefined): TextureArea =>
    picture && isCollage(picture) ? collages.find(picture) : textures.find(picture);
  const collages: CollageTextures = new CollageTextures(renderer, findTexture);
  const videoCanvas = new VideoCanvas(renderer.canvas, requestFrame);
  let shownGround: readonly Quad[] = [];
  /** Whether the next frame has to be drawn as a whole. */
  let isStale = true;

  /** Brings the nodes in line with the sheets, and gives the places that look different now. */
  function reconcile(sheets: readonly Sheet[]): Rectangle[] {
    if (nodes.length > sheets.length) isStale = true;
    for (const node of nodes.splice(sheets.length)) node.destroy();
    return sheets.flatMap((sheet, at) => {
      if (!nodes[at]) {
        nodes[at] = new SheetNode(findTexture);
        stage.addChild(nodes[at].container);
      }
      return nodes[at].show(sheet);
    });
  }

  /** Has the next frame begin with an empty stage. */
  function restart(): void {
    reconcile([]);
    collages.keepOnly(new Set());
    textures.restart();
    requestFrame();
  }

  return {
    canvas: renderer.canvas,
    /** Draws only where the result would differ from what is there. */
    draw({ videos, ground, sheets }: CanvasPaint, size: Size): void {
      if (fitRenderer(renderer, size)) isStale = true;
      videoCanvas.draw(videos, renderer.resolution);
      const changed = [...listChanges(shownGround, ground), ...reconcile(sheets)];
      shownGround = ground;
      const pictured = sheets.flatMap(({ quads }) => quads.filter(({ picture, grading }) => picture || grading));
      const scales = measurePictures(pictured);
      const renewed = collages.renew(textures.renew(scales));
      if (renewed.size > 0) {
        const isRenewed = (quad: Quad) => listPictures(quad).some(({ picture }) => renewed.has(picture));
        changed.push(...pictured.filter(isRenewed).map(({ rect }) => rect));
      }
      if (changed.length === 0 && !isStale) return;

      const whole = { x: 0, y: 0, ...size };
      // A fading sheet is put together outside the canvas, where the edges of the area would lie elsewhere.
      const isWhole = isStale || sheets.some(({ alpha }) => alpha < 1);
      isStale = false;
      drawArea(renderer, isWhole ? whole : intersect(grow(getBoundingRect(changed), 1), whole), { ground, stage });
      collages.keepOnly(scales);
      if (textures.keepOnly(scales)) restart();
    },
    destroy(): void {
      reconcile([]);
      videoCanvas.destroy();
      collages.keepOnly(new Set());
      stage.destroy();
      textures.destroy();
      closeWebGlRenderer(renderer);
    },
  };
}

/** Gives the places where two grounds differ. */
const listChanges = (old: readonly Quad[], ground: readonly Quad[]): Rectangle[] =>
  (old.length > ground.length ? old : ground).flatMap((_, at) =>
    isEqual(old[at], ground[at]) ? [] : [old[at], ground[at]].flatMap((quad) => quad?.rect ?? []),
  );

/** Finds how large each picture is shown at most, also inside a collage. */
export function measurePictures(quads: readonly Quad[], scales = new Map<Picture, number>()): PictureScales {
  for (const quad of quads) {
    for (const { picture, part } of listPictures(quad)) {
      const size = picture instanceof HTMLVideoElement ? picture.videoWidth : picture.width;
      const scale = (quad.rect.width * devicePixelRatio) / (Math.abs(part.width) * size);
      scales.set(picture, Math.max(scales.get(picture) ?? 0, scale));
      if (isCollage(picture)) measurePictures(picture.quads, scales);
    }
  }
  return scales;
}
