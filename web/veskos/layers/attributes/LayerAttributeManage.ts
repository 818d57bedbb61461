import type { Change, Gesture, Setting } from '../../../kit/form/setting';
import { AspectLock, type LayerAspectRatio } from '../../foundation/enums/layer';
import type { OnOff } from '../../foundation/enums/screen';
import type { LayerBorder, LayerImageQuality, LayerKeyFrame, LayerShadow } from '../../foundation/types/layer';
import { layerDispatcher } from '../actions/layerDispatcher';
import { nameLayer } from '../actions/layerRefs';
import type { EditorLayer } from '../editorTypes';
import { useEditorStore } from '../layerEditorStore';
import { layerPresetController } from '../presets/layerPresetController';
import { borderSection } from './borderSection';
import {
  classifyImageAttrChange,
  type ImageAttrChange,
  inverseSetting,
  monochromeSetting,
  opacitySetting,
} from './effectSections';
import { keyFrameSetting, previewKeyFrames } from './keyFrameSection';
import { lockSelectedLayersAspect, setSelectedLayersAspectRatio } from './layerAspect';
import { type ImageQualityChange, layerImageQualitySetting, mergeImageQualityChange } from './layerImageQuality';
import { changeOsdLayer, type OsdLayerChange } from './osdPicture';
import { shadowSetting } from './shadowSection';
import { threeDSetting } from './threeDSection';

const readSelection = () => useEditorStore.getState().selectedLayerData;

/** The gesture of a caller whose value still moves, as that of a slider does. */
let moving: { setting: unknown; selection: string; gesture: unknown } | undefined;

/** Changes the selected layers. A value that still moves is one step of the history, up to that with which it stops. */
async function change<Value>(
  setting: Pick<Setting<EditorLayer, Value>, 'begin' | 'set'>,
  next: Change<EditorLayer, Value>,
  isStop = true,
): Promise<boolean> {
  const layers = readSelection();
  const selection = layers.map(nameLayer).join();
  const last = moving as { gesture: Gesture<EditorLayer, Value> } | undefined;
  const isGoingOn = moving?.setting === setting && moving.selection === selection;
  moving = undefined;
  if (last && !isGoingOn) void last.gesture.end();
  if (!isGoingOn && isStop) return setting.set(layers, next);

  const gesture = last && isGoingOn ? last.gesture : setting.begin(layers);
  // A take may have ended the gesture. The value then begins another one.
  if (!gesture.move(next)) return isGoingOn && change(setting, next, isStop);
  if (isStop) return gesture.end();
  moving = { setting, selection, gesture };
  return true;
}

/**
 * Gives each selected layer the value that an action names for it. The entries stand in the order of the selection,
 * which tells apart layers of two devices that have the same id. Layers that are not named keep their value.
 */
function perLayer<Value>(entries: readonly { layerId: number; value: Value }[]): Change<EditorLayer, Value> {
  const left = [...entries];
  const named = new Map<string, Value>();
  for (const layer of readSelection()) {
    const at = left.findIndex(({ layerId }) => layerId === layer.layerId);
    const [entry] = at < 0 ? [] : left.splice(at, 1);
    if (entry) named.set(nameLayer(layer), entry.value);
  }
  return (current, layer) => named.get(nameLayer(layer)) ?? current;
}

interface ShadowChange {
  shadowData: readonly { layerId: number; shadow: LayerShadow }[];
  /** False while the value moves. */
  isStop?: boolean;
}

interface BorderChange {
  borderData: readonly { layerId: number; border: LayerBorder }[];
  isStop?: boolean;
}

interface Moving {
  /** False while the value moves. */
  isChangeStop?: boolean;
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

  layerShadowAction = ({ shadowData, isStop }: ShadowChange) =>
    change(shadowSetting, perLayer(shadowData.map(({ layerId, shadow }) => ({ layerId, value: shadow }))), isStop);

  layerShadowEnableAction = ({ shadowEnable }: { shadowEnable: OnOff }) =>
    change(shadowSetting, (shadow) => ({ ...shadow, general: { ...shadow.general, enable: shadowEnable } }));

  layerBorderAction = ({ borderData, isStop }: BorderChange) =>
    change(
      borderSection.setting,
      perLayer(borderData.map(({ layerId, border }) => ({ layerId, value: border }))),
      isStop,
    );

  layerBorderEnableAction = ({ data }: { data: Pick<LayerBorder, 'enable'> }) =>
    change(borderSection.setting, (border) => ({ ...border, enable: data.enable }));

  layerKeyFrameAction = (keyFrame: LayerKeyFrame) => change(keyFrameSetting, () => keyFrame);

  layerKeyFramePreviewAction = () => previewKeyFrames(readSelection());

  layerThreeDAction = ({ enable }: { enable: OnOff }) => change(threeDSetting, () => ({ enable }));

  layerImageQualityAction = ({ isChangeStop, ...next }: ImageQualityChange & Moving) =>
    change(layerImageQualitySetting, (current) => mergeImageQualityChange(current, next), isChangeStop);

  layerImageQualityResetAction = (next: LayerImageQuality) => change(layerImageQualitySetting, () => next);

  layerOpacityAction = ({ opacity, isChangeStop }: { opacity: number } & Moving) =>
    change(opacitySetting, () => opacity, isChangeStop);

  /** Takes any change of a layer's picture. Only an opacity may still be moving. */
  layerImageAttrAction(record: ImageAttrChange, isStop?: boolean): Promise<boolean> {
    const found = classifyImageAttrChange(record, isStop);
    switch (found.type) {
      case 'imageQuality':
        return this.layerImageQualityAction(found.value.imageQuality ?? {});
      case 'opacity':
        return this.layerOpacityAction({ opacity: found.value, isChangeStop: found.isStop });
      case 'isMonochrome':
        return change(monochromeSetting, (general) => ({ ...general, isMonochrome: found.value }));
      case 'isInverse':
        return change(inverseSetting, (general) => ({ ...general, isInverse: found.value }));
      case 'noop':
        return Promise.resolve(false);
    }
  }

  layerOpacityResetAction = ({ opacity = 0 }: { opacity?: number }) => change(opacitySetting, () => opacity);

  osdComponentAttrChanged = (next: OsdLayerChange) => changeOsdLayer(next);

  layerWindowResetAction = () => layerDispatcher({ type: 'layerWindowReset' });

  layerAspectRatioEnableAction = (isLocked: boolean) =>
    lockSelectedLayersAspect(isLocked ? AspectLock.lock : AspectLock.unlock);

  layerAspectValueAction = (mode: LayerAspectRatio) => setSelectedLayersAspectRatio(mode);
}
