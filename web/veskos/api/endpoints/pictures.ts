import { type DeviceTarget, send } from '../client/send';

export const getPictureListDetail = (target?: DeviceTarget) => send('GET picture/list-detail', { target });

export const getPicturePartsDetail = (target?: DeviceTarget) => send('GET picture/parts-detail', { target });
