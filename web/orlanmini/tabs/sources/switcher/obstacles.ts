// Finds out why something of the switcher cannot be changed here now. Every view of the tab asks these rules, which
// give the id of the message that says it.
import { findObstacle } from '../../../../veskos/device/capabilities/obstacles';
import {
  type DrivenScreen,
  getFixedMode,
  getFixedPlace,
  getFixedSize,
} from '../../../../veskos/device/layerRules/fixedLayers';
import { DeviceOnlineState, DeviceWorkMode } from '../../../../veskos/foundation/enums/device';
import { RegionFlag } from '../../../../veskos/foundation/enums/deviceData';
import { OnOff, ScreenType } from '../../../../veskos/foundation/enums/screen';
import type { DeviceRecord } from '../../../../veskos/foundation/types/device';
import type { LayerRecord } from '../../../../veskos/foundation/types/layer';
import type { DeviceScreenInfo } from '../../../../veskos/foundation/types/screen';
import type { PageMessageId } from '../../../messages/lookup';
import { type SwitcherState, useSwitcherStore } from './switcherStore';

type Obstacle = PageMessageId | undefined;

/**
 * Why the switcher takes no changes. The console's table says that, because a switcher has the console's numbers for its
 * states, unlike a small desk.
 */
export const findSwitcherObstacle = (device: DeviceRecord | undefined): Obstacle =>
  findObstacle('edit', [device ?? { online: DeviceOnlineState.offline }])?.reasonId;

export const hasPreview = (
  screen: DeviceScreenInfo | undefined,
  { device }: Pick<SwitcherState, 'device'> = useSwitcherStore.getState(),
): boolean => device?.mode?.workMode === DeviceWorkMode.switch && screen?.screenIdObj.type !== ScreenType.MVR;

/** Why no layer of a screen can be changed on this page, which never changes what is on air. */
export function findScreenObstacle(
  screen: DeviceScreenInfo | undefined,
  state: Pick<SwitcherState, 'device'> = useSwitcherStore.getState(),
): Obstacle {
  if ((screen?.snList.length ?? 0) > 1) return 'mini-sources-spread-out';
  return hasPreview(screen, state) ? undefined : 'mini-sources-no-preview';
}

const findScreen = ({ layerIdObj }: LayerRecord) =>
  useSwitcherStore.getState().screens.find(({ guid }) => guid === layerIdObj.screenGuid);

/** Why nothing of a layer can be changed. */
export function findLayerObstacle(layer: LayerRecord): Obstacle {
  const { device } = useSwitcherStore.getState();
  if (layer.layerIdObj.sceneType !== RegionFlag.PVW) return 'mini-sources-on-air';
  const screen = findScreen(layer);
  // On an LED wall a layer can be changed while it is frozen, as in the console.
  const isHeld = layer.general.isFreeze === OnOff.on && screen?.screenIdObj.type !== ScreenType.LED;
  return (
    findSwitcherObstacle(device) ??
    findScreenObstacle(screen) ??
    (layer.isLock === OnOff.on ? 'mini-sources-layer-locked' : undefined) ??
    (isHeld ? 'mini-sources-layer-frozen' : undefined)
  );
}

const toDrivenScreen = (screen: DeviceScreenInfo, device: DeviceRecord | undefined): DrivenScreen => ({
  type: screen.type,
  deviceList: [{ workMode: device?.mode?.workMode, screenInfo: screen }],
});

function findFixed(layer: LayerRecord, find: typeof getFixedPlace): Obstacle {
  const { device, description } = useSwitcherStore.getState();
  const screen = findScreen(layer);
  return findLayerObstacle(layer) ?? find(layer, screen && toDrivenScreen(screen, device), description);
}

/** Why a layer cannot be moved. */
export const findMoveObstacle = (layer: LayerRecord) => findFixed(layer, getFixedPlace);

/** Why a layer cannot get another size. */
export const findResizeObstacle = (layer: LayerRecord) => findFixed(layer, getFixedSize);

/** Why nothing can be changed of how a layer looks. */
export const findLookObstacle = (layer: LayerRecord) => findFixed(layer, (_, screen) => getFixedMode(screen));
