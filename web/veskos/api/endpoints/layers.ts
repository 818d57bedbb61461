import type { LayerTypeBit } from '../../foundation/enums/deviceData';
import { DeviceReportTag } from '../../foundation/enums/reportTags';
import { tagSequence } from '../../foundation/ids/tagSequence';
import type { ServiceRequestHeaders } from '../client/deviceHeaders';
import { type DeviceTarget, type HeaderTarget, type ListedDevice, onlyTo, send, type Target } from '../client/send';
import type { Body, Query } from '../contract/index';

type Seq = number | null;

// List and geometry

export const getLayersListDetail = (type?: LayerTypeBit, attachScreenId?: number, target?: DeviceTarget) =>
  send('GET layers/list-detail', { query: { type, attachScreenId }, target });

export function putLayersWindow(body: Body<'PUT layers/window'>, seq?: Seq, target?: DeviceTarget) {
  // Reports of earlier moves are out of date from here on, and do not pull the layer back.
  tagSequence.set(DeviceReportTag.layerWindowTag, seq ?? 0);
  return send('PUT layers/window', { body, seq, target });
}

export const putLayersZorder = (body: Body<'PUT layers/zorder'>, target?: DeviceTarget) =>
  send('PUT layers/zorder', { body, target });

export const putLayersAspectRatio = (body: Body<'PUT layers/aspect-ratio'>, headers?: HeaderTarget, seq?: Seq) =>
  send('PUT layers/aspect-ratio', { body, headers, seq });

export function putLayersScaleMode(
  body: Body<'PUT layers/scale-mode'>,
  ...[first, second]: [target?: DeviceTarget] | [seq: Seq | undefined, target?: DeviceTarget]
) {
  const addressing = typeof first === 'object' && first !== null ? { target: first } : { seq: first, target: second };
  return send('PUT layers/scale-mode', { body, ...addressing });
}

export const putLayersCreate = (body: Body<'PUT layers/create'>, seq?: Seq, target?: DeviceTarget) =>
  send('PUT layers/create', { body, seq, target });

export const putLayersCopy = (body: Body<'PUT layers/copy'>, target?: DeviceTarget) =>
  send('PUT layers/copy', { body, target, headers: { noSeq: true } });

export const deleteLayers = (body: Body<'DELETE layers'>, sn: string) => send('DELETE layers', { body, sn });

export const postLayersClear = (body: Body<'POST vexhub/layers/clear'>, headers?: ServiceRequestHeaders) =>
  send('POST vexhub/layers/clear', { body, headers });

// Content and attributes

export const putLayersSource = (body: Body<'PUT layers/source'>, target?: DeviceTarget, seq?: Seq) =>
  send('PUT layers/source', { body, target, seq });

export const putLayersImageQuality = (body: Body<'PUT layers/image-quality'>, seq?: Seq, headers?: HeaderTarget) =>
  send('PUT layers/image-quality', { body, seq, headers });

export const putLayersOpacity = (body: Body<'PUT layers/opacity'>, seq?: Seq, headers?: HeaderTarget) =>
  send('PUT layers/opacity', { body, seq, headers });

export const putLayersGeneral = (body: Body<'PUT layers/general'>, headers?: HeaderTarget) =>
  send('PUT layers/general', { body, headers });

export const putLayersSerial = (body: Body<'PUT layers/serial'>, seq?: Seq, headers?: HeaderTarget) =>
  send('PUT layers/serial', { body, seq, headers });

export const putLayersBorder = (body: Body<'PUT layers/border'>, seq?: Seq, headers?: HeaderTarget) =>
  send('PUT layers/border', { body, seq, headers });

export const putLayersShadow = (body: Body<'PUT layers/shadow'>, seq?: Seq, headers?: HeaderTarget) =>
  send('PUT layers/shadow', { body, seq, headers });

export const putLayersMask = (body: Body<'PUT layers/mask'>, seq?: Seq, headers?: HeaderTarget) =>
  send('PUT layers/mask', { body, seq, headers });

export const putLayersCrop = (body: Body<'PUT layers/crop'>, seq?: Seq, headers?: HeaderTarget) =>
  send('PUT layers/crop', { body, seq, headers });

export const postLayersThreedEnable = (body: Body<'POST layers/threed-enable'>, headers?: HeaderTarget) =>
  send('POST layers/threed-enable', { body, headers });

export const putLayersFlip = (body: Body<'PUT layers/flip'>, headers?: HeaderTarget) =>
  send('PUT layers/flip', { body, headers });

export const putLayersInverse = (body: Body<'PUT layers/inverse'>, headers?: HeaderTarget) =>
  send('PUT layers/inverse', { body, headers });

