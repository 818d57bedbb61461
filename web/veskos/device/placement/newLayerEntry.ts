import type { Point, Rectangle } from '../../../common/geometry/shapes';
import type { Body } from '../../api/contract/index';
import { LayerTypeBit, type RegionFlag } from '../../foundation/enums/deviceData';
import { ScreenType } from '../../foundation/enums/screen';
import type { ScreenRecord } from '../../foundation/types/screenRecord';
import { isLayerRoamSupported } from '../capabilities/layerFeatures';
import { inScreenPixels } from '../geometry/sourceLayerSize';
import { findShare } from '../screenRules/commonState';
import type { SourceItem } from '../sources/sourceItems';
import { getLayerTypeForSource } from '../sources/sourceKinds';
import type { Description } from '../utils/xml/readers';
import { getLcdLayerCreateWindow, getLedLayerCreateWindow } from './newLayerWindow';

export type LayerAddParam = Exclude<Body<'PUT layers/create'>, unknown[]>;

interface NewLayerWish {
  source: SourceItem;
  /** The feature description of the source's device. */
  description: Description;
  screen: ScreenRecord;
  sceneType: RegionFlag;
  point: Point;
  /** The cell of a layout that the new layer fills. */
  cell?: Rectangle;
  namePrefix: string;
}

/**
 * Builds the entry of a request that makes a layer with this source. Gives nothing when the source's device has no
 * share in the screen.
 */
export function buildLayerAddParam(wish: NewLayerWish): LayerAddParam | undefined {
  const { source, screen, sceneType, cell, namePrefix } = wish;
  const { sn, sourceId, sourceType } = source;
  const share = screen.deviceList.find((device) => device.sn === sn);
  if (!share) return undefined;
  const { layerType, attachScreenType, window } = placeLayer(wish);
  return {
    sn,
    layerIdObj: { type: layerType, sceneType, attachScreenId: share.screenInfo.screenId, attachScreenType },
    namePrefix,
    general: { name: '' },
    source: { general: { sourceId, sourceType }, primary: { sourceId, sourceType } },
    // A logo is always as large as its picture.
    window: (layerType !== LayerTypeBit.logo && cell) || window,
    keyPosition: null,
  };
}

function placeLayer({ source, description, screen, point }: NewLayerWish) {
  const sized = inScreenPixels(source, screen);
  const screenType = screen.type;
  const share = findShare(screen, source.sn);
  if (screenType === ScreenType.LED) {
    const { canvasInfoList } = screen;
    return getLedLayerCreateWindow(point, sized, { screenMode: share?.screenWorkMode, canvasInfoList });
  }
  const layerType = getLayerTypeForSource({ screenType, ...source });
  const isSupportRoam = isLayerRoamSupported(description, layerType);
  return getLcdLayerCreateWindow(point, sized, screen, { layerType, isSupportRoam }, share?.threeD);
}
