import { type ListedDevice, send } from '../client/send';
import type { Body } from '../contract/index';

/** Tells whether the stream of an input arrives. */
export const fetchInterfaceStream = (interfaceId: number, device?: ListedDevice) =>
  send('GET interface/stream', { query: { interfaceId }, target: device });

export const setInterfaceStream = (body: Body<'PUT interface/stream'>, device?: ListedDevice) =>
  send('PUT interface/stream', { body, target: device });

export const setInterfaceIp = (body: Body<'PUT interface/ip'>, device?: ListedDevice) =>
  send('PUT interface/ip', { body, target: device });

export const deleteSdpFile = (body: Body<'DELETE interface/sdp-file'>, device?: ListedDevice) =>
  send('DELETE interface/sdp-file', { body, target: device });
