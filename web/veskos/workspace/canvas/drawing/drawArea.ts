import { Color, type Container, type WebGLRenderer } from 'pixi.js';
import type { Rectangle } from '../../../../common/geometry/shapes';
import { intersect, type Quad } from '../paint/quads';
import { toDisplayPixels } from '../view/windowPlacement';

interface Scene {
  /** The areas below everything else. They are without pictures, and none shines through another. */
  ground: readonly Quad[];
  stage: Container;
}

/**
 * Draws a part of the view anew, and leaves the rest as it is. The ground is cleared to its colours: that costs next to
 * nothing, while a browser without a graphics card computes every pixel of a sprite.
 */
export function drawArea(renderer: WebGLRenderer, area: Rectangle, { ground, stage }: Scene): void {
  const { gl, canvas, resolution } = renderer;

  /** Limits drawing to a rectangle. WebGL counts pixels from below. */
  function limitTo(rect: Rectangle): void {
    const { x, y, width, height } = toDisplayPixels(rect, resolution);
    gl.scissor(x, canvas.height - y - height, width, height);
  }

  // The target is set anew, because a collage may have been drawn last.
  renderer.renderTarget.bind({ target: renderer.view.renderTarget, clear: false });
  gl.enable(gl.SCISSOR_TEST);
  limitTo(area);
  renderer.clear({ target: renderer.view.renderTarget });
  for (const { rect, colour } of ground) {
    limitTo(intersect(rect, area));
    gl.clearBufferfv(gl.COLOR, 0, Color.shared.setValue(colour).toArray());
  }
  limitTo(area);
  renderer.render({ container: stage, clear: false });
  gl.disable(gl.SCISSOR_TEST);
}
