import { ModelId } from '../../../web/veskos/foundation/enums/device';
import { LayerTypeBit, RegionFlag } from '../../../web/veskos/foundation/enums/deviceData';
import { ScreenType } from '../../../web/veskos/foundation/enums/screen';
import type { LayerRecord } from '../../../web/veskos/foundation/types/layer';
import type { DeviceScreenInfo } from '../../../web/veskos/foundation/types/screen';
import type { NodeSections } from '../nodes/sections';
import { refuse } from '../Refusal';
import { getScreen } from '../screens/lookups';
import type { ScreenSections } from '../screens/sections';
import type { LayerSections } from './sections';

type Layers = Pick<LayerSections, 'layerList'>;

export const isBackground = (layer: LayerRecord) => layer.layerIdObj.type === LayerTypeBit.bkg;

/** Those of all other models always cover their screen. The descriptions of the models say the same. */
export const isBackgroundMovable = ({ baseInfo }: Pick<NodeSections, 'baseInfo'>) => baseInfo.modelId === ModelId.Selm1;

/** It lies over all other layers of a region. A device has one there, which has no number and no place in the stack. */
export const isOsdLayer = (layer: LayerRecord) => layer.layerIdObj.type === LayerTypeBit.osd;

export const isCutLayer = (layer: LayerRecord) => layer.layerIdObj.type === LayerTypeBit.cut;

/** A layer that the operator has put there, with a number and a place in the stack of its own. */
export const isStacked = (layer: LayerRecord) => !isBackground(layer) && !isCutLayer(layer) && !isOsdLayer(layer);

export const findLayer = ({ layerList }: Layers, layerId: number) =>
  layerList.find((layer) => layer.layerId === layerId);

export const getLayer = (device: Layers, layerId: number) =>
  findLayer(device, layerId) ?? refuse(`no layer ${layerId}`);

export const findCutLayer = (device: Layers, { cutId }: LayerRecord) => (cutId ? findLayer(device, cutId) : undefined);

/** Without a region, those of both. Backgrounds and cut layers are among them. */
export const listLayers = ({ layerList }: Layers, screenId: number, region?: RegionFlag) =>
  layerList.filter(
    ({ layerIdObj }) =>
      layerIdObj.attachScreenId === screenId && (region === undefined || layerIdObj.sceneType === region),
  );

/** The stacked layers of the screen and region that this layer belongs to, back to front. */
export const listStack = (device: Layers, { layerIdObj }: LayerRecord) =>
  listLayers(device, layerIdObj.attachScreenId, layerIdObj.sceneType)
    .filter(isStacked)
    .sort((a, b) => a.zorder - b.zorder);

export const getScreenOfLayer = (device: Pick<ScreenSections, 'screenList'>, layer: LayerRecord) =>
  getScreen(device, layer.layerIdObj.attachScreenId);

/** A multiviewer has no preview. */
export const listRegions = (screen: DeviceScreenInfo) =>
  screen.screenIdObj.type === ScreenType.MVR ? [RegionFlag.PGM] : [RegionFlag.PGM, RegionFlag.PVW];
