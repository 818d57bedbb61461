// The yardstick: the same layers, made with the bare drawing kit, with no store, view or device behind them.
import { ColorMatrixFilter, Container, Graphics, Sprite, Text, Texture } from 'pixi.js';
import type { Rectangle } from '../../../web/common/geometry/shapes';
import { openWebGlRenderer } from '../../../web/veskos/workspace/canvas/drawing/openWebGlRenderer';

export interface BareScene {
  /** Moves the last layer, and draws in the next frame. */
  moveTo(x: number, y: number): void;
  remove(): void;
}

declare global {
  interface Window {
    /** Shows these layers, with a colour filter on the first `filteredCount`. The rectangles are places on the page. */
    showBareScene(screens: Rectangle[], layers: Rectangle[], filteredCount: number): Promise<BareScene>;
  }
}

window.showBareScene = async (screens, layers, filteredCount) => {
  const ours = document.querySelector<HTMLCanvasElement>('.layer-canvas canvas');
  if (!ours) throw new Error('The page has no canvas.');
  const { x, y, width, height } = ours.getBoundingClientRect();
  const renderer = await openWebGlRenderer({ width, height });
  ours.style.display = 'none';
  ours.after(renderer.canvas);

  const stage = new Container({ x: -x, y: -y });
  for (const screen of screens) {
    stage.addChild(
      new Graphics().rect(screen.x, screen.y, screen.width, screen.height).fill('#212630').stroke('green'),
    );
  }
  const texture = Texture.from(drawGradient());
  const nodes = layers.map(({ x, y, width, height }, at) => {
    const children = [
      new Sprite({ texture, width, height }),
      new Graphics().rect(0, 0, width, height).stroke('gray').rect(3, 3, 20, 18).fill('#000000a6'),
      new Text({ text: at % 16, x: 8, y: 5, style: { fontSize: 11, fill: 'white' } }),
    ];
    if (at < filteredCount) {
      const filter = new ColorMatrixFilter();
      filter.greyscale(0.5, false);
      if (children[0]) children[0].filters = [filter];
    }
    return stage.addChild(new Container({ x, y, children }));
  });
  renderer.render(stage);

  return {
    moveTo(x, y) {
      nodes.at(-1)?.position.set(x, y);
      requestAnimationFrame(() => renderer.render(stage));
    },
    remove() {
      stage.destroy({ children: true });
      renderer.destroy({ removeView: true });
      ours.style.display = '';
    },
  };
};

function drawGradient(): HTMLCanvasElement {
  const canvas = Object.assign(document.createElement('canvas'), { width: 64, height: 64 });
  const context = canvas.getContext('2d');
  const gradient = context?.createLinearGradient(0, 0, 64, 64);
  gradient?.addColorStop(0, 'steelblue');
  gradient?.addColorStop(1, 'black');
  if (context) Object.assign(context, { fillStyle: gradient }).fillRect(0, 0, 64, 64);
  return canvas;
}
