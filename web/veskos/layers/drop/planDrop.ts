import { isPointInRect } from '../../../common/geometry/rectangles';
import type { Point, Rectangle } from '../../../common/geometry/shapes';
import { readScreenSourceTypes, screenPgmSourceCode } from '../../device/capabilities/screenFeatures';
import { deviceManager } from '../../device/core/DeviceManager';
import { formatAuxMessage } from '../../device/featureFiles/auxNames';
import { getCoveredOutputs } from '../../device/geometry/outputGeometry';
import { getScreenLayers } from '../../device/layerRules/layerLookup';
import { buildLayerAddParam, type LayerAddParam } from '../../device/placement/newLayerEntry';
import { getTemplateCells } from '../../device/placement/templateCells';
import { isSameLayerSource } from '../../device/sources/layerSource';
import { listScreensShownIn } from '../../device/sources/screenRing';
import type { SourceItem } from '../../device/sources/sourceItems';
import { layerSourceMatches } from '../../device/sources/sourceKeying';
import { LayerTypeBit } from '../../foundation/enums/deviceData';
import { OnOff, ScreenType } from '../../foundation/enums/screen';
import { LayerSourceType } from '../../foundation/enums/source';
import { formatMessage, type MessageId } from '../../foundation/messages/lookup';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import {
  readDeviceBaseInfo,
  readDeviceInterfaceList,
  readDeviceLayerList,
  readDeviceScreenList,
  readDeviceXml,
} from '../../foundation/stores/readDeviceSections';
import type { DeviceKey, OnDevice } from '../../foundation/types/deviceKey';
import type { SourceReference } from '../../foundation/types/layer';
import type { ActivatedScreen, ScreenRecord } from '../../foundation/types/screenRecord';
import { allowsBorder } from '../attributes/layerFeatureSupport';
import type { EditorLayer } from '../editorTypes';
import { useEditorStore } from '../layerEditorStore';
import { findScreenLayout } from '../layouts/layoutLibrary';
import { findLayerSceneBar } from '../lookups/editBars';
import { findEditHold, findLayerObstacle } from '../lookups/editLock';
import { findEditorScreen } from '../lookups/findEditorScreen';
import { getSourceChangeLimitText } from '../lookups/sourceChangeLimit';

export interface DropPlace extends ActivatedScreen {
  /** In the coordinates of layer windows. */
  point: Point;
  /** The front layer at this point. */
  layer?: DeviceKey;
}

/** What a drop changes. It makes a new layer, or gives another source to a layer that is there. */
export type DropChange = { source: SourceItem; screen: ScreenRecord; sceneType: DropPlace['sceneType'] } & (
  | { kind: 'create'; entry: LayerAddParam }
  | { kind: 'source'; layer: EditorLayer }
);

/**
 * What a drop would do: a change, or a refusal in the operator's language. `window` is that of the new layer or of the
 * layer under the pointer.
 */
export type DropPlan =
  | { window: Rectangle; change: DropChange; refusal?: undefined }
  | { window?: Rectangle; change?: undefined; refusal: string };

type ChosenSource = OnDevice<SourceReference>;

const VIDEO_LAYER_TYPES: readonly LayerTypeBit[] = [LayerTypeBit.normal, LayerTypeBit.aux, LayerTypeBit.fill];

const say = (id: MessageId | undefined) => id && formatMessage({ id });

const sayWhosePlace = (sn: string) =>
  formatMessage({ id: 'source-drop-foreign-place' }, { deviceName: readDeviceBaseInfo(sn)?.deviceName ?? sn });

/**
 * Works out what a drop would do now, as far as the page can tell. Only the device knows whether the resources suffice.
 */
export function planDrop(source: SourceItem, place: DropPlace): DropPlan {
  const { guid, sceneType } = place;
  const screen = findEditorScreen(guid);
  if (!screen) return { refusal: formatMessage({ id: 'editor-please-select-the-screen-first' }) };

  const layer = findLayerToReplace(source, place);
  if (layer) {
    const { window } = layer;
    const refusal = findReplaceRefusal(source, screen, layer);
    return refusal ? { window, refusal } : { window, change: { kind: 'source', source, screen, sceneType, layer } };
  }

  const entry = buildLayerAddParam({
    source,
    description: readDeviceXml(source.sn),
    screen,
    sceneType,
    point: place.point,
    cell: findCell(screen, place.point),
    namePrefix: `${formatMessage({ id: 'create-layer-name-prefix' })} `,
  });
  if (!entry) return { refusal: sayWhosePlace(screen.sn) };
  const { window } = entry;
  const refusal =
    say(findPlaceObstacle(source.sn, place) ?? findSourceObstacle(source, screen)) ??
    findWindowRefusal(source.sn, screen, place.point, window);
  return refusal ? { window, refusal } : { window, change: { kind: 'create', source, screen, sceneType, entry } };
}

