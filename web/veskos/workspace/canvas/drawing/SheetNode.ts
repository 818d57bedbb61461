/*
 * Keeps the children of a container in step with the quads of a sheet, by index: child 3 draws
 * quad 3. Each show compares the new sheet with the last one, places only the quads that differ,
 * removes what is left over and returns the rectangles to paint again. Plain quads become sprites
 * and graded ones become GradedQuads. A texture is looked up only when its quad is placed, so an
 * unchanged quad keeps the texture it has.
 */
import { AlphaFilter, Container, Sprite, Texture } from 'pixi.js';
import { upright } from '../../../../common/geometry/rectangles';
import type { Rectangle } from '../../../../common/geometry/shapes';
import type { Sheet } from '../paint/paintCanvas';
import { type Grading, type Picture, type Quad, WHOLE } from '../paint/quads';
import { mapRect } from '../view/windowPlacement';
import { GradedQuad } from './GradedQuad';
import type { TextureArea } from './PictureTextures';

const isSameRect = (a: Rectangle, b: Rectangle) =>
  a === b || (a.x === b.x && a.y === b.y && a.width === b.width && a.height === b.height);

/**
 * The grading is compared as an object: a new one with equal values counts as a change, and one
 * altered in place goes unnoticed. A missing part equals the whole.
 */
const isSameQuad = (a: Quad, b: Quad) =>
  a === b ||
  (a.picture === b.picture &&
    a.colour === b.colour &&
    a.alpha === b.alpha &&
    a.grading === b.grading &&
    isSameRect(a.rect, b.rect) &&
    isSameRect(a.part ?? WHOLE, b.part ?? WHOLE));

/**
 * The sprite's texture is only its own frame on a source, so it goes with the sprite. The source
 * stays, as other quads may use it.
 */
const destroyNode = (node: Sprite | GradedQuad) =>
  node instanceof Sprite ? node.destroy({ texture: true }) : node.destroy();

/** The nodes of one sheet, one for each quad. Only those that differ from the last time are touched. */
export class SheetNode {
  readonly container = new Container<Sprite | GradedQuad>();
  private shown: Sheet = { quads: [], alpha: 1 };
  private fading: AlphaFilter | undefined;

  constructor(private readonly findTexture: (picture: Picture | undefined) => TextureArea) {}

  /** Shows a sheet, and gives the places that look different now. */
  show(sheet: Sheet): Rectangle[] {
    const { container } = this;
    const { quads, alpha } = this.shown;
    this.shown = sheet;
    // A new alpha changes the look of every quad, so all old and new places count.
    const changed = sheet.alpha === alpha ? [] : [...quads, ...sheet.quads].map(({ rect }) => rect);
    if (sheet.alpha !== alpha) this.fade(sheet.alpha);
    if (sheet.quads === quads) return changed;

    sheet.quads.forEach((quad, at) => {
      const old = quads[at];
      if (old && isSameQuad(quad, old)) return;
      // A quad that moves from x 0 to x 100 changes both places: the old one must be cleared and
      // the new one painted. A place may be listed twice.
      changed.push(quad.rect, (old ?? quad).rect);
      this.place(quad, at);
    });
    // The slice is a copy, so the loop is not upset when destroyed nodes leave the container. From
    // five quads to three, children 3 and 4 go.
    for (const sprite of container.children.slice(sheet.quads.length)) {
      destroyNode(sprite);
    }
    return [...changed, ...quads.slice(sheet.quads.length).map(({ rect }) => rect)];
  }

  destroy(): void {
    // The empty sheet destroys the nodes, which the container would not do by itself, and its
    // alpha of 1 takes the filter off before that is destroyed.
    this.show({ quads: [], alpha: 1 });
    this.container.destroy();
    this.fading?.destroy();
  }

  /** Fades the whole sheet as one picture. The container's own alpha would let its layers shine through one another. */
  private fade(alpha: number): void {
    this.fading ??= new AlphaFilter({ alpha, resolution: 'inherit' });
    this.fading.alpha = alpha;
    this.container.filters = alpha < 1 ? this.fading : null;
  }

  // Places the node of a quad. A quad with another texture gets a new node, as the kit may go on binding the old
  // texture, which is gone by then.
  private place(quad: Quad, at: number): void {
    const { grading } = quad;
    if (grading) this.placeGraded({ ...quad, grading }, at);
    else this.placePlain(quad, at);
  }

  private placeGraded(quad: Quad & { grading: Grading }, at: number): void {
    const picture = this.findTexture(quad.picture);
    // Without a matte this still gives a texture, as the shader needs one to bind.
    const matte = this.findTexture(quad.grading.matte?.picture);
    let node = this.container.children[at];
    if (!(node instanceof GradedQuad) || node.source !== picture.source || node.matteSource !== matte.source) {
      node = this.replace(at, new GradedQuad(picture.source, matte.source));
    }
    node.show(quad, picture, matte);
  }

  private replace<Node extends Sprite | GradedQuad>(at: number, node: Node): Node {
    const old = this.container.children[at];
    // The old node leaves the container when it is destroyed, so the new one takes over its index
    // and the later ones keep theirs.
    if (old) destroyNode(old);
    return this.container.addChildAt(node, at);
  }

  private placePlain({ rect, colour, alpha, picture, part = WHOLE }: Quad, at: number): void {
    const { source, area } = this.findTexture(picture);
    let sprite = this.container.children[at];
    if (!(sprite instanceof Sprite) || sprite.texture.source !== source) {
      // The frame given here is replaced below, but without one, update would set it back to the
      // whole source. With dynamic, the sprite follows each update.
      sprite = this.replace(at, new Sprite(new Texture({ source, frame: Texture.WHITE.frame, dynamic: true })));
    }
    const { texture } = sprite;
    const { x, y, width, height } = mapRect({ from: WHOLE, to: area }, upright(part));
    texture.frame.set(x, y, width, height);
    texture.update();
    // A negative side mirrors the picture: the sprite starts at the far edge and grows backwards.
    // With a rect at x 100, 200 wide, and a frame 50 wide, it stands at 300 with scale -4.
    const [across, down] = [Math.sign(part.width), Math.sign(part.height)];
    sprite.position.set(across < 0 ? rect.x + rect.width : rect.x, down < 0 ? rect.y + rect.height : rect.y);
    sprite.scale.set((across * rect.width) / texture.width, (down * rect.height) / texture.height);
    sprite.tint = colour;
    sprite.alpha = alpha;
  }
}
