import type { ServiceRequestHeaders } from '../client/deviceHeaders';
import { type Addressing, type DeviceTarget, type HeaderTarget, send } from '../client/send';
import type { Body, Query } from '../contract/index';

type SmallConsole = DeviceTarget & Pick<ServiceRequestHeaders, 'Proxy'>;

const MULTIPART = { contentType: 'multipart/form-data' };

// Knobs and levers

export const fetchMidiPushDefault = () => send('GET vexhub/video-station/midi/push-default');

export const fetchTbarPosition = (headers?: HeaderTarget) =>
  send('GET vexhub/video-station/midi/tbar-position', { headers });

export const fetchTbarTolerance = (headers?: HeaderTarget) =>
  send('GET vexhub/video-station/midi/tbar-tolerance', { headers });

export const setBarCalibration = (body: Body<'PUT vexhub/video-station/bar-calibration'>, headers?: HeaderTarget) =>
  send('PUT vexhub/video-station/bar-calibration', { body, headers });

export const setMidiBarState = (body: Body<'PUT vexhub/video-station/midi/bar-state'>, headers?: HeaderTarget) =>
  send('PUT vexhub/video-station/midi/bar-state', { body, headers });

export const sendBindRequest = (
  attributes: Body<'POST vexhub/video-station/midi/binding'>['attributes'],
  headers?: HeaderTarget,
) => send('POST vexhub/video-station/midi/binding', { body: { attributes }, headers });

export const sendBarValue = (body: Body<'PUT vexhub/video-station/midi/bar-position'>) =>
  send('PUT vexhub/video-station/midi/bar-position', { body });

// Keys and their configurations

export const setKeyResponseState = (body: Body<'PUT vexhub/video-station/key/response-state'>) =>
  send('PUT vexhub/video-station/key/response-state', { body });

export const putVideoStationKeyAction = (body: Body<'PUT vexhub/video-station/key/action'>, headers?: HeaderTarget) =>
  send('PUT vexhub/video-station/key/action', { body, headers });

/** Tells the desk of a command that has taken effect without one of its keys. */
export const sendKeyCommand = (body: Body<'POST vexhub/video-station/key/command'>, headers?: HeaderTarget) =>
  send('POST vexhub/video-station/key/command', { body, headers });

export const fetchCustomKeyConfigList = (
  query: Query<'GET vexhub/video-station/key/custom-config-list'>,
  headers?: HeaderTarget,
) => send('GET vexhub/video-station/key/custom-config-list', { query, headers });

export const fetchCustomKeyConfig = (query: Query<'GET vexhub/video-station/key/custom'>, headers?: HeaderTarget) =>
  send('GET vexhub/video-station/key/custom', { query, headers });

export const getVideoStationKeyActiveCustom = (
  query: Query<'GET vexhub/video-station/key/active-custom'>,
  headers?: HeaderTarget,
) => send('GET vexhub/video-station/key/active-custom', { query, headers });

export const setActiveCustomKeyConfig = (
  body: Body<'PUT vexhub/video-station/key/active-custom-config'>,
  headers?: HeaderTarget,
) => send('PUT vexhub/video-station/key/active-custom-config', { body, headers });

export const setCustomKeyConfigAttr = (
  body: Body<'PUT vexhub/video-station/key/custom-config-attr'>,
  headers?: HeaderTarget,
) => send('PUT vexhub/video-station/key/custom-config-attr', { body, headers });

export const createCustomKeyConfig = (body: Body<'POST vexhub/video-station/key/custom'>, headers?: HeaderTarget) =>
  send('POST vexhub/video-station/key/custom', { body, headers });

export const putVideoStationKeyCustom = (body: Body<'PUT vexhub/video-station/key/custom'>, headers?: HeaderTarget) =>
  send('PUT vexhub/video-station/key/custom', { body, headers });

export const deleteCustomKeyConfig = (body: Body<'DELETE vexhub/video-station/key/custom'>, headers?: HeaderTarget) =>
  send('DELETE vexhub/video-station/key/custom', { body, headers });

export const exportCustomKeyConfig = (
  body: Body<'POST vexhub/video-station/key/custom/export'>,
  headers?: HeaderTarget,
) => send('POST vexhub/video-station/key/custom/export', { body, headers });