export const putLayersMonochrome = (body: Body<'PUT layers/monochrome'>, headers?: HeaderTarget) =>
  send('PUT layers/monochrome', { body, headers });

export const putLayersKeyFrame = (body: Body<'PUT layers/key-frame'>, seq?: Seq, headers?: HeaderTarget) =>
  send('PUT layers/key-frame', { body, seq, headers });

export const putLayersKeyFramePlay = (body: Body<'PUT layers/key-frame/play'>, headers?: HeaderTarget) =>
  send('PUT layers/key-frame/play', { body, headers });

export const putLayersOsdComponent = (body: Body<'PUT layers/osd/component'>, device?: ListedDevice) =>
  send('PUT layers/osd/component', { body, target: device });

// Selection, lock and switch

export const putLayersSelect = (body: Body<'PUT layers/select'>, target?: DeviceTarget) =>
  send('PUT layers/select', { body, target });

export const putLayersLock = (body: Body<'PUT layers/lock'>, device: ListedDevice) =>
  send('PUT layers/lock', { body, target: device });

export const putLayersSwitch = (body: Body<'PUT layers/switch'>, target?: DeviceTarget) =>
  send('PUT layers/switch', { body, target });

// Keying, cut and fill

export const putLayersCutout = (body: Body<'PUT layers/cutout'>, seq?: Seq, headers?: HeaderTarget) =>
  send('PUT layers/cutout', { body, seq, headers });

export const putLayersCutoutColor = (body: Body<'PUT layers/cutout/color'>, seq?: Seq, headers?: HeaderTarget) =>
  send('PUT layers/cutout/color', { body, seq, headers });

/** Switches cut and fill. It leaves with `seq` 0, whose report always counts, so its counter needs no reset. */
export const putLayersCutFillSwitch = (body: Body<'PUT layers/cut-fill-switch'>, headers?: HeaderTarget) =>
  send('PUT layers/cut-fill-switch', { body, headers });

/** Moves layers. The reply carries the uuid back, also when the request was cancelled. */
export async function putLayersRelative(
  body: Body<'PUT layers/relative'>,
  seq: Seq | undefined,
  uuid: string,
  { signal }: AbortController,
  headers?: HeaderTarget,
) {
  return { ...(await send('PUT layers/relative', { body, seq, signal, headers })), uuid };
}

export const putLayersResetCut = (body: Body<'PUT layers/reset-cut'>, headers?: HeaderTarget) =>
  send('PUT layers/reset-cut', { body, headers });

export const putLayersCurve = (body: Body<'PUT layers/curve'>, seq?: Seq, headers?: HeaderTarget) =>
  send('PUT layers/curve', { body, seq, headers });

// Templates

export const getLayersTemplate = (query: Query<'GET layers/template'>, target?: DeviceTarget) =>
  send('GET layers/template', { query, target });

export const putLayersTemplate = (body: Body<'PUT layers/template'>, target?: DeviceTarget) =>
  send('PUT layers/template', { body, target });

export const deleteLayersTemplate = (body: Body<'DELETE layers/template'>, ...target: Target) =>
  send('DELETE layers/template', { body, ...onlyTo(...target) });

export const putLayersTemplateCreate = (body: Body<'PUT layers/template/create'>, target?: DeviceTarget) =>
  send('PUT layers/template/create', { body, target });

export const putLayersTemplateSelect = (body: Body<'PUT layers/template/select'>, seq?: Seq, target?: DeviceTarget) =>
  send('PUT layers/template/select', { body, seq, target });

// Layer presets

export const getLayersLayerPresetListDetail = (query: Query<'GET vexhub/layers/layer-preset/list-detail'>) =>
  send('GET vexhub/layers/layer-preset/list-detail', { query });

export const putLayersLayerPresetCreate = (body: Body<'PUT layers/layer-preset/create'>, device: ListedDevice) =>
  send('PUT layers/layer-preset/create', { body, target: device });

export const putLayersLayerPresetApplyModify = (
  body: Body<'PUT layers/layer-preset/apply-modify'>,
  device: ListedDevice,
) => send('PUT layers/layer-preset/apply-modify', { body, target: device });

export const deleteLayersLayerPresetDelete = (body: Body<'DELETE layers/layer-preset/delete'>, sn: string) =>
  send('DELETE layers/layer-preset/delete', { body, sn });

export const putLayersLayerPresetApplyAccess = (
  body: Body<'PUT layers/layer-preset/apply-access'>,
  device: ListedDevice,
) => send('PUT layers/layer-preset/apply-access', { body, target: device });

export const putLayersLayerPresetApply = (body: Body<'PUT layers/layer-preset/apply'>, device: ListedDevice) =>
  send('PUT layers/layer-preset/apply', { body, target: device });
