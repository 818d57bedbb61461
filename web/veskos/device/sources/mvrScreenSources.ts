/*
 * Turns the enabled screens of one device into entries that a multiviewer can take as sources.
 * Each screen that passes the filter gives a programme entry, followed by a preview entry if the
 * work mode has previews and the capability check allows one. Both entries carry the layers of the
 * programme and of the preview, and differ only in `sourceType`.
 */
import type { Rectangle } from '../../../common/geometry/shapes';
import { DeviceWorkMode } from '../../foundation/enums/device';
import { RegionFlag } from '../../foundation/enums/deviceData';
import { ScreenType } from '../../foundation/enums/screen';
import { LayerSourceType } from '../../foundation/enums/source';
import type { LayerRecord, SourceReference } from '../../foundation/types/layer';
import type { DeviceScreenInfo, MosaicOutput } from '../../foundation/types/screen';
import type { TimingAxis } from '../../foundation/types/timing';
import { canScreenShowScreenSource } from '../capabilities/screenFeatures';

interface MvrSourceQuestion {
  sn: string;
  /** The parts of the screens that this device shows. */
  screenList: readonly DeviceScreenInfo[];
  /**
   * Decides for LED screens alone whether there is a picture. Other screens are judged by their
   * mosaic outputs.
   */
  ledScreenList: readonly { screenId: number; canvasInfoList?: readonly unknown[] }[];
  layerList: readonly LayerRecord[];
  /** Whether the previews are wanted, too. */
  isMvr: boolean;
  /** The programmes and previews that already have a window. */
  usedOutputSourceIds: readonly SourceReference[];
  deviceWorkMode: DeviceWorkMode | undefined;
}

/** A programme or a preview that a multiviewer can show. */
export interface MvrScreenSource {
  sn: string;
  /**
   * The two entries of a screen share this one object, so a change made through one shows in the
   * other.
   */
  layerData: {
    pgmLayers: LayerRecord[];
    /** Whether the programme already has a window. */
    pgmDisabled: boolean;
    pvwLayers: LayerRecord[];
    pvwDisabled: boolean;
  };
  screenId: number;
  name: string;
  layout: Rectangle;
  type: ScreenType;
  sourceType: LayerSourceType.PGM | LayerSourceType.PVW;
  outputs: MosaicOutput[];
  window: Rectangle;
  refresh: number;
  horizontal: TimingAxis;
  vertical: TimingAxis;
  interlaced: number;
}

/** Lists the programmes and previews of a device that its multiviewer can show, screen by screen. */
export function buildMvrScreenSources(question: MvrSourceQuestion): MvrScreenSource[] {
  const { sn, screenList, ledScreenList, layerList, isMvr, usedOutputSourceIds, deviceWorkMode } = question;
  // Only the splicer mode rules previews out. An undefined work mode counts as having them.
  const hasPreviews = deviceWorkMode !== DeviceWorkMode.splicer;
  const canShow = ({ type }: DeviceScreenInfo, sourceType: LayerSourceType) =>
    canScreenShowScreenSource({ sn, activeScreenType: ScreenType.MVR, sourceScreenType: type, sourceType });
  // An LED screen needs at least one canvas in its entry of `ledScreenList`. A missing entry, a
  // missing canvas list and an empty one all count as no picture.
  const hasPicture = ({ type, screenId, mosaic }: DeviceScreenInfo) =>
    type === ScreenType.LED
      ? ledScreenList.some((led) => led.screenId === screenId && led.canvasInfoList?.length)
      : mosaic.outputs.length > 0;

  // The programme decides about the whole screen: where it cannot be shown, the preview is not
  // offered either.
  return screenList
    .filter((screen) => screen.enable && canShow(screen, LayerSourceType.PGM) && hasPicture(screen))
    .flatMap((screen) => {
      const { screenId, guid, general, type, mosaic, timing } = screen;
      // Layers refer to their screen by guid, whereas the sources in use below refer to it by
      // `screenId`.
      const layersOf = (region: RegionFlag) =>
        layerList.filter(({ layerIdObj }) => layerIdObj.screenGuid === guid && layerIdObj.sceneType === region);
      const isUsed = (wanted: LayerSourceType) =>
        usedOutputSourceIds.some(({ sourceId, sourceType }) => sourceId === screenId && sourceType === wanted);
      // Without `isMvr` the list of preview layers stays empty, but `pvwDisabled` is still worked
      // out.
      const programme: MvrScreenSource = {
        sn,
        layerData: {
          pgmLayers: layersOf(RegionFlag.PGM),
          pgmDisabled: isUsed(LayerSourceType.PGM),
          pvwLayers: isMvr && hasPreviews ? layersOf(RegionFlag.PVW) : [],
          pvwDisabled: isUsed(LayerSourceType.PVW),
        },
        screenId,
        type,
        name: general.name,
        layout: mosaic.window,
        window: mosaic.window,
        sourceType: LayerSourceType.PGM,
        outputs: mosaic.outputs,
        refresh: timing.refresh,
        horizontal: timing.horizontal,
        vertical: timing.vertical,
        interlaced: timing.interlaced,
      };
      // The preview directly follows its programme. Two screens that offer both give PGM, PVW,
      // PGM, PVW.
      return hasPreviews && canShow(screen, LayerSourceType.PVW)
        ? [programme, { ...programme, sourceType: LayerSourceType.PVW }]
        : [programme];
    });
}
