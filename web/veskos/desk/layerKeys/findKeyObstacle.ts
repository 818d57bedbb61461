/*
 * Finds the first reason why a layer key may not act now, or undefined when there is none. Input
 * switches are judged by the new source, the layer it would go to and the screen, while the other
 * commands are judged by the bars on the layers or region they would change. The checks stand in
 * chains where the first hit wins, so their order decides which text the operator reads. The store
 * and the device lists are read anew at each call, and no result is kept.
 */
import { findScreenLogoLayer, getScreenLayers, isBackgroundLayer } from '../../device/layerRules/layerLookup';
import { findLayerForSource, sourceTypeOf } from '../../device/sources/layerSource';
import { isPictureSourceType, isScreenSource } from '../../device/sources/sourceKinds';
import { LayerCommandCode as Code } from '../../foundation/enums/commands';
import { OnOff, ScreenType } from '../../foundation/enums/screen';
import { LayerSourceType } from '../../foundation/enums/source';
import { formatMessage, type MessageId } from '../../foundation/messages/lookup';
import {
  readDeviceInterfaceList,
  readDevicePictureList,
  readDeviceScreenList,
} from '../../foundation/stores/readDeviceSections';
import type { OnDevice } from '../../foundation/types/deviceKey';
import type { SourceReference } from '../../foundation/types/layer';
import { allowsBorder } from '../../layers/attributes/layerFeatureSupport';
import { isBkgDropUnsupported } from '../../layers/drop/isBkgDropUnsupported';
import { findSourceObstacle, sayWhosePlace } from '../../layers/drop/planDrop';
import type { EditorLayer } from '../../layers/editorTypes';
import { useEditorStore } from '../../layers/layerEditorStore';
import {
  findBarOfBackground,
  findDeletionBar,
  findLayerBar,
  findLayerSceneBar,
  findSceneBar,
  type LayerBarFinder,
} from '../../layers/lookups/editBars';
import { findEditorScreen } from '../../layers/lookups/findEditorScreen';
import { findFixedRank, findFixedSize } from '../../layers/lookups/fixedLayers';
import { getSourceChangeLimitText } from '../../layers/lookups/sourceChangeLimit';
import { findReplaceFlaw } from '../../layers/multiviewer/dropRules';
import type { KeyCommand } from '../../worker/protocol';
import { findNamedLayer } from './keyScreens';

/** The commands that copy layers. All others that rearrange layers put a single one into another order. */
const COPIES: readonly number[] = [Code.layerCopy, Code.layerMirror];

/**
 * Gives the first bar in the order of the layers. One barred layer is enough to stop a key for all
 * of them, and an empty list has no bar.
 */
const findFirst = (layers: readonly EditorLayer[], findBar: LayerBarFinder) => layers.map(findBar).find(Boolean);

/**
 * Why the page would not let the mouse do what a layer key does, as a text for the operator. It is asked in the key's
 * turn, since the edits before it may have changed the layers.
 */
export function findKeyObstacle(key: KeyCommand, selected: readonly EditorLayer[]): string | undefined {
  // Switches return a finished text, because some of their reasons are not plain message ids. The
  // other commands give an id, which is turned into text here.
  if (key.command === Code.inputSwitch) return findSwitchObstacle(key, selected);
  const id = findEditObstacle(key, selected);
  return id && formatMessage({ id });
}

function findEditObstacle(key: KeyCommand, selected: readonly EditorLayer[]): MessageId | undefined {
  const { activatedScreen: active, layerList } = useEditorStore.getState();
  switch (key.command) {
    case Code.layerSelect:
    case Code.layerDelete:
    case Code.layerEnable: {
      // These keys name their layer, so the selection plays no part. Selecting needs only that the
      // layer still exists, which is why it returns before the bars are asked.
      const layer = findNamedLayer(key);
      if (!layer) return 'desk-key-target-gone';
      if (key.command === Code.layerSelect) return undefined;
      return isBackgroundLayer(layer) ? findBarOfBackground(layer) : findDeletionBar(layer);
    }
    case Code.layerCreate: {
      const screen = findEditorScreen(active?.guid);
      // An LED screen without outputs does not count as empty. A bar on the scene is reported
      // before emptiness, and without an active region no obstacle is given.
      const isEmpty = screen && screen.type !== ScreenType.LED && screen.mosaic.outputs.length === 0;
      return active && (findSceneBar(active) ?? (isEmpty ? 'layer-create-warning-msg' : undefined));
    }
    case Code.layerDeleteMulti:
      return findFirst(getScreenLayers(active?.guid, layerList, [active?.sceneType]), findLayerSceneBar);
    case Code.layerFullscreen:
    case Code.layerFullOutput:
      // The bars of all layers come before the fixed sizes. If the first layer has a fixed size
      // and the second is barred, the operator reads about the bar.
      return findFirst(selected, findLayerBar) ?? findFirst(selected, findFixedSize);
    default:
      // Also takes the commands that have no case above. With two free layers selected, layerTop
      // gives the one-layer text, while layerCopy passes since it is among COPIES.
      return (
        findFirst(selected, findLayerBar) ??
        findFirst(selected, findFixedSize) ??
        findFirst(selected, findFixedRank) ??
        (selected.length > 1 && !COPIES.includes(key.command) ? 'layer-tool-one-layer' : undefined)
      );
  }
}