export const importCustomKeyConfig = (
  body: Body<'PUT vexhub/video-station/key/custom/import'>,
  headers?: HeaderTarget,
) => send('PUT vexhub/video-station/key/custom/import', { body, headers });

export function postVideoStationKeyCustomImportStream(file: Blob, target?: DeviceTarget) {
  const body = new FormData();
  body.append('configFile', file);
  return send('POST vexhub/video-station/key/custom/import-stream', { body, headers: MULTIPART, target });
}

export function postVideoStationKeyImageImport(
  { srcPath, configID }: { srcPath: string; configID: number },
  target?: DeviceTarget,
) {
  const body = new FormData();
  body.append('srcPath', srcPath);
  body.append('configID', String(configID));
  return send('POST vexhub/video-station/key/image/import', { body, headers: MULTIPART, target });
}

export const fetchConsoleList = (query: Query<'GET vexhub/console-list'>, headers?: HeaderTarget) =>
  send('GET vexhub/console-list', { query, headers });

export const shareCustomKeyConfig = (
  body: Body<'POST vexhub/video-station/key/custom/configShare'>,
  headers?: HeaderTarget,
) => send('POST vexhub/video-station/key/custom/configShare', { body, headers });

export const fetchCustomKeyLocalIp = (headers?: HeaderTarget) =>
  send('GET vexhub/video-station/key/custom/localIP', { headers });

// Habits and their key positions

export const fetchHabitList = (query: Query<'GET vexhub/video-station/habit/list'>, headers?: HeaderTarget) =>
  send('GET vexhub/video-station/habit/list', { query, headers });

export const fetchHabit = (query: Query<'GET vexhub/video-station/habit'>, headers?: HeaderTarget) =>
  send('GET vexhub/video-station/habit', { query, headers });

export const fetchHabitPositions = (query: Query<'GET vexhub/video-station/habit/positions'>, headers?: HeaderTarget) =>
  send('GET vexhub/video-station/habit/positions', { query, headers });

export const setActiveHabit = (body: Body<'PUT vexhub/video-station/habit/active'>, headers?: HeaderTarget) =>
  send('PUT vexhub/video-station/habit/active', { body, headers });

export const postVideoStationPositionSingleBinding = (
  body: Body<'POST vexhub/video-station/position/singleBinding'>,
  headers?: HeaderTarget,
) => send('POST vexhub/video-station/position/singleBinding', { body, headers });

export const postVideoStationPositionMulBinding = (
  body: Body<'POST vexhub/video-station/position/mulBinding'>,
  headers?: HeaderTarget,
) => send('POST vexhub/video-station/position/mulBinding', { body, headers });

export const postVideoStationPositionAnewBinding = (
  body: Body<'POST vexhub/video-station/position/anewBinding'>,
  headers?: HeaderTarget,
) => send('POST vexhub/video-station/position/anewBinding', { body, headers });

export const postVideoStationPositionClearBinding = (
  body: Body<'POST vexhub/video-station/position/clearBinding'>,
  headers?: HeaderTarget,
) => send('POST vexhub/video-station/position/clearBinding', { body, headers });

export const emptyPositionBinding = (
  body: Body<'POST vexhub/video-station/position/emptyBinding'>,
  headers?: HeaderTarget,
) => send('POST vexhub/video-station/position/emptyBinding', { body, headers });

export const deleteVideoStationPositionDeleteBinding = (
  body: Body<'DELETE vexhub/video-station/position/deleteBinding'>,
  headers?: HeaderTarget,
) => send('DELETE vexhub/video-station/position/deleteBinding', { body, headers });

// Small consoles

export const getVideoStationBinding = (device: SmallConsole) =>
  send('GET video-station/binding', toSmallConsole(device));

export const getVideoStationClientBinding = (device: SmallConsole) =>
  send('GET video-station/client-binding', toSmallConsole(device));

export const postVideoStationClientBinding = (body: Body<'POST video-station/client-binding'>, device: SmallConsole) =>
  send('POST video-station/client-binding', { body, ...toSmallConsole(device) });

const toSmallConsole = (device: SmallConsole): Addressing => ({
  target: device,
  headers: { 'Content-Type': 'application/json', Proxy: device.Proxy ?? '' },
});
