import { useMemo } from 'react';
import { useDeviceStoresByKey } from '../../device/hooks/useDeviceStoresByKey';
import { LayerTypeBit, RegionFlag } from '../../foundation/enums/deviceData';
import { createAtom } from '../../foundation/stores/atom';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { readDeviceBaseInfo } from '../../foundation/stores/readDeviceSections';
import { SELM_MODELS } from '../../foundation/tables/modelLists';
import { canLayerKeyFrame } from '../../layers/attributes/keyFrameSection';
import { getLayerAttrSupport, type LayerFeatureSupport } from '../../layers/attributes/layerFeatureSupport';
import { isPictureOsdLayer } from '../../layers/attributes/osdPicture';
import type { EditorLayer } from '../../layers/editorTypes';
import { useEditorStore } from '../../layers/layerEditorStore';
import { isTextOsdLayer } from '../../layers/osd/isTextOsdLayer';

/** The tabs of the layer attributes, in the order in which they are shown. */
export enum LayerAttrTab {
  base = 'base',
  effect = 'effect',
  advanced = 'advanced',
  cutout = 'cutout',
}

/** The tab that the operator has chosen. It stays when other layers are selected. */
export const currentLayerAttrTabAtom = createAtom('layer-attr-tab', LayerAttrTab.base);

export interface LayerOffer extends LayerFeatureSupport {
  isPGM: boolean;
  /** Whether the layers are on an AUX screen of a device on which these have a place and a name, and nothing else. */
  isSelmSeriesAuxLayer: boolean;
  isPictureOsd: boolean;
  isTextOsd: boolean;
  /** Whether the layers can travel to air by key frames. Still pictures do not. */
  canKeyFrame: boolean;
}

const describeSelection = (layers: readonly EditorLayer[]) =>
  layers
    .map(({ sn, layerId, layerIdObj, source: { general } }) =>
      [sn, layerId, layerIdObj.type, general.sourceType].join(' '),
    )
    .join();

const isSelmAux = ({ sn, layerIdObj }: EditorLayer) => {
  const modelId = readDeviceBaseInfo(sn)?.modelId;
  return layerIdObj.type === LayerTypeBit.aux && modelId !== undefined && SELM_MODELS.includes(modelId);
};

/** Gives what the selected layers have. It is worked out again only when that can have changed. */
export function useLayerFeatureSupport(): LayerOffer {
  const selection = useEditorStore(({ selectedLayerData }) => describeSelection(selectedLayerData));
  // This also depends on the source of a cut layer, which is never selected itself.
  const canKeyFrame = useEditorStore(({ selectedLayerData }) => selectedLayerData.some(canLayerKeyFrame));
  const snText = useEditorStore(({ selectedLayerData }) => [...new Set(selectedLayerData.map(({ sn }) => sn))].join());
  const snList = useMemo(() => snText.split(',').filter(Boolean), [snText]);
  const [descriptions] = useDeviceStoresByKey(snList, DeviceStoreKey.xml);
  const [modes] = useDeviceStoresByKey(snList, DeviceStoreKey.baseInfo, (device) => device?.mode?.workMode);
  const offer = useMemo(() => {
    const layers = useEditorStore.getState().selectedLayerData;
    return {
      ...getLayerAttrSupport(layers),
      isPGM: layers.some(({ layerIdObj }) => layerIdObj.sceneType === RegionFlag.PGM),
      isSelmSeriesAuxLayer: layers.some(isSelmAux),
      isPictureOsd: layers.length === 1 && layers.every(isPictureOsdLayer),
      isTextOsd: layers.length === 1 && layers.every(isTextOsdLayer),
    };
  }, [selection, descriptions, modes]);
  return useMemo(() => ({ ...offer, canKeyFrame }), [offer, canKeyFrame]);
}

const IS_SHOWN: Readonly<Record<LayerAttrTab, (offer: LayerOffer) => boolean>> = {
  [LayerAttrTab.base]: () => true,
  [LayerAttrTab.effect]: ({ isSupportEffect, isSupportShadow, isPGM }) =>
    isSupportEffect || (isSupportShadow && !isPGM),
  [LayerAttrTab.advanced]: (offer) =>
    offer.isSupportCrop ||
    offer.isSupportThreeD ||
    offer.isSupportCutAndFill ||
    (offer.isSupportKeyFrame && offer.canKeyFrame),
  [LayerAttrTab.cutout]: ({ isSupportCutout }) => isSupportCutout,
};

/** The tabs that have a section for the selected layers. */
export const listLayerAttrTabs = (offer: LayerOffer): LayerAttrTab[] =>
  Object.values(LayerAttrTab).filter(
    (tab) =>
      tab === LayerAttrTab.base ||
      (!offer.isSelmSeriesAuxLayer && !offer.isPictureOsd && !offer.isTextOsd && IS_SHOWN[tab](offer)),
  );
