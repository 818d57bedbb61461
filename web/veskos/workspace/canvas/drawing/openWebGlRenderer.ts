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
 * Opens the drawing kit. Fails where there is no WebGL. The canvas gets its size at once, because the page would
 * wait while it is made a second time.
 */
export async function openWebGlRenderer({ width, height }: Size): Promise<WebGLRenderer> {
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
