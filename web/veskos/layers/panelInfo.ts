import { LayerTypeBit, type RegionFlag } from '../foundation/enums/deviceData';
import { OsdType } from '../foundation/enums/layer';
import { LayerSourceType } from '../foundation/enums/source';
import type { LayerRecord } from '../foundation/types/layer';
import type { BkgPanelInfo, OsdPanelInfo } from './editorTypes';

export const isTextOsdLayer = ({ source }: LayerRecord) => source.general.sourceType === LayerSourceType.textOSD;

export const isOsdLayer = (layer: LayerRecord) =>
  isTextOsdLayer(layer) || layer.source.general.sourceType === LayerSourceType.pictureOSD;

export const hasPanel = (layer: LayerRecord) => layer.layerIdObj.type === LayerTypeBit.bkg || isOsdLayer(layer);

export const getBkgPanelKey = (sn: string, screenGuid: string, sceneType: RegionFlag) =>
  `${sn}&${screenGuid}&${sceneType}`;

const OWN_BKG_KINDS = [LayerSourceType.liveBKG, LayerSourceType.solidColorBKG];

/** What the panels of backgrounds and of the OSD show for the layers of one device. */
export function getPanelInfo(sn: string, layers: readonly LayerRecord[]) {
  const bkg: Record<string, BkgPanelInfo> = {};
  for (const { layerIdObj, enable, source } of layers) {
    if (layerIdObj.type !== LayerTypeBit.bkg) continue;
    const { sourceType } = source.general;
    const bkgType = OWN_BKG_KINDS.includes(sourceType) ? sourceType : LayerSourceType.BKG;
    bkg[getBkgPanelKey(sn, layerIdObj.screenGuid, layerIdObj.sceneType)] = { bkgEnable: enable, bkgType };
  }

  const osd: Record<string, OsdPanelInfo> = {};
  const first = layers.find(isOsdLayer);
  if (first) osd[sn] = { osdEnable: first.enable, osdType: isTextOsdLayer(first) ? OsdType.TEXT : OsdType.PICTURE };
  return { bkg, osd };
}
