import { CONSOLE_CREATE_SEQ } from '../../foundation/config/requestConstants';

/** Where a report comes from. */
export interface Reporter {
  sn: string;
  seq?: number;
  /** Whether the report answers a request of this console. */
  isOwn: boolean;
}

/**
 * Whether an object was created by a press on a free key of the desk. It is not shown before that key is known, or it
 * would flash up on the first free one.
 */
export const isCreatedOnKey = ({ isOwn, seq }: Reporter) => isOwn && Number(seq) === CONSOLE_CREATE_SEQ;
