import type { ServiceRequestHeaders } from '../client/deviceHeaders';
import { send } from '../client/send';
import type { Body } from '../contract/index';

const LOADING: ServiceRequestHeaders = { isLoading: true };

export const postInterfaceTimingCheck = (body: Body<'POST interface/timing-check'>, guid?: string) =>
  send('POST interface/timing-check', { body, headers: { guid: guid ?? '' } });

export const postVexhubInterfaceTimingCheck = (
  body: Body<'POST vexhub/interface/timing-check'>,
  guid?: string,
  headers?: ServiceRequestHeaders,
) => send('POST vexhub/interface/timing-check', { body, headers: { guid: guid ?? '', ...headers } });

export const postInterfaceThumbtimingCheck = (body: Body<'POST interface/thumbtiming-check'>) =>
  send('POST interface/thumbtiming-check', { body });

export const postVexhubInterfaceThumbtimingCheck = (body: Body<'POST vexhub/interface/thumbtiming-check'>) =>
  send('POST vexhub/interface/thumbtiming-check', { body });

export const postInterfaceDepthRectify = (
  body: Body<'POST interface/depth-rectify'>,
  headers?: ServiceRequestHeaders,
) => send('POST interface/depth-rectify', { body, headers });

export const putInterfacePresetTiming = (body: Body<'PUT interface/preset-timing'>) =>
  send('PUT interface/preset-timing', { body });

export const putInterfacePresetThumbTiming = (body: Body<'PUT interface/preset-thumb-timing'>) =>
  send('PUT interface/preset-thumb-timing', { body });

export const postInterfaceThumbtiming2Timing = (body: Body<'POST interface/thumbtiming-2-timing'>) =>
  send('POST interface/thumbtiming-2-timing', { body });

export const putInterfaceColorSpace = (body: Body<'PUT interface/color-space'>) =>
  send('PUT interface/color-space', { body, headers: LOADING });

export const putInterfaceColorDepth = (body: Body<'PUT interface/color-depth'>) =>
  send('PUT interface/color-depth', { body, headers: LOADING });

export const putInterfaceColorGamut = (body: Body<'PUT interface/color-gamut'>) =>
  send('PUT interface/color-gamut', { body, headers: LOADING });

export const putInterfaceColorRange = (body: Body<'PUT interface/color-range'>) =>
  send('PUT interface/color-range', { body });

export const putInterfaceColorDynamicRange = (body: Body<'PUT interface/color-dynamic-range'>) =>
  send('PUT interface/color-dynamic-range', { body });

export const putInterfaceHdr = (body: Body<'PUT interface/hdr'>, seq?: number | null) =>
  send('PUT interface/hdr', { body, seq });

export const putInterfaceResetHdr = (body: Body<'PUT interface/reset/hdr'>, { isLoading = true } = {}) =>
  send('PUT interface/reset/hdr', { body, headers: { isLoading } });

export const putInterfaceLedhdr = (body: Body<'PUT interface/ledhdr'>, seq?: number | null) =>
  send('PUT interface/ledhdr', { body, seq });

export const putInterfaceImageQuality = (body: Body<'PUT interface/image-quality'>, seq?: number | null) =>
  send('PUT interface/image-quality', { body, seq });

export const putInterfaceTestPattern = (body: Body<'PUT interface/test-pattern'>, seq?: number | null) =>
  send('PUT interface/test-pattern', { body, seq });

export const putInterfaceHdcp = (body: Body<'PUT interface/hdcp'>) => send('PUT interface/hdcp', { body });

export const putInterfaceRemoveInterlace = (body: Body<'PUT interface/remove-interlace'>) =>
  send('PUT interface/remove-interlace', { body });
