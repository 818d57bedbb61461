import { type ListedDevice, send } from '../client/send';
import type { Body } from '../contract/index';

export const fetchAudioMatrixDetail = (nodeId: number, device?: ListedDevice) =>
  send('GET audio/matrix-detail', { query: { nodeId }, target: device });

export const setAudioMatrixMapping = (body: Body<'POST audio/matrix-mapping'>, device?: ListedDevice) =>
  send('POST audio/matrix-mapping', { body, target: device });

export const setAudioMatrixBase = (body: Body<'POST audio/matrix-base'>, device?: ListedDevice) =>
  send('POST audio/matrix-base', { body, target: device });
