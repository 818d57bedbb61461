import { isPointInRect } from '../../../common/geometry/rectangles';
import type { Point, Rectangle } from '../../../common/geometry/shapes';
import { readScreenSourceTypes, screenPgmSourceCode } from '../../device/capabilities/screenFeatures';
import { deviceManager } from '../../device/core/DeviceManager';
import { formatAuxMessage } from '../../device/featureFiles/auxNames';
import { getCoveredOutputs } from '../../device/geometry/outputGeometry';
import {
  findScreenLogoLayer,
  getScreenLayers,
  isBackgroundLayer,
  isVideoLayer,
} from '../../device/layerRules/layerLookup';
import { buildLayerAddParam, type LayerAddParam } from '../../device/placement/newLayerEntry';
import { isSameLayerSource } from '../../device/sources/layerSource';
import { closesScreenRing } from '../../device/sources/screenRing';
import type { SourceItem } from '../../device/sources/sourceItems';
import { layerSourceMatches } from '../../device/sources/sourceKeying';
import { getLayerTypeForSource, isScreenSource, usesPicturePrefix } from '../../device/sources/sourceKinds';
import { LayerTypeBit } from '../../foundation/enums/deviceData';
import { OnOff, ScreenType } from '../../foundation/enums/screen';
import { LayerSourceType } from '../../foundation/enums/source';
import { formatMessage, type MessageId } from '../../foundation/messages/lookup';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import {
  readDeviceBaseInfo,
  readDeviceInterfaceList,
  readDeviceLiveBkgSourceList,
  readDeviceScreenList,
  readDeviceXml,
} from '../../foundation/stores/readDeviceSections';
import type { DeviceKey, OnDevice } from '../../foundation/types/deviceKey';
import type { SourceReference } from '../../foundation/types/layer';
import type { ActivatedScreen, ScreenRecord } from '../../foundation/types/screenRecord';
import { allowsBorder } from '../attributes/layerFeatureSupport';
import type { EditorLayer } from '../editorTypes';
import { fitLiveBkgLayerToScreen } from '../fitLiveBkgLayerToScreen';
import { useEditorStore } from '../layerEditorStore';
import { hasInterlacedLiveBkgSource } from '../liveBkg/interlacedLiveBkgs';
import { findBarOfBackground, findLayerSceneBar } from '../lookups/editBars';
import { findEditHold } from '../lookups/editLock';
import { findEditorScreen } from '../lookups/findEditorScreen';
import { getSourceChangeLimitText } from '../lookups/sourceChangeLimit';
import { findReplaceFlaw, placeMvrWindow } from '../multiviewer/dropRules';
import { findWindowFlaw } from '../multiviewer/windowRules';
import { readScreenLayers } from '../screenLayers';
import { findLayoutCell } from './findLayoutCell';
import { isBkgDropUnsupported } from './isBkgDropUnsupported';

export interface DropPlace extends ActivatedScreen {
  /** The place of the drop, in the coordinates of layer windows. */
  point: Point;
  /** The front layer at this point. */
  layer?: DeviceKey;
}

/** What a drop changes. It makes a new layer, or gives another source to a layer that is there. */
export type DropChange = {
  source: SourceItem;
  screen: ScreenRecord;
  sceneType: DropPlace['sceneType'];
} /** A new logo replaces that of another device in the same region. */ & (
  | { kind: 'create'; entry: LayerAddParam; replaces?: EditorLayer }
  /**
   * Another source for a layer that is there. A logo gets the size of its new picture, and a background is switched on.
   */
  | { kind: 'source'; layer: EditorLayer; newWindow?: Rectangle }
);

/**
 * What a drop would do: a change, or a refusal in the operator's language. `window` is that of the new layer or of the
 * layer under the pointer.
 */
export type DropPlan =
  | { window: Rectangle; change: DropChange; refusal?: undefined }
  | { window?: Rectangle; change?: undefined; refusal: string };

type ChosenSource = OnDevice<SourceReference>;

const say = (id: MessageId | undefined) => id && formatMessage({ id });

