// Gives the places of the selected layers in the numbers that the operator sees, by the rules of the console.
import type { Rectangle } from '../../../../common/geometry/shapes';
import { isLayerRoamSupported } from '../../../../veskos/device/capabilities/layerFeatures';
import { getAspectRatioValue } from '../../../../veskos/device/geometry/aspectRatio';
import {
  buildLayerWindowChange,
  type FormLayer,
  type FormScreen,
  getLayerPositionFields,
  toPixelRatio,
  toShownWindow,
} from '../../../../veskos/device/geometry/positionFields';
import { toPhysicalSize } from '../../../../veskos/device/screenRules/screenRecords';
import { getLayerSourceSize } from '../../../../veskos/device/sources/sourceSize';
import { AspectLock } from '../../../../veskos/foundation/enums/layer';
import { LayerSourceType } from '../../../../veskos/foundation/enums/source';
import type { LayerRecord } from '../../../../veskos/foundation/types/layer';
import type { DeviceScreenInfo } from '../../../../veskos/foundation/types/screen';
import type { InitialPlace, PlaceKey } from '../../../attributes/place/layerPlace';
import { type SwitcherState, useSwitcherStore } from '../switcher/switcherStore';

type Lists = Pick<SwitcherState, 'device' | 'description' | 'interfaces' | 'screens'>;

export const toFormScreen = (screen: DeviceScreenInfo): FormScreen => ({
  mosaic: screen.mosaic,
  physicalSize: toPhysicalSize(screen.physicalSize, screen.mosaic.window),
});

/** Gives the ratio of width to height that the layer has or keeps, in the units of the screen. */
export function getShownRatio(layer: LayerRecord, screen: FormScreen, { interfaces, screens }: Lists): number {
  const { width, height } = toShownWindow(layer.window, screen);
  const size = getLayerSourceSize(layer, {
    readInputs: () => interfaces,
    readScreens: () => screens,
    // There are no pictures to read, since backgrounds and logos keep their shape here.
    readPictures: () => [],
  });
  return getAspectRatioValue(layer.aspectRatio.aspectRatio, width, height, size.sourceWidth, size.sourceHeight);
}

export const isRatioLocked = ({ aspectRatio }: LayerRecord) => aspectRatio.locked === AspectLock.lock;

/** Gives the ratio of width to height, in pixels, that the layer keeps. Nothing when it may take any shape. */
export function findLockedPixelRatio(layer: LayerRecord, lists: Lists): number | undefined {
  const screen = lists.screens.find(({ guid }) => guid === layer.layerIdObj.screenGuid);
  if (!screen || !isRatioLocked(layer)) return undefined;
  const form = toFormScreen(screen);
  return toPixelRatio(getShownRatio(layer, form, lists), form);
}

function toFormLayer(layer: LayerRecord, screen: FormScreen, lists: Lists): FormLayer {
  const { layerId, window, layerIdObj, source } = layer;
  return {
    sn: lists.device?.sn ?? '',
    layerId,
    window,
    mayLeaveScreen: isLayerRoamSupported(lists.description, layerIdObj.type),
    leastSide: source.general.sourceType === LayerSourceType.pictureOSD ? 1 : undefined,
    lockedRatio: isRatioLocked(layer) ? getShownRatio(layer, screen, lists) : undefined,
  };
}

export const toFormLayers = (layers: readonly LayerRecord[], screen: FormScreen, lists = useSwitcherStore.getState()) =>
  layers.map((layer) => toFormLayer(layer, screen, lists));

export const readPlace = (layers: readonly FormLayer[], screen: FormScreen): InitialPlace =>
  getLayerPositionFields(layers, screen);

const CHANGED_SIDES: Readonly<Record<PlaceKey, readonly PlaceKey[]>> = {
  x: ['x'],
  y: ['y'],
  width: ['width', 'height'],
  height: ['width', 'height'],
};

/**
 * Makes the change that sets one field. It starts from the layers as they were at the beginning of the gesture, since a
 * locked ratio would suffer from being rounded with every step. What it does not set is left alone, because another
 * hand may be changing it.
 */
export function placeAt(before: readonly FormLayer[], screen: FormScreen, key: PlaceKey, value: number) {
  const placed = new Map(
    buildLayerWindowChange(before, screen, key, value).map(({ layerId, window }) => [layerId, window]),
  );
  const isLocked = new Map(before.map(({ layerId, lockedRatio }) => [layerId, lockedRatio !== undefined]));
  return (window: Rectangle, { layerId }: Pick<LayerRecord, 'layerId'>): Rectangle => {
    const next = placed.get(layerId);
    const sides = isLocked.get(layerId) ? CHANGED_SIDES[key] : [key];
    return next ? { ...window, ...Object.fromEntries(sides.map((side) => [side, next[side]])) } : window;
  };
}
