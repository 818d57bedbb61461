import type { Change } from '../../../kit/form/setting';
import { AspectLock, type LayerAspectRatio } from '../../foundation/enums/layer';
import type { OnOff } from '../../foundation/enums/screen';
import type { LayerBorder, LayerImageQuality, LayerKeyFrame, LayerShadow } from '../../foundation/types/layer';
import { layerDispatcher } from '../actions/layerDispatcher';
import type { EditorLayer } from '../editorTypes';
import { useEditorStore } from '../layerEditorStore';
import { layerPresetController } from '../presets/layerPresetController';
import { borderSection } from './borderSection';
import { opacitySetting } from './effectSections';
import { keyFrameSetting, previewKeyFrames } from './keyFrameSection';
import { lockSelectedLayersAspect, setSelectedLayersAspectRatio } from './layerAspect';
import { type ImageQualityChange, layerImageQualitySetting, mergeImageQualityChange } from './layerImageQuality';
import type { LayerSetting } from './layerSetting';
import { changeOsdLayer, type OsdLayerChange } from './osdPicture';
import { shadowSetting } from './shadowSection';
import { threeDSetting } from './threeDSection';

const readSelection = () => useEditorStore.getState().selectedLayerData;

const nameOf = ({ sn, layerId }: Pick<EditorLayer, 'sn' | 'layerId'>) => `${sn} ${layerId}`;

const change = <Value>(setting: Pick<LayerSetting<Value>, 'set'>, next: Change<EditorLayer, Value>) =>
  setting.set(readSelection(), next);

/**
 * Gives each selected layer the value that an action names for it. The entries stand in the order of the selection, which
 * tells apart layers of two devices that have the same id. Layers that are not named keep their value.
 */
function perLayer<Value>(entries: readonly { layerId: number; value: Value }[]): Change<EditorLayer, Value> {
  const left = [...entries];
  const named = new Map<string, Value>();
  for (const layer of readSelection()) {
    const at = left.findIndex(({ layerId }) => layerId === layer.layerId);
    const [entry] = at < 0 ? [] : left.splice(at, 1);
    if (entry) named.set(nameOf(layer), entry.value);
  }
  return (current, layer) => named.get(nameOf(layer)) ?? current;
}

/**
 * The actions on the attributes of the selected layers, for callers outside the panels. It keeps no values: each action
 * goes the way of the section that shows the attribute.
 */
export class LayerAttributeManage {
  static #instance: LayerAttributeManage | undefined;

  static getInstance(): LayerAttributeManage {
    LayerAttributeManage.#instance ??= new LayerAttributeManage();
    return LayerAttributeManage.#instance;
  }

  readonly layerPresetController = layerPresetController;

  layerShadowAction = ({ shadowData }: { shadowData: readonly { layerId: number; shadow: LayerShadow }[] }) =>
    change(shadowSetting, perLayer(shadowData.map(({ layerId, shadow }) => ({ layerId, value: shadow }))));

  layerShadowEnableAction = ({ shadowEnable }: { shadowEnable: OnOff }) =>
    change(shadowSetting, (shadow) => ({ ...shadow, general: { ...shadow.general, enable: shadowEnable } }));

  layerBorderAction = ({ borderData }: { borderData: readonly { layerId: number; border: LayerBorder }[] }) =>
    change(borderSection.setting, perLayer(borderData.map(({ layerId, border }) => ({ layerId, value: border }))));

  layerBorderEnableAction = ({ data }: { data: Pick<LayerBorder, 'enable'> }) =>
    change(borderSection.setting, (border) => ({ ...border, enable: data.enable }));

  layerKeyFrameAction = (keyFrame: LayerKeyFrame) => change(keyFrameSetting, () => keyFrame);

  layerKeyFramePreviewAction = () => previewKeyFrames(readSelection());

  layerThreeDAction = ({ enable }: { enable: OnOff }) => change(threeDSetting, () => ({ enable }));

  layerImageQualityAction = (next: ImageQualityChange) =>
    change(layerImageQualitySetting, (current) => mergeImageQualityChange(current, next));

  layerImageQualityResetAction = (next: LayerImageQuality) => change(layerImageQualitySetting, () => next);

  layerOpacityAction = ({ opacity }: { opacity: number }) => change(opacitySetting, () => opacity);

  layerOpacityResetAction = ({ opacity = 0 }: { opacity?: number }) => change(opacitySetting, () => opacity);

  osdComponentAttrChanged = (next: OsdLayerChange) => changeOsdLayer(next);

  layerWindowResetAction = () => layerDispatcher({ type: 'layerWindowReset' });

  layerAspectRatioEnableAction = (isLocked: boolean) =>
    lockSelectedLayersAspect(isLocked ? AspectLock.lock : AspectLock.unlock);

  layerAspectValueAction = (mode: LayerAspectRatio) => setSelectedLayersAspectRatio(mode);
}
