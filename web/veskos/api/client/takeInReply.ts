import { isEqual } from '../../../common/isEqual';
import { ReplyCode } from '../../foundation/enums/replyCodes';
import type { Endpoint } from '../contract/endpoint';
import { makeWhole, UNUSABLE } from '../contract/records/shape';
import { CALIBRATION_OK_CODES, type ServiceReply } from './serviceReply';

/**
 * Makes the data of a reply whole by the shape that the endpoint table gives it. Data without a shape stays as it is.
 */
export function takeInReply(
  { reply: { shape } = {} }: Endpoint,
  reply: ServiceReply,
  noteDropped: (item: unknown) => void,
): ServiceReply {
  if (!shape || !CALIBRATION_OK_CODES.includes(reply.code)) return reply;
  // An empty record is the service's word for nothing, and no entry of a list.
  const isNothing = shape.kind === 'list' && isEqual(reply.data, {});
  const data = makeWhole(shape, isNothing ? undefined : reply.data, noteDropped);
  if (data === UNUSABLE) return { code: ReplyCode.badParameter, message: 'unreadable reply', data: reply.data };
  return data === reply.data ? reply : { ...reply, data };
}
