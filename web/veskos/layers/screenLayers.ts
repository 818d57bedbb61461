import { useCallback, useSyncExternalStore } from 'react';
import { EventBus } from '../foundation/instances/EventBus';
import { afterBatch } from '../foundation/stores/changeBatch';
import type { EditorLayer } from './editorTypes';

type Layers = readonly EditorLayer[];

const NONE: Layers = [];

/**
 * The layers of all devices by the guid of their screen. A screen keeps its list until one of its own layers changes,
 * so the view of a screen costs nothing when others change.
 * @owner stores
 */
const layersByScreen = new Map<string, Layers>();
const changes = new EventBus<Record<string, undefined>>();
const changedGuids = new Set<string>(); // @owner stores

/** Stores the layers of a screen. Only `followDeviceLayers` calls it; all others change the devices' sections. */
export function setScreenLayers(guid: string, layers: Layers): void {
  if (layers.length > 0) layersByScreen.set(guid, layers);
  else layersByScreen.delete(guid);
  changedGuids.add(guid);
  afterBatch(tellViews);
}

export const forgetScreenLayers = () => layersByScreen.clear();

function tellViews(): void {
  const guids = [...changedGuids];
  changedGuids.clear();
  for (const guid of guids) changes.emit(guid, undefined);
}

export const readScreenLayers = (guid: string | undefined): Layers => layersByScreen.get(guid ?? '') ?? NONE;

/**
 * Gives the layers of one screen. The view is drawn again only when one of these has changed, and not for that while it
 * does not follow.
 */
export function useScreenLayers(guid: string, follows = true): Layers {
  const watch = useCallback(
    (onChange: () => void) => (follows ? changes.on(guid, onChange) : () => {}),
    [guid, follows],
  );
  return useSyncExternalStore(watch, () => readScreenLayers(guid));
}
