import { useState, useSyncExternalStore } from 'react';
import { stopAll } from '../../foundation/utils/stopAll';
import type { EditorLayer } from '../../layers/editorTypes';
import { useEditorStore } from '../../layers/layerEditorStore';
import { isDraggingLayersAtom } from '../canvas/canvasHost';

/**
 * How often numbers follow a drag. Nobody reads them faster, and laying out the page for them costs more than drawing
 * the canvas.
 */
const DRAG_REFRESH_MS = 100;

/**
 * Gives the selected layers, always as they are now, except that a drag on the canvas is followed only ten times a
 * second. A view that names the fields it reads is not drawn again when others change.
 */
export function useSelectedLayers(fields?: readonly (keyof EditorLayer)[]): readonly EditorLayer[] {
  const [read] = useState(() => createReader(fields));
  return useSyncExternalStore(subscribe, read);
}

function createReader(fields: readonly (keyof EditorLayer)[] | undefined) {
  let shown: readonly EditorLayer[] = [];
  return () => {
    const layers = useEditorStore.getState().selectedLayerData;
    const isSame = (layer: EditorLayer, at: number) => fields?.every((field) => layer[field] === shown[at]?.[field]);
    if (layers.length !== shown.length || !layers.every(isSame)) shown = layers;
    return shown;
  };
}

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
