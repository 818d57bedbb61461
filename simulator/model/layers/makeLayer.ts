/*
 * Builds a new layer record from a screen, a region and a number. Region and number go into the
 * layer id, the screen supplies the window, the guid and the kind of screen, and the rest starts
 * from fixed defaults. Nothing is added to a device here: serial, stacking place and source start
 * at 0 or empty, and the caller has to fill them in and put the record in a list.
 */
import { RATIO_SCALE } from '../../../web/veskos/api/contract/fields';
import {
  ConnectorCapacity,
  LayerResourceDisplayState,
  LayerTypeBit,
  type RegionFlag,
} from '../../../web/veskos/foundation/enums/deviceData';
import {
  AspectLock,
  AttachScreenType,
  LayerAspectRatio,
  LayerBorderType,
  LayerCopyType,
  LayerScaleMode,
} from '../../../web/veskos/foundation/enums/layer';
import { OnOff, ScreenType } from '../../../web/veskos/foundation/enums/screen';
import { LayerSourceType } from '../../../web/veskos/foundation/enums/source';
import type { LayerRecord } from '../../../web/veskos/foundation/types/layer';
import type { DeviceScreenInfo } from '../../../web/veskos/foundation/types/screen';
import { factoryCutout } from '../interfaces/factorySettings';
import { snapshot } from '../transact';
import { composeLayerId } from './layerIds';

const { off, on } = OnOff;
const BLACK = { R: 0, G: 0, B: 0 };
const WHITE = { R: 255, G: 255, B: 255 };
/**
 * Contrast and brightness both start from this one object.
 */
const NEUTRAL = { R: 50, G: 50, B: 50, coefficient: 50 };
/**
 * Both source references of a new layer start from this one; the general reference spreads it and
 * adds an empty name.
 */
export const NO_SOURCE = { sourceId: 0, sourceType: LayerSourceType.empty };

/**
 * Screen types without an entry fall back to the normal type in makeLayer. An AUX screen gives
 * aux, while an LED screen gives normal and is told apart by attachScreenType alone.
 */
const LAYER_TYPES: Partial<Record<ScreenType, LayerTypeBit>> = {
  [ScreenType.AUX]: LayerTypeBit.aux,
  [ScreenType.MVR]: LayerTypeBit.mvr,
};

/** Makes a whole record that is in no list yet: without a source, over the whole screen, with no effect switched on. */
export function makeLayer(
  screen: DeviceScreenInfo,
  region: RegionFlag,
  number: number,
  type = LAYER_TYPES[screen.screenIdObj.type] ?? LayerTypeBit.normal,
): LayerRecord {
  // The literal points at objects that are held elsewhere too: NEUTRAL twice, NO_SOURCE and the
  // window of the screen. Layer records are changed in place later on, so the literal goes through
  // snapshot instead of being handed out with these references.
  return snapshot<LayerRecord>({
    layerId: composeLayerId(screen.screenId, region, number),
    layerIdObj: {
      id: number,
      type,
      sceneType: region,
      screenGuid: screen.guid,
      attachScreenId: screen.screenId,
      attachScreenType: screen.screenIdObj.type === ScreenType.LED ? AttachScreenType.LED : AttachScreenType.LCD,
    },
    serial: 0,
    zorder: 0,
    enable: on,
    isLock: off,
    window: screen.mosaic.window,
    aspectRatio: { aspectRatio: LayerAspectRatio.OriginalRatio, locked: AspectLock.unlock },
    scale: { mode: LayerScaleMode.custom },
    source: { general: { ...NO_SOURCE, sourceName: '' }, primary: NO_SOURCE },
    general: {
      name: '',
      flipType: LayerCopyType.normal,
      isFreeze: off,
      isInverse: off,
      isMonochrome: off,
      resource: LayerResourceDisplayState.haveResource,
      capacity: ConnectorCapacity.SL,
      interfaces: [],
    },
    crop: { enable: off, xRatio: 0, yRatio: 0, widthRatio: RATIO_SCALE, heightRatio: RATIO_SCALE },
    mask: {
      enable: off,
      top: 0,
      buttom: 0,
      left: 0,
      right: 0,
      topRatio: 0,
      buttomRatio: 0,
      leftRatio: 0,
      rightRatio: 0,
    },
    border: { enable: off, type: LayerBorderType.HARD_INNER, color: WHITE, size: { hWidth: 4, vWidth: 4 } },
    shadow: {
      general: { enable: off, feather: 10 },
      window: { x: 5, y: 5, width: 100, height: 100 },
      color: { ...BLACK, opacity: 50 },
    },
    imageQuality: { contrast: NEUTRAL, brightness: NEUTRAL, saturation: 50, hue: 0 },
    opacity: 100,
    threeD: { enable: off },
    keyFrame: { enable: off, speedType: 0, startTime: 0, animationTime: 1000 },
    cutout: factoryCutout(),
    cutId: 0,
    fillId: 0,
    cutFill: {
      enable: off,
      relative: { x: 0, y: 0, width: 100, height: 100 },
      curve: { start: { x: 0, y: 0 }, end: { x: 255, y: 255 } },
    },
    keyPosition: null,
  });
}
