import { type ReactNode, useEffect, useRef, useState } from 'react';
import type { MessageId } from '../../foundation/messages/lookup';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { type CanvasWork, type RunningCanvas, startLayerCanvas } from './startLayerCanvas';
import './layerCanvas.css';

interface CanvasSurfaceProps {
  labelId: MessageId;
  /** The text that says which keys work on the canvas. */
  keysId: MessageId;
  /** What the canvas shows and does. It must stay the same object. Without it, layers are drawn and edited. */
  work?: CanvasWork;
  /** Draws what lies over the canvas, once that runs. */
  children(canvas: RunningCanvas): ReactNode;
}

/** The place in which a canvas runs while it is shown. */
export function CanvasSurface({ labelId, keysId, work, children }: CanvasSurfaceProps) {
  const formatMessage = useFormatMessage();
  const surface = useRef<HTMLDivElement>(null);
  const [canvas, setCanvas] = useState<RunningCanvas>();

  useEffect(() => {
    const started = surface.current ? startLayerCanvas(surface.current, work) : undefined;
    setCanvas(started);
    return started?.stop;
  }, [work]);

  return (
    <div className="layer-canvas">
      <div
        ref={surface}
        className="surface"
        role="application"
        data-work-canvas
        aria-label={formatMessage({ id: labelId })}
        aria-description={formatMessage({ id: keysId })}
        // biome-ignore lint/a11y/noNoninteractiveTabindex: the arrows and the page keys work on it.
        tabIndex={0}
      />
      {canvas && children(canvas)}
    </div>
  );
}
