// A bar is an obstacle to a request about layers: the message that says why the request cannot be made. An edit looks
// for bars just before it sends, since it may have waited in the edit queue.

import { isBackgroundLayer, type LayerOnScreen } from '../../device/layerRules/layerLookup';
import { isSelectedLayersCommandAllowed } from '../../device/layerRules/programmeGuard';
import { findDeviceObstacle, isAway } from '../../device/settings/deviceRules';
import { LayerResourceDisplayState } from '../../foundation/enums/deviceData';
import { OnOff, ScreenType } from '../../foundation/enums/screen';
import type { MessageId } from '../../foundation/messages/lookup';
import type { OnDevice } from '../../foundation/types/deviceKey';
import type { ActivatedScreen, ScreenRecord } from '../../foundation/types/screenRecord';
import type { EditorLayer } from '../editorTypes';
import { findEditorScreen } from './findEditorScreen';

export type LayerBarFinder = (layer: EditorLayer) => MessageId | undefined;

const when = (holds: unknown, id: MessageId) => (holds ? id : undefined);

/** Why a screen takes no edit at all. */
export const findDeviceBar = (screen: ScreenRecord | undefined): MessageId | undefined =>
  findDeviceObstacle('edit', ...(screen?.snList ?? []));

export function findSceneBar({ guid, sceneType }: ActivatedScreen): MessageId | undefined {
  const screen = findEditorScreen(guid);
  if (!screen) return 'editor-please-select-the-screen-first';
  const place = { layerIdObj: { screenGuid: guid, sceneType } };
  return (
    findDeviceBar(screen) ??
    when(screen.type === ScreenType.LED && !screen.canvasInfoList?.length, 'layer-edit-no-outputs') ??
    // A multiviewer is never on air: it shows the show to the crew alone.
    when(screen.type !== ScreenType.MVR && !isSelectedLayersCommandAllowed([place], [screen]), 'layer-edit-on-air')
  );
}

/** Finds a bar that lies in the layer's screen or device, whatever the layer itself is like. */
export const findLayerSceneBar = ({ sn, layerIdObj: { screenGuid, sceneType } }: OnDevice<LayerOnScreen>) =>
  findSceneBar({ guid: screenGuid, sceneType }) ?? findDeviceObstacle('edit', sn);

const isOnWall = ({ layerIdObj }: EditorLayer) => findEditorScreen(layerIdObj.screenGuid)?.type === ScreenType.LED;

/**
 * Finds what bars the deletion of a layer. A layer that lacks resources or outputs can still be deleted, because that
 * is how room is made.
 */
export const findDeletionBar: LayerBarFinder = (layer) =>
  findLayerSceneBar(layer) ??
  when(layer.isLock === OnOff.on, 'layer-edit-locked') ??
  // On an LED wall a layer can be changed while it is frozen.
  when(layer.general.isFreeze === OnOff.on && !isOnWall(layer), 'layer-edit-frozen');

/**
 * Lists the layers that a deletion is for: those of the devices that can be reached, or all when there are none. What is
 * on air there can then be taken off, and the canvas says of a device that is away that it may show something else.
 */
export function listReached<Layer extends { sn: string }>(layers: readonly Layer[]): readonly Layer[] {
  const reached = layers.filter((layer) => !isAway(layer));
  return reached.length > 0 ? reached : layers;
}

export const findLayerBar: LayerBarFinder = (layer) => findDeletionBar(layer) ?? findShowingBar(layer);

/** Finds the other bars of a layer that may be frozen. */
export const findBarOfMoving: LayerBarFinder = (layer) =>
  findLayerBar({ ...layer, general: { ...layer.general, isFreeze: OnOff.off } });

/**
 * Finds the other bars of a background that may be off, as for switching it or giving it another picture. One that
 * lacks resources can be switched off, and may get by with the other picture.
 */
export const findBarOfBackground: LayerBarFinder = (layer) => {
  if (!isBackgroundLayer(layer)) return findLayerBar(layer);
  const general = { ...layer.general, resource: LayerResourceDisplayState.haveResource };
  return findLayerBar({ ...layer, general, enable: OnOff.on });
};

function findShowingBar(layer: EditorLayer): MessageId | undefined {
  if (isOnWall(layer)) return undefined;
  const { sn, layerIdObj, general, enable } = layer;
  const outputs = findEditorScreen(layerIdObj.screenGuid)?.mosaic.outputs ?? [];
  // The first device of a screen passes its background on to the others, so that need not have outputs itself.
  const isOutput = outputs.some((output) => output.sn === sn || isBackgroundLayer(layer));
  return (
    when(!isOutput, 'layer-edit-no-outputs') ??
    when(general.resource !== LayerResourceDisplayState.haveResource, 'layer-no-resource') ??
    when(isBackgroundLayer({ layerIdObj }) && enable === OnOff.off, 'layer-edit-background-off')
  );
}
