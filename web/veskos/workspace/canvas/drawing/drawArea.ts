import { Color, type Container, type WebGLRenderer } from 'pixi.js';
import { bottomOf, rightOf } from '../../../../common/geometry/rectangles';
import type { Rectangle } from '../../../../common/geometry/shapes';
import { intersect, type Quad } from '../paint/quads';

interface Scene {
  /** The areas below everything else. They are opaque and without pictures. */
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
    const [left, top, right, bottom] = [rect.x, rect.y, rightOf(rect), bottomOf(rect)].map((edge) =>
      Math.round(edge * resolution),
    ) as [number, number, number, number];
    gl.scissor(left, canvas.height - bottom, right - left, bottom - top);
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
