/*
 * Reads and changes the system settings of a device, looks up resources, and sends the `assess`
 * requests about layers, mosaics and screens. Each function is a thin layer over `send` and
 * returns its reply as it is. A device is named through `target` or through `headers`; a setting
 * sent without a target goes to the current device. The functions for `vexhub` routes take a body
 * and nothing else.
 */
import type { SourceBackupSetting } from '../../foundation/types/sourceBackup';
import { type DeviceTarget, type HeaderTarget, type ListedDevice, send } from '../client/send';
import type { Body } from '../contract/index';

export const getSystemNtp = (target?: DeviceTarget) => send('GET system/ntp', { target });

export const getSystemCtrlPresetSwitchEffect = (target?: DeviceTarget) =>
  send('GET system/ctrl/preset-switch-effect', { target });

/**
 * The number comes before the device here, the reverse of `putSystemCtrlSourceBackup`. The body
 * can hold a `seq` of its own, which is not copied from the argument, so a caller that needs both
 * passes both.
 */
export const putSystemCtrlPresetSwitchEffect = (
  body: Body<'PUT system/ctrl/preset-switch-effect'>,
  seq?: number,
  device?: ListedDevice,
) => send('PUT system/ctrl/preset-switch-effect', { body, seq, target: device });

export const getSystemCtrlSourceBackup = (target?: DeviceTarget) => send('GET system/ctrl/source-backup', { target });

/**
 * Takes the bare setting and wraps it: `{ enable: 1, backup: [] }` is sent as `{ sourceBackup: {
 * enable: 1, backup: [] } }`. A caller that wraps it as well would nest it twice.
 */
export const putSystemCtrlSourceBackup = (sourceBackup: SourceBackupSetting, target?: DeviceTarget, seq?: number) =>
  send('PUT system/ctrl/source-backup', { body: { sourceBackup }, target, seq });

/**
 * No wrapping happens here, so the caller's body must already have the `dynamicRangConversion`
 * level.
 */
export const putSystemCtrlDynamicRangConversion = (
  body: Body<'PUT system/ctrl/dynamic-rang-conversion'>,
  device?: ListedDevice,
) => send('PUT system/ctrl/dynamic-rang-conversion', { body, target: device });

export const putSystemAuxiliaryQueryResourceId = (
  body: Body<'PUT system/auxiliary/query/resource-id'>,
  target?: DeviceTarget,
) => send('PUT system/auxiliary/query/resource-id', { body, target });

/**
 * The counterpart of the PUT above on the `vexhub` route. It has no parameter for a device.
 */
export const postSystemAuxiliaryQueryResourceId = (body: Body<'POST vexhub/system/auxiliary/query/resource-id'>) =>
  send('POST vexhub/system/auxiliary/query/resource-id', { body });

export const putSystemAuxiliaryQueryResourceName = (
  body: Body<'PUT system/auxiliary/query/resource-name'>,
  target?: DeviceTarget,
) => send('PUT system/auxiliary/query/resource-name', { body, target });

/**
 * Without `seq` the request gets the next number of the shared sequence. To name a device but no
 * number, pass undefined in the second place.
 */
export const putSystemAuxiliaryAssessMosaicSource = (
  body: Body<'PUT system/auxiliary/assess/mosaic-source'>,
  seq?: number,
  device?: ListedDevice,
) => send('PUT system/auxiliary/assess/mosaic-source', { body, seq, target: device });

/**
 * From here to `assessLayerSourceReplacement`, the layer requests take `headers` in place of a
 * target and have no parameter for a number. A caller with a number of its own puts it into the
 * headers as `seq`.
 */
export const putSystemAuxiliaryAssessLayersCutfill = (
  body: Body<'PUT system/auxiliary/assess/layers-cutfill'>,
  headers?: HeaderTarget,
) => send('PUT system/auxiliary/assess/layers-cutfill', { body, headers });

export const putSystemAuxiliaryAssessLayersCutout = (
  body: Body<'PUT system/auxiliary/assess/layers-cutout'>,
  headers?: HeaderTarget,
) => send('PUT system/auxiliary/assess/layers-cutout', { body, headers });

export const putSystemAuxiliaryAssessLayersCrop = (
  body: Body<'PUT system/auxiliary/assess/layers-crop'>,
  headers?: HeaderTarget,
) => send('PUT system/auxiliary/assess/layers-crop', { body, headers });

export const putSystemAuxiliaryAssessLayersScaleMode = (
  body: Body<'PUT system/auxiliary/assess/layers-scale-mode'>,
  headers?: HeaderTarget,
) => send('PUT system/auxiliary/assess/layers-scale-mode', { body, headers });

export const putSystemAuxiliaryAssessLayersAspectRatio = (
  body: Body<'PUT system/auxiliary/assess/layers-aspect-ratio'>,
  headers?: HeaderTarget,
) => send('PUT system/auxiliary/assess/layers-aspect-ratio', { body, headers });

export const putSystemAuxiliaryAssessLayersCreate = (
  body: Body<'PUT system/auxiliary/assess/layers-create'>,
  headers?: HeaderTarget,
) => send('PUT system/auxiliary/assess/layers-create', { body, headers });

export const putSystemAuxiliaryAssessLayersCopy = (
  body: Body<'PUT system/auxiliary/assess/layers-copy'>,
  headers?: HeaderTarget,
) => send('PUT system/auxiliary/assess/layers-copy', { body, headers });

export const putSystemAuxiliaryAssessLayersWindow = (
  body: Body<'PUT system/auxiliary/assess/layers-window'>,
  headers?: HeaderTarget,
) => send('PUT system/auxiliary/assess/layers-window', { body, headers });

/**
 * The route is `layers-source`; unlike its neighbours, this function is not named after it.
 */
export const assessLayerSourceReplacement = (
  body: Body<'PUT system/auxiliary/assess/layers-source'>,
  headers?: HeaderTarget,
) => send('PUT system/auxiliary/assess/layers-source', { body, headers });

/**
 * The last three requests go to `vexhub` routes and offer no way to pass a device or a number.
 */
export const postSystemAuxiliaryAssessScreenThumbTiming = (
  body: Body<'POST vexhub/system/auxiliary/assess/screen-thumb-timing'>,
) => send('POST vexhub/system/auxiliary/assess/screen-thumb-timing', { body });

export const postSystemAuxiliaryAssessScreenEdge = (body: Body<'POST vexhub/system/auxiliary/assess/screen-edge'>) =>
  send('POST vexhub/system/auxiliary/assess/screen-edge', { body });

export const postSystemAuxiliaryAssessScreenCropMosaic = (
  body: Body<'POST vexhub/system/auxiliary/assess/screen-crop-mosaic'>,
) => send('POST vexhub/system/auxiliary/assess/screen-crop-mosaic', { body });
