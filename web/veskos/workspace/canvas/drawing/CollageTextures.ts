import { RenderTexture, type WebGLRenderer } from 'pixi.js';
import { type Collage, listPictures, type Picture } from '../paint/quads';
import type { TextureArea } from './PictureTextures';
import { SheetNode } from './SheetNode';

interface CollageTexture {
  texture: RenderTexture;
  node: SheetNode;
  isDrawn: boolean;
}

/** The textures that collages are put together on. Only a keyed or cut layer that shows a screen needs one. */
export class CollageTextures {
  /** The collages with their textures. One that is part of another stands before it. */
  private readonly known = new Map<Collage, CollageTexture>();

  constructor(
    private readonly renderer: WebGLRenderer,
    private readonly findTexture: (picture: Picture | undefined) => TextureArea,
  ) {}

  find(collage: Collage): TextureArea {
    const { width, height, quads } = collage;
    const area = { x: 0, y: 0, width, height };
    const known = this.known.get(collage);
    if (known) return { source: known.texture.source, area };
    const node = new SheetNode(this.findTexture);
    node.show({ quads, alpha: 1 });
    const texture = RenderTexture.create({ width, height, resolution: this.renderer.resolution });
    this.known.set(collage, { texture, node, isDrawn: false });
    return { source: texture.source, area };
  }

  /** Draws the collages that are new or hold one of the renewed pictures. Gives all that has changed, with these. */
  renew(renewed: Set<Picture>): Set<Picture> {
    for (const [collage, drawn] of this.known) {
      const hasChanged = collage.quads.some((quad) => listPictures(quad).some((inner) => renewed.has(inner.picture)));
      if (drawn.isDrawn && !hasChanged) continue;
      this.renderer.render({ container: drawn.node.container, target: drawn.texture, clear: true });
      drawn.isDrawn = true;
      renewed.add(collage);
    }
    return renewed;
  }

  keepOnly(shown: Pick<ReadonlySet<Picture>, 'has'>): void {
    for (const [picture, { texture, node }] of this.known) {
      if (shown.has(picture)) continue;
      node.destroy();
      texture.destroy(true);
      this.known.delete(picture);
    }
  }
}
