import { pause } from '../../../common/pause';
import type { Repetition } from '../../../kit/form/setting';
import { ReplyCode } from '../../foundation/enums/replyCodes';
import { logger } from '../../foundation/logging/logger';
import { type ChangeReply, cancelledReply, type Failure, type LayerReply } from '../client/serviceReply';
import { lasting, lastingAll } from '../stores/terms';
import { LATE_MS } from './confirmChange';
import { findFailure, openReply } from './openReply';

/** How long after the operator's act a change may still be sent again. Later it would come as a surprise on air. */
const REPEAT_LIMIT_MS = 5000;
const PAUSES_UNTIL_TAKEN_MS = [500, 2000, 4000];

interface Owned {
  /** Says whether the project is still that of the operator's act, where something was read between that and the change. */
  isOpen(): boolean;
}

/**
 * Sends a change that does no harm twice, such as a new value, and gives nothing once it was made. Without an answer it
 * is sent once more, unless the project was closed or a device replaced meanwhile. A device that is busy then may be at
 * work on the first request, so it is waited for. What fails after its project counts as cancelled, of which nobody is
 * told: a message would seem to be about the next project.
 *
 * An id may mean another layer after a silence, so whoever changes layers has to say whether they are still the same.
 */
export async function repeatChange<Reply extends ChangeReply>(
  send: () => Promise<Reply>,
  ...[repetition]: Reply extends LayerReply ? [Repetition & Partial<Owned>] : [Partial<Repetition & Owned>?]
): Promise<Failure | undefined> {
  const { untilTaken = false, isOpen = lasting(), isStillMeant = lastingAll() } = repetition ?? {};
  if (!isOpen()) return cancelledReply();
  const sentAtMs = performance.now();
  const isDue = () => isStillMeant() && (untilTaken || performance.now() - sentAtMs < REPEAT_LIMIT_MS);
  let wasSilent: Failure['isInDoubt'] = repetition?.wasSilent || undefined;
  for (let count = wasSilent ? 1 : 0; ; count++) {
    const failure = findFailure(openReply(await send()));
    if (!failure) return undefined;
    // A refusal after a silence may only mean that the first request was carried out.
    wasSilent ||= failure.isInDoubt;
    logger.warn('[repeatChange] a change was not taken', failure);
    const isSilence = failure.code === ReplyCode.failure;
    const isAwaited = count === 0 ? isSilence : failure.code === ReplyCode.busy;
    const pauseMs = untilTaken ? PAUSES_UNTIL_TAKEN_MS[count] : isAwaited ? count && LATE_MS : undefined;
    if (pauseMs) await pause(pauseMs);
    if (pauseMs === undefined || !isDue()) return isOpen() ? { ...failure, isInDoubt: wasSilent } : cancelledReply();
  }
}