/**
 * Finds the layer whose source a drop replaces. The drop passes through layers that cannot show the source: logos,
 * texts and the layers of other devices. A picture across two devices consists of two layers in one place.
 */
function findLayerToReplace({ sn }: SourceItem, { guid, sceneType, point, layer: front }: DropPlace) {
  if (!front) return undefined;
  const isFront = (layer: EditorLayer) => layer.sn === front.sn && layer.layerId === front.id;
  return getScreenLayers(guid, useEditorStore.getState().layerList, [sceneType])
    .filter(({ enable, layerIdObj }) => enable !== OnOff.off && VIDEO_LAYER_TYPES.includes(layerIdObj.type))
    .filter((layer) => layer.sn === sn && (isFront(layer) || isPointInRect(point, layer.window)))
    .sort((a, b) => Number(isFront(b)) - Number(isFront(a)) || b.zorder - a.zorder)[0];
}

function findReplaceRefusal(source: SourceItem, screen: ScreenRecord, layer: EditorLayer): string | undefined {
  const { sn } = source;
  const obstacle = findLayerObstacle(layer) ?? findSourceObstacle(source, screen);
  if (obstacle) return say(obstacle);

  const asked = { general: source };
  if (isSameLayerSource({ sn, layerId: layer.layerId, source: asked }, [layer], true)) return say('source-drop-same');
  if (layer.border.enable === OnOff.on && !allowsBorder(layer, source.sourceType))
    return getSourceChangeLimitText(layer);
  return say(findShapeObstacle(source, layer.cutFill));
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
  const isScreen = sourceType === LayerSourceType.PGM;
  const shown = isScreen ? readDeviceScreenList(sn).find(({ screenId }) => screenId === sourceId) : undefined;
  if (shown?.guid === screen.guid) return 'source-drop-itself';
  const inSource = shown ? listScreensShownIn(shown.guid, readDeviceScreenList(sn), readDeviceLayerList(sn)) : [];
  if (inSource.includes(screen.guid)) return 'source-drop-ring';
  const offered = readScreenSourceTypes(readDeviceXml(sn), screen.screenIdObj.type);
  const code = shown ? screenPgmSourceCode(sourceType, shown.screenIdObj.type) : sourceType;
  return offered.length > 0 && !offered.includes(code) ? 'source-drop-unsupported' : undefined;
}

/**
 * Finds the reason why a new layer cannot have this window. A device shows its layers on its own outputs only, so on
 * those of another device the layer would be drawn but never seen.
 */
function findWindowRefusal(sn: string, screen: ScreenRecord, point: Point, window: Rectangle): string | undefined {
  const { screenIdObj, mosaic } = screen;
  if (screenIdObj.type === ScreenType.LED) return undefined;
  if (mosaic.outputs.length === 0) return say('layer-create-warning-msg');
  if (screenIdObj.type === ScreenType.AUX && !isPointInRect(window, mosaic.window)) {
    return formatAuxMessage(formatMessage, 'aux-layer-not-in-screen', {}, readDeviceBaseInfo(sn)?.modelId);
  }
  const outputsAt = [{ ...point, width: 1, height: 1 }, window].map((area) => getCoveredOutputs(area, mosaic.outputs));
  const meant = outputsAt.find((outputs) => outputs.length > 0) ?? mosaic.outputs;
  const isOwn = meant.some((output) => output.sn === sn);
  return isOwn ? undefined : sayWhosePlace(meant[0]?.sn ?? screen.sn);
}

function findCell(screen: ScreenRecord, point: Point): Rectangle | undefined {
  const layout = findScreenLayout(screen);
  if (!layout) return undefined;
  const { joined, plain } = getTemplateCells(layout, screen.mosaic.window);
  // A point on the line between two cells belongs to the one that begins there.
  const cell = [...joined, ...plain].find((rect) => isPointInRect({ x: point.x + 0.5, y: point.y + 0.5 }, rect));
  return cell && { x: cell.x, y: cell.y, width: cell.width, height: cell.height };
}
