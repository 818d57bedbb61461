import { type ListedDevice, send } from '../client/send';
import type { Body, Query } from '../contract/index';

type DisplayModeBody = Body<'PUT vexhub/correction/display-mode'>;

/** What the correction panel works on. */
export interface CorrectionScreens extends Pick<DisplayModeBody, 'screenIds'> {
  canvasInfoList?: readonly unknown[];
}

export const putCorrectionScreenSwitch = (body: Body<'PUT vexhub/correction/screen/switch'>) =>
  send('PUT vexhub/correction/screen/switch', { body });

export const getCorrectionScreenSwitch = ({ screenId }: Query<'GET vexhub/correction/screen/switch'>) =>
  send('GET vexhub/correction/screen/switch', { query: { screenId } });

export const putCorrectionScreen = (screenId: string | number) =>
  send('PUT vexhub/correction/screen', { query: { screenId } });

export const putCabinetCorrectionAvgcoefficient = (body: Body<'PUT vexhub/cabinet/correction/avgcoefficient'>) =>
  send('PUT vexhub/cabinet/correction/avgcoefficient', { body });

export const getCabinetCorrectionIsHiddenCursor = (device?: ListedDevice) =>
  send('GET cabinet/correction/is-hidden-cursor', { target: device });

export const postCorrectionCabinetCoefficient = (body: Body<'POST vexhub/correction/cabinet/coefficient'>) =>
  send('POST vexhub/correction/cabinet/coefficient', { body });

export const requestCabinetCoefficientOp = (body: Body<'PUT vexhub/correction/coefficient-op'>) =>
  send('PUT vexhub/correction/coefficient-op', { body });

export const sendCorrectionDisplayMode = (body: DisplayModeBody) =>
  send('PUT vexhub/correction/display-mode', { body });

export const putCorrectionSeam = (body: Body<'PUT vexhub/correction/seam'>) =>
  send('PUT vexhub/correction/seam', { body });

export const putCorrectionSolidify = (body: Body<'PUT vexhub/correction/solidify'>) =>
  send('PUT vexhub/correction/solidify', { body });

/** Gives the file with the coefficients of a cabinet. */
export const getCabinetCorrectionFile = (query: Query<'GET cabinet/correction/avgcoefficient'>, device: ListedDevice) =>
  send('GET cabinet/correction/avgcoefficient', { query, target: device });
