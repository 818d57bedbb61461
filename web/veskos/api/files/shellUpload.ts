import type { UploadAnswer } from '../../../../core/back/files/fileRequests';
import { logger } from '../../foundation/logging/logger';
import { type ServiceReply, unansweredReply } from '../client/serviceReply';

/** What the shell says of an upload that broke off. */
export const BROKEN_OFF = 103;

/** What it says when the service's reply had no code. */
const NO_CODE = 199;

/**
 * How the shell describes an error of the system when nothing has reached the device: the file cannot be read any more, as
 * after its disk was pulled out, or no connection was made.
 */
const NOT_SENT = /\b(E[A-Z]+: |connect E)/;

/** Whether the file may have arrived: the upload broke off, or its answer told nothing. */
export const isUnclear = (code: number | undefined, reason = '') =>
  (code === BROKEN_OFF || code === NO_CODE) && !NOT_SENT.test(reason);

/**
 * Gives what the shell says of an upload as the answer to a change, which can then be confirmed like any other. The shell
 * sends large files, past the page, and some of its uploads reject when the device is silent.
 */
export async function readUpload(upload: Promise<UploadAnswer> | undefined): Promise<ServiceReply> {
  const { code, message = '' } = await Promise.resolve<UploadAnswer>(upload ?? { code: BROKEN_OFF }).catch((error) => {
    logger.error('[upload by the shell]', error);
    return { code: BROKEN_OFF, message: String(error) };
  });
  return isUnclear(code, message) ? unansweredReply() : { code, message, data: undefined };
}
