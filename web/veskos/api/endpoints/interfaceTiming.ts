import type { ServiceRequestHeaders } from '../client/deviceHeaders';
import { type HeaderTarget, type ListedDevice, onlyTo, send, type Target } from '../client/send';
import type { Body } from '../contract/index';

const LOADING: ServiceRequestHeaders = { isLoading: true };

export const postInterfaceTimingCheck = (
  body: Body<'POST interface/timing-check'>,
  guid?: string,
  device?: ListedDevice,
) => send('POST interface/timing-check', { body, headers: { guid: guid ?? '' }, target: device });

export const postVexhubInterfaceTimingCheck = (
  body: Body<'POST vexhub/interface/timing-check'>,
  guid?: string,
  headers?: ServiceRequestHeaders,
) => send('POST vexhub/interface/timing-check', { body, headers: { guid: guid ?? '', ...headers } });

export const postInterfaceThumbtimingCheck = (body: Body<'POST interface/thumbtiming-check'>, device?: ListedDevice) =>
  send('POST interface/thumbtiming-check', { body, target: device });

export const postVexhubInterfaceThumbtimingCheck = (body: Body<'POST vexhub/interface/thumbtiming-check'>) =>
  send('POST vexhub/interface/thumbtiming-check', { body });

export const postInterfaceDepthRectify = (body: Body<'POST interface/depth-rectify'>, headers?: HeaderTarget) =>
  send('POST interface/depth-rectify', { body, headers });

export const putInterfacePresetTiming = (body: Body<'PUT interface/preset-timing'>, device?: ListedDevice) =>
  send('PUT interface/preset-timing', { body, target: device });

export const putInterfacePresetThumbTiming = (body: Body<'PUT interface/preset-thumb-timing'>, device?: ListedDevice) =>
  send('PUT interface/preset-thumb-timing', { body, target: device });

export const postInterfaceThumbtiming2Timing = (
  body: Body<'POST interface/thumbtiming-2-timing'>,
  device?: ListedDevice,
) => send('POST interface/thumbtiming-2-timing', { body, target: device });

export const putInterfaceColorSpace = (body: Body<'PUT interface/color-space'>, device?: ListedDevice) =>
  send('PUT interface/color-space', { body, headers: LOADING, target: device });

export const putInterfaceColorDepth = (body: Body<'PUT interface/color-depth'>, device?: ListedDevice) =>
  send('PUT interface/color-depth', { body, headers: LOADING, target: device });

export const putInterfaceColorGamut = (body: Body<'PUT interface/color-gamut'>, device?: ListedDevice) =>
  send('PUT interface/color-gamut', { body, headers: LOADING, target: device });

export const putInterfaceColorRange = (body: Body<'PUT interface/color-range'>, device?: ListedDevice) =>
  send('PUT interface/color-range', { body, target: device });

export const putInterfaceColorDynamicRange = (body: Body<'PUT interface/color-dynamic-range'>, device?: ListedDevice) =>
  send('PUT interface/color-dynamic-range', { body, target: device });

export const putInterfaceHdr = (body: Body<'PUT interface/hdr'>, seq?: number | null, device?: ListedDevice) =>
  send('PUT interface/hdr', { body, seq, target: device });

export const putInterfaceResetHdr = (
  body: Body<'PUT interface/reset/hdr'>,
  { isLoading = true } = {},
  ...device: Target<ListedDevice>
) => send('PUT interface/reset/hdr', { body, headers: { isLoading }, ...onlyTo(...device) });

export const putInterfaceLedhdr = (body: Body<'PUT interface/ledhdr'>, seq?: number | null, device?: ListedDevice) =>
  send('PUT interface/ledhdr', { body, seq, target: device });

export const putInterfaceImageQuality = (
  body: Body<'PUT interface/image-quality'>,
  seq?: number | null,
  device?: ListedDevice,
) => send('PUT interface/image-quality', { body, seq, target: device });

export const putInterfaceTestPattern = (
  body: Body<'PUT interface/test-pattern'>,
  seq?: number | null,
  device?: ListedDevice,
) => send('PUT interface/test-pattern', { body, seq, target: device });

export const putInterfaceRemoveInterlace = (body: Body<'PUT interface/remove-interlace'>, device?: ListedDevice) =>
  send('PUT interface/remove-interlace', { body, target: device });

export const setCompatibilityMode = (
  body: Body<'PUT interface/compatibility-mode'>,
  seq?: number | null,
  device?: ListedDevice,
) => send('PUT interface/compatibility-mode', { body, seq, target: device });
