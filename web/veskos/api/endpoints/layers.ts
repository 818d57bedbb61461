import { to } from '../client/send';

// List and geometry

export const getLayersListDetail = to('GET layers/list-detail');
export const putLayersWindow = to('PUT layers/window');
export const putLayersZorder = to('PUT layers/zorder');
export const putLayersAspectRatio = to('PUT layers/aspect-ratio');
export const putLayersScaleMode = to('PUT layers/scale-mode');
export const putLayersCreate = to('PUT layers/create');
export const putLayersCopy = to('PUT layers/copy', { headers: { noSeq: true } });
export const deleteLayers = to('DELETE layers');
export const postLayersClear = to('POST vexhub/layers/clear');

// Content and attributes

export const putLayersSource = to('PUT layers/source');
export const putLayersImageQuality = to('PUT layers/image-quality');
export const putLayersOpacity = to('PUT layers/opacity');
export const putLayersGeneral = to('PUT layers/general');
export const putLayersSerial = to('PUT layers/serial');
export const putLayersBorder = to('PUT layers/border');
export const putLayersShadow = to('PUT layers/shadow');
export const putLayersMask = to('PUT layers/mask');
export const putLayersCrop = to('PUT layers/crop');
export const postLayersThreedEnable = to('POST layers/threed-enable');
export const putLayersFlip = to('PUT layers/flip');
export const putLayersInverse = to('PUT layers/inverse');
export const putLayersMonochrome = to('PUT layers/monochrome');
export const putLayersKeyFrame = to('PUT layers/key-frame');
export const putLayersKeyFramePlay = to('PUT layers/key-frame/play');
export const putLayersUmd = to('PUT layers/umd');
export const putLayersOsdComponent = to('PUT layers/osd/component');

// Selection, lock and switch

export const putLayersSelect = to('PUT layers/select');
export const putLayersLock = to('PUT layers/lock');
export const putLayersSwitch = to('PUT layers/switch');
export const putVexhubLayersSwitch = to('PUT vexhub/layers/switch');

// Keying, cut and fill

export const putLayersCutout = to('PUT layers/cutout');
export const putLayersCutoutColor = to('PUT layers/cutout/color');
export const putLayersCutFillSwitch = to('PUT layers/cut-fill-switch');
export const putLayersRelative = to('PUT layers/relative');
export const putLayersResetCut = to('PUT layers/reset-cut');
export const putLayersCurve = to('PUT layers/curve');

// Templates

export const getLayersTemplate = to('GET layers/template');
export const putLayersTemplate = to('PUT layers/template');
export const deleteLayersTemplate = to('DELETE layers/template');
export const putLayersTemplateCreate = to('PUT layers/template/create');
export const putLayersTemplateSelect = to('PUT layers/template/select');

// Layer presets

export const getLayersLayerPresetListDetail = to('GET vexhub/layers/layer-preset/list-detail');
export const putLayersLayerPresetCreate = to('PUT layers/layer-preset/create');
export const putLayersLayerPresetApplyModify = to('PUT layers/layer-preset/apply-modify');
export const deleteLayersLayerPresetDelete = to('DELETE layers/layer-preset/delete');
export const putLayersLayerPresetApplyAccess = to('PUT layers/layer-preset/apply-access');
export const putLayersLayerPresetApply = to('PUT layers/layer-preset/apply');
