/*
 * Binds the contract's correction keys to functions that send the requests, covering screens,
 * cabinets, coefficients and seams. Exports written through the desktop shell are sent from
 * `correctionExport.ts` instead.
 */
import { plain, to } from '../client/send';

export const putCorrectionScreenSwitch = to('PUT vexhub/correction/screen/switch');
/**
 * Has the same path as the setter above; only the method in the key differs. It takes `{ screenId
 * }` and answers with `enable` and `switchMode` in `data`.
 */
export const getCorrectionScreenSwitch = to('GET vexhub/correction/screen/switch');
export const putCorrectionScreen = to('PUT vexhub/correction/screen');
export const putCabinetCorrectionAvgcoefficient = to('PUT vexhub/cabinet/correction/avgcoefficient');
export const getCabinetCorrectionIsHiddenCursor = plain('GET cabinet/correction/is-hidden-cursor');
export const postCorrectionCabinetCoefficient = to('POST vexhub/correction/cabinet/coefficient');
export const requestCabinetCoefficientOp = to('PUT vexhub/correction/coefficient-op');
export const sendCorrectionDisplayMode = to('PUT vexhub/correction/display-mode');
export const putCorrectionSeam = to('PUT vexhub/correction/seam');
export const putCorrectionSolidify = to('PUT vexhub/correction/solidify');

/** Gives the file with the coefficients of a cabinet. */
export const getCabinetCorrectionFile = to('GET cabinet/correction/avgcoefficient');
