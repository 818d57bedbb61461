import type { SourceBackupSetting } from '../../foundation/types/sourceBackup';
import type { DeviceRequestHeaders, ServiceRequestHeaders } from '../client/deviceHeaders';
import { send } from '../client/send';
import type { Body } from '../contract/index';

export const getSystemNtp = (target?: DeviceRequestHeaders) => send('GET system/ntp', { target });

export const getSystemCtrlPresetSwitchEffect = (target?: DeviceRequestHeaders) =>
  send('GET system/ctrl/preset-switch-effect', { target });

export const putSystemCtrlPresetSwitchEffect = (body: Body<'PUT system/ctrl/preset-switch-effect'>, seq?: number) =>
  send('PUT system/ctrl/preset-switch-effect', { body, seq });

export const putSystemCtrlGenlock = (body: Body<'PUT system/ctrl/genlock'>) =>
  send('PUT system/ctrl/genlock', { body });

export const putSystemCtrlSourceBackup = (sourceBackup: SourceBackupSetting, target?: DeviceRequestHeaders) =>
  send('PUT system/ctrl/source-backup', { body: { sourceBackup }, target });

export const putSystemCtrlDynamicRangConversion = (body: Body<'PUT system/ctrl/dynamic-rang-conversion'>) =>
  send('PUT system/ctrl/dynamic-rang-conversion', { body });

export const putSystemAuxiliaryQueryResourceId = (
  body: Body<'PUT system/auxiliary/query/resource-id'>,
  target?: DeviceRequestHeaders,
) => send('PUT system/auxiliary/query/resource-id', { body, target });

export const postSystemAuxiliaryQueryResourceId = (body: Body<'POST vexhub/system/auxiliary/query/resource-id'>) =>
  send('POST vexhub/system/auxiliary/query/resource-id', { body });

export const putSystemAuxiliaryQueryResourceName = (
  body: Body<'PUT system/auxiliary/query/resource-name'>,
  target?: DeviceRequestHeaders,
) => send('PUT system/auxiliary/query/resource-name', { body, target });

export const putSystemAuxiliaryAssessSwitchCapacity = (capacity: number) =>
  send('PUT system/auxiliary/assess/switch-capacity', { body: { capacity } });

export const putSystemAuxiliaryAssessMosaicSource = (
  body: Body<'PUT system/auxiliary/assess/mosaic-source'>,
  seq?: number,
) => send('PUT system/auxiliary/assess/mosaic-source', { body, seq });

export const putSystemAuxiliaryAssessSubcardMode = (body: Body<'PUT system/auxiliary/assess/subcard-mode'>) =>
  send('PUT system/auxiliary/assess/subcard-mode', { body });

export const putSystemAuxiliaryAssessLayersCutfill = (
  body: Body<'PUT system/auxiliary/assess/layers-cutfill'>,
  headers?: ServiceRequestHeaders,
) => send('PUT system/auxiliary/assess/layers-cutfill', { body, headers });

export const putSystemAuxiliaryAssessLayersAspectRatio = (
  body: Body<'PUT system/auxiliary/assess/layers-aspect-ratio'>,
  headers?: ServiceRequestHeaders,
) => send('PUT system/auxiliary/assess/layers-aspect-ratio', { body, headers });

export const assessLayerSourceReplacement = (
  body: Body<'PUT system/auxiliary/assess/layers-source'>,
  headers?: ServiceRequestHeaders,
) => send('PUT system/auxiliary/assess/layers-source', { body, headers });

export const postSystemAuxiliaryAssessScreenThumbTiming = (
  body: Body<'POST vexhub/system/auxiliary/assess/screen-thumb-timing'>,
) => send('POST vexhub/system/auxiliary/assess/screen-thumb-timing', { body });

export const postSystemAuxiliaryAssessScreenEdge = (body: Body<'POST vexhub/system/auxiliary/assess/screen-edge'>) =>
  send('POST vexhub/system/auxiliary/assess/screen-edge', { body });

export const postSystemAuxiliaryAssessScreenCropMosaic = (
  body: Body<'POST vexhub/system/auxiliary/assess/screen-crop-mosaic'>,
) => send('POST vexhub/system/auxiliary/assess/screen-crop-mosaic', { body });
