import type { Size } from '../../../../common/geometry/shapes';
import { logger } from '../../../foundation/logging/logger';

const RETRY_MS = 3000;

interface Renderer {
  canvas: HTMLCanvasElement;
  destroy(): void;
}

interface RendererEvents<Kept extends Renderer> {
  /** Makes a renderer. This fetches the drawing kit too, which is large, and which few pages need. */
  create(requestFrame: () => void, size: Size): Promise<Kept>;
  requestFrame(): void;
  /** Is told whether there is no WebGL to be had. */
  onUnavailable(isUnavailable: boolean): void;
}

/** Keeps a working canvas in the element. A lost one is replaced, since a browser need not give it back. */
export function keepRenderer<Kept extends Renderer>(parent: HTMLElement, events: RendererEvents<Kept>) {
  const { requestFrame, onUnavailable } = events;
  let current: Kept | undefined;
  let isStopped = false;
  let hasFailed = false;
  let retry: ReturnType<typeof setTimeout> | undefined;

  async function create(): Promise<void> {
    try {
      current = await events.create(requestFrame, {
        width: Math.max(1, parent.clientWidth),
        height: Math.max(1, parent.clientHeight),
      });
    } catch (error) {
      if (!hasFailed) logger.error('[LayerCanvas] WebGL is not available', error);
      hasFailed = true;
      if (!isStopped) retry = setTimeout(create, RETRY_MS);
      onUnavailable(true);
      return;
    }
    if (isStopped) return release();
    current.canvas.addEventListener('webglcontextlost', replace);
    parent.prepend(current.canvas);
    hasFailed = false;
    onUnavailable(false);
    requestFrame();
  }

  function replace(): void {
    logger.warn('[LayerCanvas] the WebGL context was lost');
    release();
    void create();
  }

  function release(): void {
    current?.canvas.removeEventListener('webglcontextlost', replace);
    current?.destroy();
    current = undefined;
  }

  void create();
  return {
    get: () => current,
    stop(): void {
      isStopped = true;
      clearTimeout(retry);
      release();
    },
  };
}
