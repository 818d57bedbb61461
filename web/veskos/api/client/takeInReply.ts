import { ReplyCode } from '../../foundation/enums/replyCodes';
import type { Endpoint } from '../contract/endpoint';
import { makeWhole, UNUSABLE } from '../contract/records/shape';
import { isSuccess, type ServiceReply } from './serviceReply';

/** Makes the data of a reply whole by the shape that the endpoint table gives it. Data without a shape stays as it is. */
export function takeInReply(
  { reply: { shape } = {} }: Endpoint,
  reply: ServiceReply,
  noteDropped: (item: unknown) => void,
): ServiceReply {
  if (!shape || !isSuccess(reply)) return reply;
  const data = makeWhole(shape, reply.data, noteDropped);
  if (data === UNUSABLE) return { code: ReplyCode.badParameter, message: 'unreadable reply', data: reply.data };
  return data === reply.data ? reply : { ...reply, data };
}