export const sayWhosePlace = (sn: string) =>
  formatMessage({ id: 'source-drop-foreign-place' }, { deviceName: readDeviceBaseInfo(sn)?.deviceName ?? sn });

/**
 * Works out what a drop would do now, as far as the page can tell. Only the device knows whether the resources suffice.
 */
export function planDrop(source: SourceItem, place: DropPlace): DropPlan {
  const { guid, sceneType } = place;
  const screen = findEditorScreen(guid);
  if (!screen) return { refusal: formatMessage({ id: 'editor-please-select-the-screen-first' }) };

  const type = getLayerTypeForSource({ screenType: screen.type, ...source });
  const layer = findLayerToReplace(source, type, place);
  if (type === LayerTypeBit.bkg ? !layer : isBkgDropUnsupported(source)) {
    return { refusal: formatMessage({ id: 'source-drop-unsupported' }) };
  }
  if (layer && type !== LayerTypeBit.logo) {
    const { window } = fitLiveBkgLayerToScreen(layer, guid, source.sourceType);
    const refusal = findReplaceRefusal(source, screen, layer);
    return refusal ? { window, refusal } : { window, change: { kind: 'source', source, screen, sceneType, layer } };
  }

  const prefixId = usesPicturePrefix(source.sourceType, type) ? 'picture-prefix' : 'create-layer-name-prefix';
  const entry = buildLayerAddParam({
    source,
    description: readDeviceXml(source.sn),
    screen,
    sceneType,
    point: place.point,
    cell:
      type === LayerTypeBit.mvr
        ? placeMvrWindow(source, screen, place.point)
        : findLayoutCell(source.sn, screen, place.point),
    namePrefix: `${formatMessage({ id: prefixId })} `,
  });
  if (!entry) return { refusal: sayWhosePlace(screen.sn) };
  const { window } = entry;
  const refusal =
    (layer && findReplaceRefusal(source, screen, layer)) ??
    say(findPlaceObstacle(source.sn, place) ?? findSourceObstacle(source, screen)) ??
    findWindowRefusal(source.sn, screen, place.point, window);
  if (refusal) return { window, refusal };
  const change = { source, screen, sceneType };
  return layer?.sn === source.sn
    ? { window, change: { ...change, kind: 'source', layer, newWindow: window } }
    : { window, change: { ...change, kind: 'create', entry, replaces: layer } };
}

/**
 * Finds the layer whose source a drop replaces. A region has one background on each of its devices, and one logo. Apart
 * from these, the drop passes through layers that cannot show the source: logos, texts and the layers of other devices.
 * A picture across two devices consists of two layers in one place. Over a locked layer, such as one that fills the screen, a
 * new one is meant.
 */
function findLayerToReplace({ sn }: SourceItem, type: LayerTypeBit, place: DropPlace): EditorLayer | undefined {
  const { guid, sceneType, point, layer: front } = place;
  const { layerList } = useEditorStore.getState();
  const ofRegion = getScreenLayers(guid, layerList, [sceneType]);
  if (type === LayerTypeBit.bkg) return ofRegion.find((layer) => layer.sn === sn && isBackgroundLayer(layer));
  if (type === LayerTypeBit.logo) return findScreenLogoLayer(layerList, guid, sceneType);
  if (!front) return undefined;
  const isFront = (layer: EditorLayer) => layer.sn === front.sn && layer.layerId === front.id;
  const [hit] = ofRegion
    .filter(({ enable, layerIdObj }) => enable !== OnOff.off && isVideoLayer({ layerIdObj }))
    .filter((layer) => layer.sn === sn && (isFront(layer) || isPointInRect(point, layer.window)))
    .sort((a, b) => Number(isFront(b)) - Number(isFront(a)) || b.zorder - a.zorder);
  return hit?.isLock === OnOff.on ? undefined : hit;
}

/**
 * Finds the reason why a layer cannot have this source. A layer that has it already is refused too, unless the edits
 * before may still change that.
 */
