import { isRecord } from '../../../common/isRecord';
import { ReplyCode } from '../../foundation/enums/replyCodes';

export interface Success<Data> {
  code: ReplyCode.success;
  message: string;
  data: Data;
}

export interface Failure {
  code: number;
  message: string;
  data: unknown;
  /** Whether no answer came at all. Further requests would only wait in vain as well. */
  isUnanswered?: true;
  /** Whether this was only a reading. A change that waits for it was not sent, and so is not in doubt. */
  isOfReading?: true;
  /** Whether the devices may have made the change all the same, and cannot be asked. */
  isInDoubt?: true;
}

/**
 * The answer to a request. Every request resolves with one, also when it has failed. The `data` has a type only after
 * `isSuccess`.
 */
export type ServiceReply<Data = unknown> = Success<Data> | Failure;

declare const dataOf: unique symbol;

/**
 * The answer to a request that changes something, which `isSuccess` does not take. Without an answer the change may have
 * been made all the same, so only `confirmChange`, `repeatChange` and the settings open one.
 */
export interface ChangeReply<Data = unknown> {
  readonly message: string;
  /** Only carries the type. */
  readonly [dataOf]?: Data;
}

/** The answer to a change of layers, whose ids a device gives to others. */
export interface LayerReply<Data = unknown> extends ChangeReply<Data> {
  /** Only carries the type. */
  readonly isOfLayers: true;
}

/** The answer to a request of either kind. */
export type AnyReply<Data = unknown> = ServiceReply<Data> | ChangeReply<Data>;

export const isSuccess = <Data>(reply: ServiceReply<Data>): reply is Success<Data> => reply.code === ReplyCode.success;

/** What the service answers when it has read a lever. */
export const CALIBRATION_OK_CODES: readonly number[] = [200, ReplyCode.success];

/** Takes an answer for a reply, also when its code comes as a text. Gives nothing when the answer is none. */
export function toReply(answer: unknown): ServiceReply | undefined {
  if (!isRecord(answer)) return undefined;
  const reply = answer as unknown as ServiceReply;
  return typeof answer.code === 'string' && answer.code ? { ...reply, code: Number(answer.code) } : reply;
}

export const toFailure = (reply: ServiceReply): Failure | undefined => (isSuccess(reply) ? undefined : reply);

/**
 * Says whether the service has refused the token of a request. It has no code of its own for this, so the message is
 * searched.
 */
export const isTokenRefusal = (reply: ServiceReply) =>
  !isSuccess(reply) && /token|unauthori[sz]ed/i.test(String(reply.message));

/** Makes the reply for a request that the service has not answered. */
export const failedReply = (message = '服务器端出现问题,请看日志'): Failure => ({
  code: ReplyCode.failure,
  message,
  data: '',
});

export const unansweredReply = (): Failure => ({ ...failedReply(), isUnanswered: true });

export const cancelledReply = (): Failure => ({
  code: ReplyCode.cancelled,
  message: 'fetch 取消了这次请求 ',
  data: '',
});