function findSwitchObstacle({ payload }: KeyCommand, selected: readonly EditorLayer[]): string | undefined {
  const { layerList } = useEditorStore.getState();
  const { id, deviceSN: sn, type, parentId } = payload ?? {};
  const layer = findLayerForSource(selected, sn ?? '', layerList);
  const screen = findEditorScreen(layer?.layerIdObj.screenGuid);
  // Without a layer, its screen or a complete source there is nothing to judge, so no obstacle is
  // given.
  if (!layer || !screen || !id || !sn) return undefined;
  const sourceType = sourceTypeOf({ id: Number(id), type: Number(type), parentId: parentId as number | undefined });
  const source = { sn, sourceId: Number(id), sourceType };
  const isLogo = sourceType === LayerSourceType.Logo;
  // The desk marks pictures of the background tab in its own way, which does not count here.
  const isUnsupported = !isBackgroundLayer(layer) && isBkgDropUnsupported({ sn, sourceType: Number(type) });
  // Each step is asked only if those before it found nothing: a barred layer hides a missing
  // source, and a missing source hides an unsupported one. A logo skips the replace rules, because
  // it does not replace the selected layer.
  const obstacle =
    (isLogo ? findLogoBar(layer, layerList) : findBarOfBackground(layer)) ??
    (isSourceThere(source) ? undefined : 'desk-key-target-gone') ??
    (isUnsupported ? 'source-drop-unsupported' : findSourceObstacle(source, screen)) ??
    (isLogo ? undefined : findReplaceFlaw(source, layer));
  if (obstacle) return formatMessage({ id: obstacle });
  // Asked after the other obstacles. If the screen's list holds devices A and B, a source of C
  // gets a text made from the screen's own device.
  if (!screen.snList.includes(sn)) return sayWhosePlace(screen.sn);
  // Counts only while the border is on and the new source type does not allow one. A logo leaves
  // the selected layer's border as it is.
  const losesBorder = layer.border.enable === OnOff.on && !allowsBorder(layer, sourceType);
  return losesBorder && !isLogo ? getSourceChangeLimitText(layer) : undefined;
}

/**
 * Finds what stands in the way of a new logo. It takes the place of the region's logo, and not that of the selected
 * layer.
 */
function findLogoBar(selected: EditorLayer, layers: readonly EditorLayer[]): MessageId | undefined {
  const { screenGuid, sceneType } = selected.layerIdObj;
  const old = findScreenLogoLayer(layers, screenGuid, sceneType);
  const isLocked = selected.isLock === OnOff.on;
  // The scene comes first, then the lock of the selected layer, then the bar on deleting the old
  // logo. A region without a logo has nothing to delete, so the last step finds nothing.
  return findLayerSceneBar(selected) ?? (isLocked ? 'layer-edit-locked' : old && findDeletionBar(old));
}

/**
 * Ids are compared only within the list of their own kind, so picture 3 is not taken for screen 3.
 * A crop is searched among the crops of all interfaces: crop 5 needs a cropId of 5, and an
 * interfaceId of 5 does not count. An empty list means that the source is gone.
 */
function isSourceThere({ sn, sourceId, sourceType }: OnDevice<SourceReference>): boolean {
  if (isScreenSource(sourceType)) return readDeviceScreenList(sn).some(({ screenId }) => screenId === sourceId);
  if (isPictureSourceType(sourceType)) {
    return readDevicePictureList(sn).some(({ pictureId }) => pictureId === sourceId);
  }
  return readDeviceInterfaceList(sn).some(({ interfaceId, crops }) =>
    sourceType === LayerSourceType.crop ? crops?.some(({ cropId }) => cropId === sourceId) : interfaceId === sourceId,
  );
}
