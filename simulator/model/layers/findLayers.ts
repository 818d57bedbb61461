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

/** Whether backgrounds can be moved. On all other models they always cover their screen. */
export const isBackgroundMovable = ({ baseInfo }: Pick<NodeSections, 'baseInfo'>) => baseInfo.modelId === ModelId.Selm1;

/** Whether this is an OSD layer. Each region has one over all others, without a number or a place in the stack. */
export const isOsdLayer = (layer: LayerRecord) => layer.layerIdObj.type === LayerTypeBit.osd;

export const isCutLayer = (layer: LayerRecord) => layer.layerIdObj.type === LayerTypeBit.cut;

/** Whether the operator has put the layer there. Such layers have a number and a place in the stack. */
export const isStacked = (layer: LayerRecord) => !isBackground(layer) && !isCutLayer(layer) && !isOsdLayer(layer);

export const findLayer = ({ layerList }: Layers, layerId: number) =>
  layerList.find((layer) => layer.layerId === layerId);

export const getLayer = (device: Layers, layerId: number) =>
  findLayer(device, layerId) ?? refuse(`no layer ${layerId}`);

export const findCutLayer = (device: Layers, { cutId }: LayerRecord) => (cutId ? findLayer(device, cutId) : undefined);

/** The layers of a screen, with backgrounds and cut layers. Without a region, those of both regions. */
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

/** The regions of a screen. A multiviewer has no preview. */
export const listRegions = (screen: DeviceScreenInfo) =>
  screen.screenIdObj.type === ScreenType.MVR ? [RegionFlag.PGM] : [RegionFlag.PGM, RegionFlag.PVW];
