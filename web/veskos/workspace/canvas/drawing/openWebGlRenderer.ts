import 'pixi.js/filters';
import 'pixi.js/mesh';
import { Ticker, WebGLRenderer } from 'pixi.js';
import type { Size } from '../../../../common/geometry/shapes';

/**
 * How many textures share a draw call. The kit's shader looks through all of them for every pixel, and a browser that
 * draws in software pays for each. A graphics card does not notice the few more draw calls.
 */
const TEXTURES_PER_BATCH = 2;

/**
 * The renderer of the page that was left last. Starting one takes a fifth of a second without a graphics card, and
 * holds up the page that is opened.
 * @owner page
 */
let spare: WebGLRenderer | undefined;

/**
 * Opens the drawing kit. Fails where there is no WebGL. The canvas gets its size at once, because the page would
 * wait while it is made a second time.
 */
export async function openWebGlRenderer(size: Size): Promise<WebGLRenderer> {
  const kept = spare;
  spare = undefined;
  if (!kept) return startRenderer(size);
  if (kept.gl.isContextLost()) {
    destroy(kept);
    return startRenderer(size);
  }
  fitRenderer(kept, size);
  return kept;
}

/** Brings a renderer to the size of its view, and says whether that has cleared it. */
export function fitRenderer(renderer: WebGLRenderer, { width, height }: Size): boolean {
  const { canvas, resolution } = renderer;
  const pixels = (length: number) => Math.round(length * devicePixelRatio);
  const isFit = canvas.width === pixels(width) && canvas.height === pixels(height) && resolution === devicePixelRatio;
  if (!isFit) renderer.resize(width, height, devicePixelRatio);
  return !isFit;
}

/** Takes a renderer from its page, once all that it drew has been destroyed. It stays ready for the next page. */
export function closeWebGlRenderer(renderer: WebGLRenderer): void {
  if (spare || renderer.gl.isContextLost()) {
    destroy(renderer);
    return;
  }
  renderer.canvas.remove();
  renderer.clear({ target: renderer.view.renderTarget });
  spare = renderer;
}

function destroy(renderer: WebGLRenderer): void {
  renderer.destroy({ removeView: true, releaseGlobalResources: true });
}

async function startRenderer({ width, height }: Size): Promise<WebGLRenderer> {
  // The kit would wake the page sixty times a second to look for unused textures. We release ours ourselves.
  Ticker.system.autoStart = false;
  const renderer = new WebGLRenderer();
  await renderer.init({
    width,
    height,
    resolution: devicePixelRatio,
    backgroundAlpha: 0,
    antialias: false,
    depth: false,
    autoDensity: true,
    roundPixels: true,
    // The last frame is kept, because only what has changed is drawn again.
    preserveDrawingBuffer: true,
    skipExtensionImports: true,
  });
  renderer.limits.maxBatchableTextures = TEXTURES_PER_BATCH;
  return renderer;
}
