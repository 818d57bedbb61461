import type { DeviceRequestHeaders, ServiceRequestHeaders } from '../client/deviceHeaders';
import { onlyTo, type Reply, send, type Target } from '../client/send';
import type { Body, Query } from '../contract/index';

type ListDetail = 'GET interface/list-detail';

const DOWNLOAD_HEADERS: ServiceRequestHeaders = { 'Content-Type': 'application/json' };

export function putInterfaceEdidFile({ interfaceIds, file }: { interfaceIds: { interfaceId: number }[]; file: Blob }) {
  const body = new FormData();
  body.append('interfaceIds', JSON.stringify(interfaceIds));
  body.append('file', file);
  return send('PUT interface/edid-file', { body, headers: { contentType: 'multipart/form-data' } });
}

export const getInterfaceEdidFile = ({ interfaceId, respondsType }: Query<'GET interface/edid-file'>) =>
  send('GET interface/edid-file', { query: { interfaceId, respondsType }, headers: DOWNLOAD_HEADERS });

export const getInterfaceSdpFile = (query: Query<'GET interface/sdp-file'>) =>
  send('GET interface/sdp-file', { query, headers: DOWNLOAD_HEADERS });

export const putInterfaceGeneral = (body: Body<'PUT interface/general'>) => send('PUT interface/general', { body });

export const postInterfaceSendmode = (body: Body<'POST interface/sendmode'>, headers?: ServiceRequestHeaders) =>
  send('POST interface/sendmode', { body, headers });

export const putInterfaceInputDriver = (body: Body<'PUT interface/input/driver'>) =>
  send('PUT interface/input/driver', { body });

export const putInterfaceHdmiOutputDriver = (body: Body<'PUT interface/hdmi/output/driver'>, seq?: number | null) =>
  send('PUT interface/hdmi/output/driver', { body, seq });

export const putInterfaceDpOutputDriver = (body: Body<'PUT interface/dp/output/driver'>, seq?: number | null) =>
  send('PUT interface/dp/output/driver', { body, seq });

export const putInterfaceHdmiOutputMode = (body: Body<'PUT interface/hdmi/output/mode'>, seq?: number | null) =>
  send('PUT interface/hdmi/output/mode', { body, seq });

export const putInteraceMvrAspectRatioLock = (body: Body<'PUT interace/mvr/aspect-ratio-lock'>) =>
  send('PUT interace/mvr/aspect-ratio-lock', { body });

export const putInterfaceReverseControl = (body: Body<'PUT interface/reverseControl'>) =>
  send('PUT interface/reverseControl', { body });

export const getInterfaceOutputDisplay = (
  { interfaceType }: Query<'GET interface/output-display'>,
  target?: DeviceRequestHeaders,
) => send('GET interface/output-display', { query: { interfaceType }, target });

export const postInterfaceOutputDisplay = (
  body: Body<'POST interface/output-display'>,
  target?: DeviceRequestHeaders & { seq?: number },
) => send('POST interface/output-display', { body, target, seq: target?.seq });

/** The interfaces of a device, or one interface of the current device. */
export function getInterfaceListDetail(
  target?: DeviceRequestHeaders,
  query?: Query<ListDetail>,
): Promise<Reply<ListDetail>>;
export function getInterfaceListDetail(interfaceId: number): Promise<Reply<ListDetail>>;
export function getInterfaceListDetail(first?: DeviceRequestHeaders | number, query?: Query<ListDetail>) {
  return typeof first === 'number'
    ? send('GET interface/list-detail', { query: { online: 1, interfaceId: first }, headers: { isLoading: true } })
    : send('GET interface/list-detail', { query, target: first });
}

export const putInterfaceLinkShare = (body: Body<'PUT interface/link-share'>, headers?: ServiceRequestHeaders) =>
  send('PUT interface/link-share', { body, headers });

export const deleteInterfaceLinkShare = (
  body: Body<'DELETE interface/link-share'>,
  ...named: Target<ServiceRequestHeaders>
) => send('DELETE interface/link-share', { body, ...(named[0] ? { headers: named[0] } : onlyTo(...named)) });
