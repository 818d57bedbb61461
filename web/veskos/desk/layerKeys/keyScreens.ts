import { findLayer } from '../../device/layerRules/layerLookup';
import type { EditorLayer } from '../../layers/editorTypes';
import { useEditorStore } from '../../layers/layerEditorStore';
import type { KeyCommand } from '../../worker/protocol';

/** Finds the layer that a key names itself, as those for selecting and deleting do. */
export function findNamedLayer({ payload }: KeyCommand): EditorLayer | undefined {
  const { id, deviceSN: sn } = payload ?? {};
  return id && sn ? findLayer(useEditorStore.getState().layerList, { layerId: Number(id), sn }) : undefined;
}

/** Lists the screens that a key can be about: the active one, and those of its layers. */
export function listKeyScreens(key: KeyCommand, selected: readonly EditorLayer[]): string[] {
  const { activatedScreen } = useEditorStore.getState();
  const layers = [findNamedLayer(key), ...selected];
  const guids = [activatedScreen?.guid, ...layers.map((layer) => layer?.layerIdObj.screenGuid)];
  return [...new Set(guids.flatMap((guid) => guid ?? []))];
}
