import { to } from '../client/send';

export const postVirtualClose = to('POST virtual/close');

/** Replaces all the cards of a virtual device. */
export const putVirtualSubcards = to('PUT virtual/subcards');
