import type { LayerOnScreen } from '../../device/layerRules/layerLookup';
import { LayerCommandCode } from '../../foundation/enums/commands';
import type { ScreenRecord } from '../../foundation/types/screenRecord';
import type { CanvasInfo } from '../../foundation/types/topology';
import { readStoredAspectLock } from '../../layers/attributes/storedAspectLock';
import type { EditorLayer } from '../../layers/editorTypes';
import { useEditorStore } from '../../layers/layerEditorStore';
import { findEditorScreen } from '../../layers/lookups/findEditorScreen';
import { readScreenLayers } from '../../layers/screenLayers';
import type { DeskLayer, KeyTurnData } from '../../worker/modelTypes';
import type { LayerKeyTurn, WaitingLayerKey } from '../../worker/protocol';
import { findKeyObstacle } from './findKeyObstacle';
import { listKeyScreens } from './keyScreens';

/**
 * Reads what the worker needs for a key whose turn has come. `hold` is an obstacle that was there at the press, and
 * `selected` are the layers that the key is meant for.
 */
export async function readKeyTurn(
  waiting: WaitingLayerKey,
  hold: string | undefined,
  selected: readonly EditorLayer[],
): Promise<LayerKeyTurn> {
  const { key } = waiting;
  const aspectLock = key.command === LayerCommandCode.layerCreate ? await readStoredAspectLock() : undefined;
  const data = readData(listKeyScreens(key, selected), selected);
  return { ...waiting, aspectLock, obstacle: hold ?? findKeyObstacle(key, selected), data };
}

function readData(guids: readonly string[], selected: readonly EditorLayer[]): KeyTurnData {
  const editor = useEditorStore.getState();
  const { activatedScreen, rectBounding, screenSenseLock } = editor;
  return {
    editor: {
      ...{ activatedScreen, rectBounding, screenSenseLock },
      layerList: guids.flatMap(readScreenLayers).map(toDeskLayer),
      selectedLayerData: selected.map(toDeskLayer),
      screenResourceModel: editor.screenResourceModel.filter(({ guid }) => guids.includes(guid)),
    },
    screens: guids.flatMap((guid) => findEditorScreen(guid) ?? []).map(withoutCabinets),
  };
}

/** The reduced layers. Records keep their identity until they change, so most are reduced only once. */
const deskLayers = new WeakMap<EditorLayer, DeskLayer>();
const lightScreens = new WeakMap<ScreenRecord, ScreenRecord>();

/** Reduces a layer to the few fields that the keys ask for, as copying it to the worker takes long. */
function toDeskLayer(layer: EditorLayer): DeskLayer {
  const { layerId, sn, layerIdObj, serial, zorder, enable, isLock, window, aspectRatio } = layer;
  const { source, general, cutId, fillId, cutFill, keyFrame, keyPosition } = layer;
  const { screenMode }: LayerOnScreen = layer;
  const reduced = deskLayers.get(layer) ?? {
    ...{ layerId, sn, layerIdObj, serial, zorder, enable, isLock, window, aspectRatio },
    ...{ source, general, cutId, fillId, cutFill, keyFrame, keyPosition, screenMode },
  };
  deskLayers.set(layer, reduced);
  return reduced;
}

/** Leaves out the cabinets of a screen. A wall may have thousands, and no key asks for one. */
function withoutCabinets(screen: ScreenRecord): ScreenRecord {
  const reduce = <Canvas extends CanvasInfo>(canvases: readonly Canvas[] | undefined) =>
    canvases?.map((canvas) => ({ ...canvas, topologyList: [] }));
  const light = lightScreens.get(screen) ?? {
    ...{ ...screen, canvasInfoList: reduce(screen.canvasInfoList) },
    normalScreenList: undefined,
    deviceList: screen.deviceList.map(({ screenInfo, ...share }) => ({
      ...share,
      screenInfo: { ...screenInfo, canvasInfoList: reduce(screenInfo.canvasInfoList) },
    })),
  };
  lightScreens.set(screen, light);
  return light;
}
