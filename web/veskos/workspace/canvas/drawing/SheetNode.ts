import { AlphaFilter, Container, Sprite, Texture, type TextureSource } from 'pixi.js';
import { isEqual } from '../../../../common/isEqual';
import type { Sheet } from '../paint/paintCanvas';
import { type Picture, type Quad, upright, WHOLE } from '../paint/quads';

const isSameQuad = (a: Quad, b: Quad | undefined) =>
  a === b ||
  (a.picture === b?.picture &&
    a.colour === b?.colour &&
    a.alpha === b.alpha &&
    isEqual([a.rect, a.part], [b.rect, b.part]));

/** One sprite for each quad of a sheet. Only those that differ from the last time are touched. */
export class SheetNode {
  readonly container = new Container<Sprite>();
  private shown: Sheet = { quads: [], alpha: 1 };
  private fading: AlphaFilter | undefined;

  constructor(private readonly getSource: (picture: Picture) => TextureSource) {}

  /** Says whether anything has changed. */
  show(sheet: Sheet): boolean {
    const { container, shown } = this;
    let hasChanged = sheet.alpha !== shown.alpha || sheet.quads.length !== shown.quads.length;
    if (sheet.alpha !== shown.alpha) this.fade(sheet.alpha);
    sheet.quads.forEach((quad, at) => {
      if (isSameQuad(quad, shown.quads[at])) return;
      hasChanged = true;
      this.place(container.children[at] ?? container.addChild(new Sprite(Texture.WHITE)), quad);
    });
    for (const sprite of container.children.slice(sheet.quads.length)) {
      sprite.destroy({ texture: sprite.texture !== Texture.WHITE });
    }
    this.shown = sheet;
    return hasChanged;
  }

  destroy(): void {
    this.show({ quads: [], alpha: 1 });
    this.container.destroy();
    this.fading?.destroy();
  }

  /** The container's own alpha would let the layers of the sheet shine through one another. */
  private fade(alpha: number): void {
    this.fading ??= new AlphaFilter({ alpha, resolution: 'inherit' });
    this.fading.alpha = alpha;
    this.container.filters = alpha < 1 ? this.fading : null;
  }

  private place(sprite: Sprite, { rect, colour, alpha, picture, part = WHOLE }: Quad): void {
    const source = picture ? this.getSource(picture) : Texture.WHITE.source;
    const old = sprite.texture;
    if (old.source !== source) {
      sprite.texture = picture ? new Texture({ source, frame: Texture.WHITE.frame, dynamic: true }) : Texture.WHITE;
      if (old !== Texture.WHITE) old.destroy();
    }
    const { texture } = sprite;
    if (picture) {
      const { x, y, width, height } = upright(part);
      texture.frame.set(x * source.width, y * source.height, width * source.width, height * source.height);
      texture.update();
    }
    const [across, down] = [Math.sign(part.width), Math.sign(part.height)];
    sprite.position.set(across < 0 ? rect.x + rect.width : rect.x, down < 0 ? rect.y + rect.height : rect.y);
    sprite.scale.set((across * rect.width) / texture.width, (down * rect.height) / texture.height);
    sprite.tint = colour;
    sprite.alpha = alpha;
  }
}
