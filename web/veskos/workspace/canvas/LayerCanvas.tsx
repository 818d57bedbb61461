import { useEffect, useRef, useState } from 'react';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { useEditorStore } from '../../layers/layerEditorStore';
import { loadScreenSizeMap, screenSizeMapAtom } from '../../screens/canvas/screenSizeMap';
import { CanvasOverlay } from './overlay/CanvasOverlay';
import { type RunningCanvas, startLayerCanvas } from './startLayerCanvas';
import './layerCanvas.css';

/** The screens with their layers. The pictures are drawn by WebGL; titles, buttons and notices lie over them. */
export function LayerCanvas() {
  const formatMessage = useFormatMessage();
  const surface = useRef<HTMLDivElement>(null);
  const [canvas, setCanvas] = useState<RunningCanvas>();
  const hasScreens = useEditorStore(({ screenListModel }) => screenListModel.length > 0);

  useEffect(() => {
    if (hasScreens) screenSizeMapAtom.set(loadScreenSizeMap());
  }, [hasScreens]);

  useEffect(() => {
    const started = surface.current ? startLayerCanvas(surface.current) : undefined;
    setCanvas(started);
    return started?.stop;
  }, []);

  return (
    <div className="layer-canvas">
      <div
        ref={surface}
        className="surface"
        role="application"
        aria-label={formatMessage({ id: 'canvas-label' })}
        aria-description={formatMessage({ id: 'canvas-keys' })}
        // biome-ignore lint/a11y/noNoninteractiveTabindex: the arrows and the page keys work on it.
        tabIndex={0}
      />
      {canvas && <CanvasOverlay canvas={canvas} />}
    </div>
  );
}
