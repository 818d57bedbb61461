import type { FrameHead, RequestHead } from './frameFormat';
import { parseInPlace } from './parseFrame';

export interface DeviceReportHeader {
  sn?: string;
  /** The number of the request that caused the report. With -1, 0 or none, it answers no request. */
  seq?: number;
  source?: string;
  traceId?: string;
  frameHead: FrameHead;
  requestHead: RequestHead;
  tlv1: { commandCode: number; errorCode: number; dataLength: number };
  [field: string]: unknown;
}

/** A report that a device has sent, in the form in which the socket's reader hands it on. */
export interface DeviceReport {
  tag: number;
  header: DeviceReportHeader;
  /** The body of the report. Absent when it is no JSON, as in one packet of a split message. */
  data?: unknown;
}

/** Turns one WebSocket message into one report. The connection vouches for the bytes, so checksums are not read. */
export function readDeviceReport(message: ArrayBuffer | Uint8Array): DeviceReport {
  const { frameHead, requestHead, tlv1, tlv2 } = parseInPlace(message, { enableChecksum: false });
  const fields = typeof tlv1.jsonData === 'object' && !Array.isArray(tlv1.jsonData) ? tlv1.jsonData : undefined;
  const tlv1Head = {
    commandCode: tlv1.commandCode,
    errorCode: tlv1.errorCodeOrLengthHigh,
    dataLength: tlv1.actualDataLength,
  };
  // The parsed fields are changed in place, since no one else has them. To copy them would take much longer.
  const header = Object.assign(fields ?? {}, { frameHead, requestHead, tlv1: tlv1Head });
  return { tag: tlv2.commandCode, header, data: tlv2.jsonData };
}
