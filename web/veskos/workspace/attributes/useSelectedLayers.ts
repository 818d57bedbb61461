import { useSyncExternalStore } from 'react';
import { stopAll } from '../../foundation/utils/stopAll';
import { useEditorStore } from '../../layers/layerEditorStore';
import { isDraggingLayersAtom } from '../canvas/canvasHost';

/** Nobody reads numbers faster, and laying out the page for them costs more than drawing the canvas. */
const DRAG_REFRESH_MS = 100;

/** At once, except that a drag on the canvas is followed ten times a second. */
export const useSelectedLayers = () =>
  useSyncExternalStore(subscribe, () => useEditorStore.getState().selectedLayerData);

function subscribe(onChange: () => void): () => void {
  let timer: ReturnType<typeof setTimeout> | undefined;

  function tell(): void {
    clearTimeout(timer);
    timer = undefined;
    onChange();
  }

  function onStoreChange(): void {
    if (isDraggingLayersAtom.get()) timer ??= setTimeout(tell, DRAG_REFRESH_MS);
    else tell();
  }

  return stopAll(useEditorStore.subscribe(onStoreChange), isDraggingLayersAtom.subscribe(tell), () =>
    clearTimeout(timer),
  );
}
