import { logger } from '../../foundation/logging/logger';
import { type ServiceReply, unansweredReply } from '../client/serviceReply';

/** What the shell says of an upload that broke off. */
export const BROKEN_OFF = 103;

/** What it says when the service's reply had no code. */
const NO_CODE = 199;

/** Whether the file may have arrived: the upload broke off, or its answer told nothing. */
export const isUnclear = (code: number | undefined) => code === BROKEN_OFF || code === NO_CODE;

/**
 * Gives what the shell says of an upload as the answer to a change, which can then be confirmed like any other. The shell
 * sends large files, past the page, and some of its uploads reject when the device is silent.
 */
export const readUpload = (upload: Promise<{ code: number }> | undefined): Promise<ServiceReply> =>
  Promise.resolve(upload ?? { code: BROKEN_OFF }).then(
    ({ code }) => (isUnclear(code) ? unansweredReply() : { code, message: '', data: undefined }),
    (error: unknown) => {
      logger.error('[upload by the shell]', error);
      return unansweredReply();
    },
  );
