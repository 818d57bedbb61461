/*
 * Binds the requests that set how screens are put out: timing, colour, HDR, position, size, mosaic
 * and edge fusion. Each constant fixes a route and, for some, an option that then holds for every
 * call.
 */
import { to } from '../client/send';

export const putScreenThumbTiming = to('PUT screen/thumb-timing');
export const putScreenTestPattern = to('PUT screen/test-pattern');
export const putScreenImageQuality = to('PUT screen/image-quality');
/**
 * Depth, space, gamut, dynamic range and the HDR reset are the requests here that carry
 * `isLoading`. A new one goes without it unless the option is written out.
 */
export const putScreenColorDepth = to('PUT screen/color-depth', { isLoading: true });
export const putScreenColorSpace = to('PUT screen/color-space', { isLoading: true });
export const putScreenColorGamut = to('PUT screen/color-gamut', { isLoading: true });
export const putScreenColorDynamicRange = to('PUT screen/color-dynamic-range', { isLoading: true });
export const putScreenHdr = to('PUT screen/hdr');
export const putScreenResetHdr = to('PUT screen/reset/hdr', { isLoading: true });
export const putScreenHdcp = to('PUT screen/hdcp');
export const setScreenThreeD = to('PUT screen/three-d');
export const putScreenBackgroundColor = to('PUT screen/background-color');
export const putScreenInterfaceLocation = to('PUT screen/interface-location');
export const postScreenPhysicalSize = to('POST vexhub/screen/physical-size');
export const postScreenEdge = to('POST vexhub/screen/edge');

/** Sets how the screens of a device keep step. */
export const putScreenGenlock = to('PUT screen/genlock');
export const putScreenMosaic = to('PUT vexhub/screen/mosaic');
export const putScreenMosaicFeather = to('PUT vexhub/screen/mosaic/feather');
/**
 * The capital F belongs to this route's text, and the POST route below is spelled without it.
 */
export const putScreenAssessEdgeFusionMode = to('PUT vexhub/screen/assess/edge-Fusion-mode');
export const postScreenEdgeFusionMode = to('POST vexhub/screen/edge-fusion-mode');
export const postScreenEdgeFusionFlag = to('POST vexhub/screen/edge-fusion-flag');
