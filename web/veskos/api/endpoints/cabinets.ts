import type { OnOff } from '../../foundation/enums/screen';
import { type DeviceTarget, type HeaderTarget, type ListedDevice, send } from '../client/send';
import type { Body, Query } from '../contract/index';

export const postCabinetDisplayMode = (body: Body<'POST vexhub/cabinet/display-mode'>, seq?: number) =>
  send('POST vexhub/cabinet/display-mode', { body, seq });

export const postCabinetIndicatorLightState = (body: Body<'POST vexhub/cabinet/indicator-light-state'>, seq?: number) =>
  send('POST vexhub/cabinet/indicator-light-state', { body, seq });

export const postCabinetBrightDecayEnable = (body: Body<'POST vexhub/cabinet/bright-decay-enable'>, seq?: number) =>
  send('POST vexhub/cabinet/bright-decay-enable', { body, seq });

export const postCabinetBrightnessOverdrive = (body: Body<'POST vexhub/cabinet/brightness-overdrive'>) =>
  send('POST vexhub/cabinet/brightness-overdrive', { body });

export const postCabinetTestPattern = (body: Body<'POST vexhub/cabinet/test-pattern'>) =>
  send('POST vexhub/cabinet/test-pattern', { body });

export const postCabinetPrestoreimage = (body: Body<'POST vexhub/cabinet/prestoreimage'>) =>
  send('POST vexhub/cabinet/prestoreimage', { body });

export const putCabinetRefresh = (body: Body<'PUT cabinet/refresh'>, headers?: HeaderTarget) =>
  send('PUT cabinet/refresh', { body, headers });

export const putCabinetDeviceMapping = (canvasIDs: number[], enable: OnOff, headers?: HeaderTarget) =>
  send('PUT cabinet/device-mapping', { body: { enable, canvasIDs }, headers });

export const postCabinetLocate = (body: Body<'POST cabinet/locate'>, device?: ListedDevice) =>
  send('POST cabinet/locate', { body, target: device });

export const putCabinetSolid = (body: Body<'PUT cabinet/solid'>, target: DeviceTarget) =>
  send('PUT cabinet/solid', { body, target });

export const fetchCabinetInfo = (target?: DeviceTarget) => send('GET cabinet/info-v2', { target });

export const putCabinetRestart = (body: Body<'PUT cabinet/restart'>, device: ListedDevice) =>
  send('PUT cabinet/restart', { body, target: device });

export const getCabinetConfig = (query: Query<'GET cabinet/config'>, device: ListedDevice) =>
  send('GET cabinet/config', { query, target: device });

export const putCabinetConfig = (body: Body<'PUT cabinet/config'>, device: ListedDevice) =>
  send('PUT cabinet/config', { body, target: device });

/** Uploads a file to the library of a device, or firmware into its cabinets. */
export function postCabinetUpgrade(query: Query<'POST vexhub/cabinet/upgrade'>, file: File) {
  const body = new FormData();
  body.append('file', file, file.name);
  return send('POST vexhub/cabinet/upgrade', { query, body, sn: query.sn });
}

/** Gives the file of a library entry. */
export const getCabinetBcpExport = (query: Query<'GET cabinet/bcp/export'>, device: ListedDevice) =>
  send('GET cabinet/bcp/export', { query, target: device });

/** Asks whether dust has to be cleared from the device. */
export const requestClearGrayState = (target: DeviceTarget) => send('GET vexhub/cabinet/clear-gray', { target });

/** Tells the device that its dust has been cleared. */
export const requestClearGrayDone = (target: DeviceTarget) => send('POST vexhub/cabinet/clear-gray', { target });
