/*
 * Binds the contract's audio matrix keys to functions that send the requests.
 */
import { to } from '../client/send';

export const fetchAudioMatrixDetail = to('GET audio/matrix-detail');
export const setAudioMatrixMapping = to('POST audio/matrix-mapping');
export const setAudioMatrixBase = to('POST audio/matrix-base');
