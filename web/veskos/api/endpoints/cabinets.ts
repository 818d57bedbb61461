import { plain, to } from '../client/send';

export const postCabinetDisplayMode = to('POST vexhub/cabinet/display-mode');
export const postCabinetIndicatorLightState = to('POST vexhub/cabinet/indicator-light-state');
export const postCabinetBrightDecayEnable = to('POST vexhub/cabinet/bright-decay-enable');
export const postCabinetBrightnessOverdrive = to('POST vexhub/cabinet/brightness-overdrive');
export const postCabinetTestPattern = to('POST vexhub/cabinet/test-pattern');
export const postCabinetPrestoreimage = to('POST vexhub/cabinet/prestoreimage');
export const putCabinetRefresh = to('PUT cabinet/refresh');
export const putCabinetDeviceMapping = to('PUT cabinet/device-mapping');
export const postCabinetLocate = to('POST cabinet/locate');
export const putCabinetSolid = to('PUT cabinet/solid');
export const fetchCabinetInfo = plain('GET cabinet/info-v2');
export const putCabinetRestart = to('PUT cabinet/restart');
export const getCabinetConfig = to('GET cabinet/config');
export const putCabinetConfig = to('PUT cabinet/config');

/** Uploads a file to the library of a device, or firmware into its cabinets. */
export const postCabinetUpgrade = to('POST vexhub/cabinet/upgrade');

/** Gives the file of a library entry. */
export const getCabinetBcpExport = to('GET cabinet/bcp/export');

/** Asks whether dust has to be cleared from the device. */
export const requestClearGrayState = plain('GET vexhub/cabinet/clear-gray');

/** Tells the device that its dust has been cleared. */
export const requestClearGrayDone = plain('POST vexhub/cabinet/clear-gray');
