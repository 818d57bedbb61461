import { useEffect } from 'react';
import { useEditorStore } from '../../layers/layerEditorStore';
import { loadScreenSizeMap, screenSizeMapAtom } from '../../screens/canvas/screenSizeMap';
import { CanvasSurface } from './CanvasSurface';
import { CanvasOverlay } from './overlay/CanvasOverlay';

/** The screens with their layers. The pictures are drawn by WebGL; titles, buttons and notices lie over them. */
export function LayerCanvas() {
  const hasScreens = useEditorStore(({ screenListModel }) => screenListModel.length > 0);

  useEffect(() => {
    if (hasScreens) screenSizeMapAtom.set(loadScreenSizeMap());
  }, [hasScreens]);

  return (
    <CanvasSurface labelId="canvas-label" keysId="canvas-keys">
      {(canvas) => <CanvasOverlay canvas={canvas} />}
    </CanvasSurface>
  );
}
