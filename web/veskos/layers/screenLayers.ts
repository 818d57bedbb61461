import { useCallback, useSyncExternalStore } from 'react';
import { rateLimit } from '../../common/rateLimit';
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
const pictures = new EventBus<{ due: undefined }>();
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
  tellPictures();
}

/** After each change of a small picture the browser composes the whole page anew, so all are drawn together. */
const tellPictures = rateLimit(() => pictures.emit('due', undefined), 200);

export const readScreenLayers = (guid: string | undefined): Layers => layersByScreen.get(guid ?? '') ?? NONE;

/** Gives the layers of one screen. The view is drawn again only when one of these has changed. */
export function useScreenLayers(guid: string): Layers {
  const watch = useCallback((onChange: () => void) => changes.on(guid, onChange), [guid]);
  return useSyncExternalStore(watch, () => readScreenLayers(guid));
}

/** Gives the layers of one screen for a small picture, which follows a few times a second, or not at all. */
export function usePicturedLayers(guid: string, follows: boolean): Layers {
  const watch = useCallback((onChange: () => void) => (follows ? pictures.on('due', onChange) : () => {}), [follows]);
  return useSyncExternalStore(watch, () => readScreenLayers(guid));
}
