import type { DeviceReport } from '../../../common/frames/index';
import { formatTag } from '../../foundation/logging/formatTag';
import { reportLogger } from '../../foundation/logging/logger';

/**
 * Logs a report that is passed on to the page. There may be a thousand a second, so the page itself has no part in it.
 */
export function logWsPushReport({ tag, header, data }: DeviceReport): void {
  const tagHex = formatTag(tag);
  // The technical headers of the frame are left out. They would fill most of every line and say nothing about the show.
  const { frameHead: _frameHead, requestHead: _requestHead, tlv1: _tlv1, ...protocolHeader } = header;
  const { traceId = tag, sn = '', seq = '' } = header;
  reportLogger.info(`[WS_PUSH]  traceId=${traceId}  tag=${tagHex} sn=${sn} seq=${seq}`, {
    tag,
    tagHex,
    protocolHeader,
    protocolData: data,
  });
}
