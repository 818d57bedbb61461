// The obstacles to the tools for layers: why a tool cannot be used now. The views show them, and the actions look for
// them again.
import { useShallow } from 'zustand/react/shallow';
import { getScreenLayers, isLogoLayer } from '../../device/layerRules/layerLookup';
import { getZOrderDisabledItems } from '../../device/layerRules/layerStack';
import { LayerZOrderType } from '../../foundation/enums/layer';
import { OnOff, ScreenType } from '../../foundation/enums/screen';
import { LayerSourceType } from '../../foundation/enums/source';
import type { MessageId } from '../../foundation/messages/lookup';
import type { ScreenRecord } from '../../foundation/types/screenRecord';
import type { EditorLayer } from '../editorTypes';
import { useEditorStore } from '../layerEditorStore';
import { findLayerSceneBar, listReached } from '../lookups/editBars';
import { findDeletionObstacle, findEditHold, findLayerObstacle, findSceneObstacle } from '../lookups/editLock';
import { findFixedMode, findFixedPlace, findFixedRank, findFixedSize } from '../lookups/fixedLayers';
import { readScreenLayers } from '../screenLayers';

export type ToolObstacles = ReturnType<typeof findToolObstacles>;

const when = (holds: boolean | undefined, id: MessageId) => (holds ? id : undefined);

const lacksCabinets = ({ type, deviceList }: ScreenRecord) =>
  type === ScreenType.LED &&
  !deviceList.some(({ screenInfo }) => screenInfo.canvasInfoList?.some(({ topologyList }) => topologyList?.length));

/** Finds the obstacle to a new place of these layers, and to a new size if that is meant. */
export const findPlacingObstacle = (layers: readonly EditorLayer[], isSize: boolean) =>
  layers.map(findLayerObstacle).find(Boolean) ??
  layers.map(findFixedPlace).find(Boolean) ??
  (isSize ? layers.map(findFixedSize).find(Boolean) : undefined);

export function findToolObstacles() {
  const { selectedLayerData: layers, activatedScreen, activatedScreenData: screen } = useEditorStore.getState();
  const scene = activatedScreen
    ? (findSceneObstacle(activatedScreen) ?? findFixedMode(screen))
    : 'editor-please-select-the-screen-first';
  const guid = activatedScreen?.guid;
  const sceneLayers = getScreenLayers(guid, readScreenLayers(guid), [activatedScreen?.sceneType]);

  const noSelection = when(layers.length === 0, 'layer-tool-no-selection');
  const ofLayers = (find: typeof findLayerObstacle) => noSelection ?? layers.map((layer) => find(layer)).find(Boolean);
  const move = noSelection ?? findPlacingObstacle(layers, false);
  const resize = noSelection ?? findPlacingObstacle(layers, true);
  const rank = layers.map(findFixedRank).find(Boolean);
  const rearrange = resize ?? rank;
  const order = rearrange ?? when(layers.length > 1, 'layer-tool-one-layer');
  const deadEnds = order ? [] : getZOrderDisabledItems(layers, readScreenLayers(layers[0]?.layerIdObj.screenGuid));

  return {
    remove: noSelection ?? listReached(layers).map(findDeletionObstacle).find(Boolean),
    move,
    resize,
    /** The obstacle to the ratio and the reset, which leave out the logos among the layers. */
    shape: move ?? (layers.every(isLogoLayer) ? resize : rank),
    copy: rearrange,
    pave: rearrange ?? when(screen && lacksCabinets(screen), 'layer-tool-no-cabinets'),
    point:
      rearrange ??
      when(
        layers.every(({ source }) => source.general.sourceType === LayerSourceType.empty),
        'layer-tool-no-source',
      ),
    raise: order ?? when(deadEnds.includes(LayerZOrderType.Forward), 'layer-tool-at-front'),
    lower: order ?? when(deadEnds.includes(LayerZOrderType.Backward), 'layer-tool-at-back'),
    lock: ofLayers((layer) => findEditHold(layer.layerIdObj.screenGuid) ?? findLayerSceneBar(layer)),
    layout: scene,
    clear: scene ?? when(!sceneLayers.some(({ enable }) => enable === OnOff.on), 'layer-tool-no-layers'),
  };
}

/** Gives these obstacles to a view, which is drawn again only when one of them changes. */
export const useToolObstacles = () => useEditorStore(useShallow(findToolObstacles));
