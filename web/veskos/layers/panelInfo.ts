import { LayerTypeBit, type RegionFlag } from '../foundation/enums/deviceData';
import { OsdType } from '../foundation/enums/layer';
import { LayerSourceType } from '../foundation/enums/source';
import type { OnDevice } from '../foundation/types/deviceKey';
import type { LayerRecord } from '../foundation/types/layer';
import type { BkgPanelInfo, OsdPanelInfo } from './editorTypes';
import { isLiveBackgroundLayer } from './liveBkg/isLiveBackgroundLayer';

export const isTextOsdLayer = ({ source }: LayerRecord) => source.general.sourceType === LayerSourceType.textOSD;

export const isOsdLayer = (layer: LayerRecord) =>
  isTextOsdLayer(layer) || layer.source.general.sourceType === LayerSourceType.pictureOSD;

export const hasPanel = (layer: LayerRecord) => layer.layerIdObj.type === LayerTypeBit.bkg || isOsdLayer(layer);

export const getBkgPanelKey = (sn: string, screenGuid: string, sceneType: RegionFlag) =>
  `${sn}&${screenGuid}&${sceneType}`;

function getBkgType(layer: OnDevice<LayerRecord>): LayerSourceType {
  if (layer.source.general.sourceType === LayerSourceType.solidColorBKG) return LayerSourceType.solidColorBKG;
  return isLiveBackgroundLayer(layer) ? LayerSourceType.liveBKG : LayerSourceType.BKG;
}

/** What the panels of backgrounds and of the OSD show for the layers of one device. */
export function getPanelInfo(sn: string, layers: readonly LayerRecord[]) {
  const bkg: Record<string, BkgPanelInfo> = {};
  for (const layer of layers) {
    const { layerIdObj, enable: bkgEnable } = layer;
    if (layerIdObj.type !== LayerTypeBit.bkg) continue;
    const bkgType = getBkgType({ ...layer, sn });
    bkg[getBkgPanelKey(sn, layerIdObj.screenGuid, layerIdObj.sceneType)] = { bkgEnable, bkgType };
  }

  const osd: Record<string, OsdPanelInfo> = {};
  const first = layers.find(isOsdLayer);
  if (first) osd[sn] = { osdEnable: first.enable, osdType: isTextOsdLayer(first) ? OsdType.TEXT : OsdType.PICTURE };
  return { bkg, osd };
}
