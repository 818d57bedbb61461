import { type ListedDevice, send } from '../client/send';
import type { Body } from '../contract/index';

const LOADING = { isLoading: true };

export const putScreenThumbTiming = (
  body: Body<'PUT screen/thumb-timing'>,
  screenGuid: string,
  device?: ListedDevice,
) => send('PUT screen/thumb-timing', { body, screenGuid, target: device });

export const putScreenTestPattern = (
  body: Body<'PUT screen/test-pattern'>,
  /** Without one, the request means the screen on this device alone. */
  screenGuid: string | undefined,
  seq?: number,
  device?: ListedDevice,
) => send('PUT screen/test-pattern', { body, screenGuid, seq, target: device });

export const putScreenImageQuality = (
  body: Body<'PUT screen/image-quality'>,
  screenGuid: string,
  seq?: number,
  device?: ListedDevice,
) => send('PUT screen/image-quality', { body, screenGuid, seq, target: device });

export const putScreenColorDepth = (body: Body<'PUT screen/color-depth'>, screenGuid: string, device?: ListedDevice) =>
  send('PUT screen/color-depth', { body, screenGuid, headers: LOADING, target: device });

export const putScreenColorSpace = (body: Body<'PUT screen/color-space'>, screenGuid: string, device?: ListedDevice) =>
  send('PUT screen/color-space', { body, screenGuid, headers: LOADING, target: device });

export const putScreenColorGamut = (body: Body<'PUT screen/color-gamut'>, screenGuid: string, device?: ListedDevice) =>
  send('PUT screen/color-gamut', { body, screenGuid, headers: LOADING, target: device });

export const putScreenColorDynamicRange = (
  body: Body<'PUT screen/color-dynamic-range'>,
  screenGuid: string,
  device?: ListedDevice,
) => send('PUT screen/color-dynamic-range', { body, screenGuid, headers: LOADING, target: device });

export const putScreenHdr = (body: Body<'PUT screen/hdr'>, screenGuid: string, seq?: number, device?: ListedDevice) =>
  send('PUT screen/hdr', { body, screenGuid, seq, target: device });

export const putScreenResetHdr = (body: Body<'PUT screen/reset/hdr'>, screenGuid: string, device?: ListedDevice) =>
  send('PUT screen/reset/hdr', { body, screenGuid, headers: LOADING, target: device });

export const putScreenHdcp = (body: Body<'PUT screen/hdcp'>, screenGuid = '', device?: ListedDevice) =>
  send('PUT screen/hdcp', { body, screenGuid, target: device });

export const setScreenThreeD = (
  body: Body<'PUT screen/three-d'>,
  screenGuid: string,
  seq?: number,
  device?: ListedDevice,
) => send('PUT screen/three-d', { body, screenGuid, seq, target: device });

export const putScreenBackgroundColor = (body: Body<'PUT screen/background-color'>, device?: ListedDevice) =>
  send('PUT screen/background-color', { body, target: device });

export const putScreenInterfaceLocation = (
  body: Body<'PUT screen/interface-location'>,
  screenGuid: string,
  seq?: number,
  device?: ListedDevice,
) => send('PUT screen/interface-location', { body, screenGuid, seq, target: device });

export const postScreenPhysicalSize = (body: Body<'POST vexhub/screen/physical-size'>, seq?: number) =>
  send('POST vexhub/screen/physical-size', { body, seq });

export const postScreenEdge = (body: Body<'POST vexhub/screen/edge'>, seq?: number) =>
  send('POST vexhub/screen/edge', { body, seq });

/** Sets how the screens of a device keep step. */
export const putScreenGenlock = (body: Body<'PUT screen/genlock'>, device: ListedDevice) =>
  send('PUT screen/genlock', { body, target: device });

export const putScreenMosaic = (body: Body<'PUT vexhub/screen/mosaic'>, seq?: number) =>
  send('PUT vexhub/screen/mosaic', { body, seq });

export const putScreenMosaicFeather = (body: Body<'PUT vexhub/screen/mosaic/feather'>, seq?: number) =>
  send('PUT vexhub/screen/mosaic/feather', { body, seq });

export const putScreenAssessEdgeFusionMode = (body: Body<'PUT vexhub/screen/assess/edge-Fusion-mode'>) =>
  send('PUT vexhub/screen/assess/edge-Fusion-mode', { body });

export const postScreenEdgeFusionMode = (body: Body<'POST vexhub/screen/edge-fusion-mode'>, seq?: number) =>
  send('POST vexhub/screen/edge-fusion-mode', { body, seq });

export const postScreenEdgeFusionFlag = (body: Body<'POST vexhub/screen/edge-fusion-flag'>, seq?: number) =>
  send('POST vexhub/screen/edge-fusion-flag', { body, seq });