export function findReplaceRefusal(
  source: ChosenSource,
  screen: ScreenRecord,
  layer: EditorLayer,
  mayBeSame = false,
): string | undefined {
  const { sn } = source;
  const obstacle =
    findEditHold(layer.layerIdObj.screenGuid) ?? findBarOfBackground(layer) ?? findSourceObstacle(source, screen);
  if (obstacle) return say(obstacle);

  const asked = { general: source };
  const isOff = layer.enable === OnOff.off;
  if (!mayBeSame && !isOff && isSameLayerSource({ sn, layerId: layer.layerId, source: asked }, [layer], true))
    return say('source-drop-same');
  if (layer.border.enable === OnOff.on && !allowsBorder(layer, source.sourceType))
    return getSourceChangeLimitText(layer);
  return say(findReplaceFlaw(source, layer) ?? findShapeObstacle(source, layer.cutFill));
}

/** Finds the reason why a layer with these settings of cut and fill cannot have this source. */
export function findShapeObstacle({ sn, ...general }: ChosenSource, cutFill: { enable: OnOff } | undefined) {
  const backups = deviceManager.getDeviceStoreByKey(sn, DeviceStoreKey.sourceBackup);
  const isKeyed = () => layerSourceMatches({ general }, readDeviceInterfaceList(sn), backups);
  return cutFill?.enable === OnOff.on && isKeyed() ? 'backup-cut-fill-for-source-tip' : undefined;
}

const findPlaceObstacle = (sn: string, { guid, sceneType }: DropPlace) =>
  findEditHold(guid) ?? findLayerSceneBar({ sn, layerIdObj: { screenGuid: guid, sceneType } });

/**
 * Finds the reason why a screen cannot show this source. If the device's description lists no sources for the screen,
 * the device itself will judge.
 */
export function findSourceObstacle(
  { sn, sourceType, sourceId }: ChosenSource,
  screen: ScreenRecord,
): MessageId | undefined {
  if (sourceType === LayerSourceType.liveBKG) {
    const item = readDeviceLiveBkgSourceList(sn).find(({ id }) => id === sourceId);
    // Each live background belongs to one screen.
    if (item?.screenGuid !== screen.guid) return 'source-drop-unsupported';
    if (hasInterlacedLiveBkgSource(item, sn)) return 'livebkg-interlaced-not-supported';
  }
  const shown = isScreenSource(sourceType)
    ? readDeviceScreenList(sn).find(({ screenId }) => screenId === sourceId)
    : undefined;
  if (shown?.guid === screen.guid) return 'source-drop-itself';
  if (closesScreenRing({ sn, sourceType, sourceId }, screen.guid)) return 'source-drop-ring';
  const offered = readScreenSourceTypes(readDeviceXml(sn), screen.type);
  const code = shown ? screenPgmSourceCode(sourceType, shown.screenIdObj.type) : sourceType;
  return offered.length > 0 && !offered.includes(code) ? 'source-drop-unsupported' : undefined;
}

/**
 * Finds the reason why a new layer cannot have this window. A device shows its layers on its own outputs only, so on
 * those of another device the layer would be drawn but never seen.
 */
function findWindowRefusal(sn: string, screen: ScreenRecord, point: Point, window: Rectangle): string | undefined {
  const { type, mosaic } = screen;
  if (type === ScreenType.LED) return undefined;
  if (mosaic.outputs.length === 0) return say('layer-create-warning-msg');
  if (type === ScreenType.MVR) {
    const others = readScreenLayers(screen.guid).map((layer) => layer.window);
    return say(findWindowFlaw(window, mosaic.window, others));
  }
  if (type === ScreenType.AUX && !isPointInRect(window, mosaic.window)) {
    return formatAuxMessage(formatMessage, 'aux-layer-not-in-screen', readDeviceBaseInfo(sn)?.modelId);
  }
  const outputsAt = [{ ...point, width: 1, height: 1 }, window].map((area) => getCoveredOutputs(area, mosaic.outputs));
  const meant = outputsAt.find((outputs) => outputs.length > 0) ?? mosaic.outputs;
  const isOwn = meant.some((output) => output.sn === sn);
  return isOwn ? undefined : sayWhosePlace(meant[0]?.sn ?? screen.sn);
}
