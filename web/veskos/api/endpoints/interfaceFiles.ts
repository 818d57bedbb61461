import type { ServiceRequestHeaders } from '../client/deviceHeaders';
import {
  type DeviceTarget,
  type HeaderTarget,
  type ListedDevice,
  onlyTo,
  type Reply,
  send,
  type Target,
} from '../client/send';
import type { Body, Query } from '../contract/index';

type ListDetail = 'GET interface/list-detail';

const DOWNLOAD_HEADERS: ServiceRequestHeaders = { 'Content-Type': 'application/json' };

interface InterfaceFile {
  interfaceIds: { interfaceId: number }[];
  file: Blob;
}

/** A file for several interfaces, as a form. */
function toFileOptions({ interfaceIds, file }: InterfaceFile, device?: ListedDevice) {
  const body = new FormData();
  body.append('interfaceIds', JSON.stringify(interfaceIds));
  body.append('file', file);
  return { body, headers: { contentType: 'multipart/form-data' }, target: device } as const;
}

export const putInterfaceEdidFile = (content: InterfaceFile, device?: ListedDevice) =>
  send('PUT interface/edid-file', toFileOptions(content, device));

export const putInterfaceSdpFile = (content: InterfaceFile, device?: ListedDevice) =>
  send('PUT interface/sdp-file', toFileOptions(content, device));

export const getInterfaceEdidFile = (
  { interfaceId, respondsType }: Query<'GET interface/edid-file'>,
  device?: ListedDevice,
) =>
  send('GET interface/edid-file', { query: { interfaceId, respondsType }, headers: DOWNLOAD_HEADERS, target: device });

export const getInterfaceSdpFile = (query: Query<'GET interface/sdp-file'>, device?: ListedDevice) =>
  send('GET interface/sdp-file', { query, headers: DOWNLOAD_HEADERS, target: device });

export const putInterfaceGeneral = (body: Body<'PUT interface/general'>, device?: ListedDevice) =>
  send('PUT interface/general', { body, target: device });

export const postInterfaceSendmode = (body: Body<'POST interface/sendmode'>, headers?: HeaderTarget) =>
  send('POST interface/sendmode', { body, headers });

export const putInterfaceInputDriver = (body: Body<'PUT interface/input/driver'>, device?: ListedDevice) =>
  send('PUT interface/input/driver', { body, target: device });

export const putInterfaceHdmiOutputDriver = (
  body: Body<'PUT interface/hdmi/output/driver'>,
  seq?: number | null,
  device?: ListedDevice,
) => send('PUT interface/hdmi/output/driver', { body, seq, target: device });

export const putInterfaceDpOutputDriver = (
  body: Body<'PUT interface/dp/output/driver'>,
  seq?: number | null,
  device?: ListedDevice,
) => send('PUT interface/dp/output/driver', { body, seq, target: device });

export const putInterfaceHdmiOutputMode = (
  body: Body<'PUT interface/hdmi/output/mode'>,
  seq?: number | null,
  device?: ListedDevice,
) => send('PUT interface/hdmi/output/mode', { body, seq, target: device });

export const putInterfaceReverseControl = (body: Body<'PUT interface/reverseControl'>, device?: ListedDevice) =>
  send('PUT interface/reverseControl', { body, target: device });

export const getInterfaceOutputDisplay = (
  { interfaceType }: Query<'GET interface/output-display'>,
  target?: DeviceTarget,
) => send('GET interface/output-display', { query: { interfaceType }, target });

export const postInterfaceOutputDisplay = (
  body: Body<'POST interface/output-display'>,
  target?: DeviceTarget & { seq?: number },
) => send('POST interface/output-display', { body, target, seq: target?.seq });

/** Reads the interfaces of a device, or one interface of the current device. */
export function getInterfaceListDetail(target?: DeviceTarget, query?: Query<ListDetail>): Promise<Reply<ListDetail>>;
export function getInterfaceListDetail(interfaceId: number): Promise<Reply<ListDetail>>;
export function getInterfaceListDetail(first?: DeviceTarget | number, query?: Query<ListDetail>) {
  return typeof first === 'number'
    ? send('GET interface/list-detail', { query: { online: 1, interfaceId: first }, headers: { isLoading: true } })
    : send('GET interface/list-detail', { query, target: first });
}

export const putInterfaceLinkShare = (body: Body<'PUT interface/link-share'>, headers?: HeaderTarget) =>
  send('PUT interface/link-share', { body, headers });

export const deleteInterfaceLinkShare = (body: Body<'DELETE interface/link-share'>, ...named: Target<HeaderTarget>) =>
  send('DELETE interface/link-share', { body, ...(named[0] ? { headers: named[0] } : onlyTo(...named)) });
