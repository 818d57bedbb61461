import type { Failure } from '../../../api/client/serviceReply';

/** The service's own words, for the middle of a sentence. They are what the maker's support asks for. */
export const toReason = ({ code, message }: Failure) => (message ? `${message} (${code})` : String(code));
