// The yardstick for LED walls and the audio matrix: as many rectangles of the bare drawing kit, with nothing behind
// them.
import { Container, Sprite, Texture } from 'pixi.js';
import { openWebGlRenderer } from '../../../web/veskos/workspace/canvas/drawing/openWebGlRenderer';

export interface BareRectangles {
  /** Moves all rectangles, or only the first `count`, and draws in the next frame. */
  moveTo(x: number, y: number, count?: number): void;
  remove(): void;
}

declare global {
  interface Window {
    /** Shows the rectangles over our own drawing. Resolves after the first picture. */
    showBareRectangles(count: number, columns: number): Promise<BareRectangles>;
  }
}

window.showBareRectangles = async (count, columns) => {
  const surface = document.querySelector(':is(.wall-diagram, .audio-matrix-grid) .surface');
  if (!surface) throw new Error('The page shows neither a wall nor an audio matrix.');
  const { width, height } = surface.getBoundingClientRect();
  const renderer = await openWebGlRenderer({ width, height });
  Object.assign(renderer.canvas.style, { position: 'absolute', inset: '0', zIndex: '1' });
  surface.append(renderer.canvas);
  const side = Math.min(width / columns, height / Math.ceil(count / columns));
  const stage = new Container();
  const nodes = Array.from({ length: count }, (_, at) => {
    const [x, y] = [(at % columns) * side, Math.floor(at / columns) * side];
    const sprite = new Sprite({ texture: Texture.WHITE, x, y, width: side - 1, height: side - 1 });
    sprite.tint = 0x2f3845;
    return stage.addChild(sprite);
  });
  const finish = () => {
    renderer.render(stage);
    renderer.gl.readPixels(0, 0, 1, 1, renderer.gl.RGBA, renderer.gl.UNSIGNED_BYTE, new Uint8Array(4));
  };
  finish();
  return {
    moveTo(x, y, moved) {
      if (moved === undefined) stage.position.set(x, y);
      else for (const [at, node] of nodes.slice(0, moved).entries()) node.position.set((at % columns) * side + x, y);
      requestAnimationFrame(finish);
    },
    remove() {
      stage.destroy({ children: true });
      renderer.destroy({ removeView: true });
    },
  };
};
