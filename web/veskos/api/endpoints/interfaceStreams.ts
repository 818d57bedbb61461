import { to } from '../client/send';

/** Tells whether the stream of an input arrives. */
export const fetchInterfaceStream = to('GET interface/stream');
export const setInterfaceStream = to('PUT interface/stream');
export const setInterfaceIp = to('PUT interface/ip');
export const deleteSdpFile = to('DELETE interface/sdp-file');
