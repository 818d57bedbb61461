import { to } from '../client/send';

const JSON_HEADERS = { headers: { 'Content-Type': 'application/json' } } as const;

export const putInterfaceEdidFile = to('PUT interface/edid-file');
export const putInterfaceSdpFile = to('PUT interface/sdp-file');
export const getInterfaceEdidFile = to('GET interface/edid-file', JSON_HEADERS);
export const getInterfaceSdpFile = to('GET interface/sdp-file', JSON_HEADERS);
export const putInterfaceGeneral = to('PUT interface/general');
export const postInterfaceSendmode = to('POST interface/sendmode');
export const putInterfaceInputDriver = to('PUT interface/input/driver');
export const putInterfaceHdmiOutputDriver = to('PUT interface/hdmi/output/driver');
export const putInterfaceDpOutputDriver = to('PUT interface/dp/output/driver');
export const putInterfaceHdmiOutputMode = to('PUT interface/hdmi/output/mode');

/** Keeps the ratio of a multiviewer. The service knows the path only in this spelling. */
export const putInteraceMvrAspectRatioLock = to('PUT interace/mvr/aspect-ratio-lock');
export const putInterfaceReverseControl = to('PUT interface/reverseControl');
export const getInterfaceOutputDisplay = to('GET interface/output-display');
export const postInterfaceOutputDisplay = to('POST interface/output-display');

export const getInterfaceListDetail = to('GET interface/list-detail');
export const putInterfaceLinkShare = to('PUT interface/link-share');
export const deleteInterfaceLinkShare = to('DELETE interface/link-share');
