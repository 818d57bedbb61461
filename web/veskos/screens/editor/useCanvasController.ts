import { useEffect } from 'react';
import { isPointInRect } from '../../../common/geometry/rectangles';
import { toContentPoint } from '../../../common/geometry/viewport';
import { getLayersBoundingBox, getOutputVisibleRect } from '../../device/geometry/outputGeometry';
import { registerCanvasController } from '../canvas/ScreenCanvasController';
import type { Outputs } from '../mosaic/changeOutputs';
import { useScreenStore } from '../stores/screenStore';
import type { ViewportControl } from './useViewport';

/** Offers the view to the toolbar and to a dragged connector. */
export function useCanvasController(guid: string, outputs: Outputs, control: ViewportControl): void {
  useEffect(() =>
    registerCanvasController(guid, {
      getCanvasContext: () => ({ scale: control.viewport.scale }),
      findDropTarget(clientPoint) {
        const inView = control.toViewPoint(clientPoint);
        if (!isPointInRect(inView, control.view)) return undefined;
        const point = toContentPoint(control.viewport, inView);
        const hit = outputs.findLast((output) => isPointInRect(point, getOutputVisibleRect(output)));
        return { point, replaces: hit && { sn: hit.sn, id: hit.interfaceId } };
      },
      handleCanvasReset: control.fitAll,
      handleFitSelected() {
        const { selectInterfaces } = useScreenStore.getState();
        if (selectInterfaces.length > 0) control.fitTo(getLayersBoundingBox(selectInterfaces));
      },
      handleZoom: control.zoomAboutMiddle,
    }),
  );
}
