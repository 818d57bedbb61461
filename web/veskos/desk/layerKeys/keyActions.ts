import { getBoundingRect, isRectContained } from '../../../common/geometry/rectangles';
import type { Rectangle } from '../../../common/geometry/shapes';
import { fitWindowIntoScreen, getCoveredOutputsWindow } from '../../device/geometry/layerWindow';
import { getCanvasRect } from '../../device/geometry/outputGeometry';
import { isBackgroundLayer } from '../../device/layerRules/layerLookup';
import { isEmptyScreen } from '../../device/screenRules/screenLookup';
import { LayerCommandCode as Code } from '../../foundation/enums/commands';
import { LayerCopyType, LayerZOrderType } from '../../foundation/enums/layer';
import { OnOff } from '../../foundation/enums/screen';
import { logger } from '../../foundation/logging/logger';
import type { ActivatedScreen, ScreenRecord } from '../../foundation/types/screenRecord';
import { readSeenTime } from '../../foundation/utils/readInputTime';
import { toOnOff } from '../../foundation/utils/toOnOff';
import { copyLayersAcross } from '../../layers/actions/copyLayers';
import { clearRegion, deleteAll, switchBackground } from '../../layers/actions/deleteLayers';
import { isInTheWay } from '../../layers/actions/isInTheWay';
import { findReferredLayer, refTo } from '../../layers/actions/layerRefs';
import { commitLayerWindows } from '../../layers/actions/layerWindows';
import { orderLayer } from '../../layers/actions/orderLayer';
import { readTurnedField } from '../../layers/actions/readTurnedField';
import { selectWhenOn, switchLayer } from '../../layers/attributes/backgroundSettings';
import { freeShape } from '../../layers/attributes/layerAspect';
import type { EditorLayer } from '../../layers/editorTypes';
import { type LayerEdit, NOT_DONE, runLayerEdits } from '../../layers/history/layerHistory';
import { findDeletionBar } from '../../layers/lookups/editBars';
import { findFixedRank, findFixedSize } from '../../layers/lookups/fixedLayers';
import { findScreenOfLayer, layerMayLeaveScreen } from '../../layers/placement/placeLayers';

type KeyTable<Subject, Rest extends unknown[] = []> = Readonly<
  Partial<Record<number, (subject: Subject, ...rest: Rest) => Promise<unknown>>>
>;

// A key does what the button of the page does, with the same edits. Where the two differ, the row says so.

/** The keys that name their layer. `isInForce` says that no click has selected others since the press. */
export const LAYER_KEYS: KeyTable<EditorLayer, [isInForce: boolean]> = {
  [Code.layerDelete]: (layer) => deleteAll([layer], findDeletionBar),
  // The page has such a switch for backgrounds alone.
  [Code.layerEnable](layer, isInForce) {
    const turn = () => runLayerEdits([layer], [turnOver(layer)]);
    return isInForce && isBackgroundLayer(layer) ? selectWhenOn(turn) : turn();
  },
};

/** Switches a layer on or off. A background can go off on a screen without outputs too, as by the key that deletes it. */
function turnOver(layer: EditorLayer): LayerEdit {
  const ref = refTo(layer);
  const seenUntilMs = readSeenTime();
  let enable = OnOff.on;
  const turn = switchLayer(layer, () => enable);
  return async () => {
    enable = toOnOff(readTurnedField(ref, 'enable', seenUntilMs) !== OnOff.on);
    const now = findReferredLayer(ref);
    if (!now || !isBackgroundLayer(now)) return turn();
    if (enable === OnOff.on) {
      const screen = findScreenOfLayer(now);
      if (screen && isEmptyScreen(screen)) logger.info(`空屏幕不支持开启 BKG，layerId=${now.layerId}`);
      return turn();
    }
    return isInTheWay(findDeletionBar(now)) ? NOT_DONE : switchBackground(ref, OnOff.off)();
  };
}

/** The keys that work on the region that was active when they were pressed. `sn` is the only device that counts. */
export const REGION_KEYS: KeyTable<{ region: ActivatedScreen; sn: string | undefined }> = {
  [Code.layerDeleteMulti]: ({ region, sn }) => clearRegion(region, sn),
};

/** The keys that work on the layers that were selected when they were pressed. */
export const SELECTION_KEYS: KeyTable<readonly EditorLayer[]> = {
  // A locked shape or the cells of a layout do not count here.
  [Code.layerFullscreen]: (layers) => stretch(layers, getWholeScreen),
  [Code.layerFullOutput]: (layers) => stretch(layers, getCoveredOutputs),
  // Both put the copies at the mirrored places, and leave the selection.
  [Code.layerCopy]: (layers) => copy(layers, LayerCopyType.normal),
  [Code.layerMirror]: (layers) => copy(layers, LayerCopyType.horizontal),
  [Code.layerTop]: (layers) => order(layers, LayerZOrderType.Top),
  [Code.layerUp]: (layers) => order(layers, LayerZOrderType.Forward),
  [Code.layerBottom]: (layers) => order(layers, LayerZOrderType.Bottom),
  [Code.layerDown]: (layers) => order(layers, LayerZOrderType.Backward),
};

const findFixed = (layers: readonly EditorLayer[]) =>
  layers.map(findFixedSize).find(Boolean) ?? layers.map(findFixedRank).find(Boolean);

const copy = async (layers: readonly EditorLayer[], flip: LayerCopyType) =>
  !isInTheWay(findFixed(layers)) && copyLayersAcross(layers, flip);

const order = async (layers: readonly EditorLayer[], direction: LayerZOrderType) =>
  !isInTheWay(findFixed(layers) ?? (layers.length > 1 ? 'layer-tool-one-layer' : undefined)) &&
  orderLayer(direction, layers);

/** Gives the screen as a whole. An LED screen without a mosaic is as large as its canvases. */
const getWholeScreen = (_layer: EditorLayer, { mosaic, canvasInfoList }: ScreenRecord) =>
  mosaic.window.width > 0 ? mosaic.window : getBoundingRect(canvasInfoList?.map(getCanvasRect));

/** Gives all outputs on which the layer lies. */
function getCoveredOutputs(layer: EditorLayer, { mosaic }: ScreenRecord): Rectangle | undefined {
  const window = getCoveredOutputsWindow(layer.window, mosaic.outputs);
  return !window || layerMayLeaveScreen(layer) || isRectContained(window, mosaic.window)
    ? window
    : fitWindowIntoScreen(mosaic.window, window);
}

async function stretch(
  layers: readonly EditorLayer[],
  place: (layer: EditorLayer, screen: ScreenRecord) => Rectangle | undefined,
): Promise<boolean> {
  if (isInTheWay(layers.map(findFixedSize).find(Boolean))) return false;
  const entries = layers.flatMap((layer) => {
    const screen = findScreenOfLayer(layer);
    const window = screen && place(layer, screen);
    return window ? [{ sn: layer.sn, layerId: layer.layerId, window }] : [];
  });
  return (
    !isInTheWay(entries.length > 0 ? undefined : 'layer-tool-off-outputs') &&
    commitLayerWindows(entries, freeShape(layers))
  );
}
