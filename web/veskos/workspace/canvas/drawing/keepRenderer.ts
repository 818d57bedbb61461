import { logger } from '../../../foundation/logging/logger';
import type { CanvasRenderer } from './createCanvasRenderer';

const RETRY_MS = 3000;

interface RendererEvents {
  requestFrame(): void;
  /** True while there is no WebGL to be had. */
  onUnavailable(isUnavailable: boolean): void;
}

/** Keeps a working canvas in the element. A lost one is replaced, since a browser need not give it back. */
export function keepRenderer(parent: HTMLElement, { requestFrame, onUnavailable }: RendererEvents) {
  let current: CanvasRenderer | undefined;
  let isStopped = false;
  let hasFailed = false;
  let retry: ReturnType<typeof setTimeout> | undefined;

  async function create(): Promise<void> {
    try {
      // The drawing kit is large, and only this page needs it.
      const { createCanvasRenderer } = await import('./createCanvasRenderer');
      if (isStopped) return;
      current = await createCanvasRenderer(requestFrame);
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
