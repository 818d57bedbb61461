import { useEffect } from 'react';
import { useShallow } from 'zustand/react/shallow';
import { useAtomValue } from '../../foundation/stores/useAtomValue';
import { stopAll } from '../../foundation/utils/stopAll';
import { openEchoConnect } from '../../inputs/live/VideoEchoManager';
import { useInputSourceStore } from '../../inputs/sources/inputSourceStore';
import { useEditorStore } from '../../layers/layerEditorStore';
import { listEchoedDevices } from '../../layers/lookups/shownSources';
import { loadScreenSizeMap, screenSizeMapAtom } from '../../screens/canvas/screenSizeMap';
import { CanvasSurface } from './CanvasSurface';
import { CanvasOverlay } from './overlay/CanvasOverlay';
import { listDrawnScreens, screenPagingAtom } from './scene/screenPaging';

/** The screens with their layers. The pictures are drawn by WebGL; titles, buttons and notices lie over them. */
export function LayerCanvas() {
  const hasScreens = useEditorStore(({ screenListModel }) => screenListModel.length > 0);

  useEffect(() => {
    if (hasScreens) screenSizeMapAtom.set(loadScreenSizeMap());
  }, [hasScreens]);

  return (
    <CanvasSurface labelId="canvas-label" keysId="canvas-keys">
      {(canvas) => (
        <>
          <CanvasOverlay canvas={canvas} />
          <DrawnPictures />
        </>
      )}
    </CanvasSurface>
  );
}

/** Keeps the live pictures of the drawn screens running. Of many chosen ones the canvas draws only some. */
function DrawnPictures() {
  const drawnGuids = listDrawnScreens(useAtomValue(screenPagingAtom));
  // The list of devices depends on the inputs too: whose picture a shared input shows may be known only later.
  useInputSourceStore(({ inputInterfaceList }) => inputInterfaceList);
  const snList = useEditorStore(useShallow(() => listEchoedDevices(drawnGuids)));
  useEffect(() => stopAll(...snList.map(openEchoConnect)), [snList]);
  return null;
}
