import { SystemServiceAction, type SystemServiceIndex } from '../../foundation/enums/consoleSettings';
import type { PowerMode } from '../../foundation/enums/device';
import { OnOff } from '../../foundation/enums/screen';
import type { RequestControls } from '../client/httpClients';
import { type HeaderTarget, send } from '../client/send';
import type { Body, Query } from '../contract/index';

/** The option of a caller that wants to hear of a time-out as well. */
type TimeoutWatch = Pick<RequestControls, 'onTimeoutExtra'>;

/** The address of the console itself. Without it, a reset of the console would reach the current device. */
const THIS_COMPUTER = { ip: '127.0.0.1' };

export const postVideoStationDataSync = (
  body: Body<'POST video-station/data-sync'>,
  headers: HeaderTarget,
  watch?: TimeoutWatch,
) => send('POST video-station/data-sync', { body, headers, ...watch });

export const getVideoStationPeripheralLight = () => send('GET vexhub/video-station/peripheral/light');

export const putVideoStationPeripheralLight = (
  body: Body<'PUT vexhub/video-station/peripheral/light'>,
  watch?: TimeoutWatch,
) => send('PUT vexhub/video-station/peripheral/light', { body, ...watch });

export const getVideoStationSystemKeySkin = () => send('GET vexhub/video-station/system/key-skin');

export const putVideoStationSystemKeySkin = (
  body: Body<'PUT vexhub/video-station/system/key-skin'>,
  watch?: TimeoutWatch,
) => send('PUT vexhub/video-station/system/key-skin', { body, ...watch });

export const getVideoStationSystemDatetime = () => send('GET vexhub/video-station/system/datetime');

export const putVideoStationSystemDatetime = (
  body: Body<'PUT vexhub/video-station/system/datetime'>,
  watch?: TimeoutWatch,
) => send('PUT vexhub/video-station/system/datetime', { body, ...watch });

export const getVideoStationSystemEthernet = () => send('GET vexhub/video-station/system/ethernet');

export const putVideoStationSystemEthernet = (
  body: Body<'PUT vexhub/video-station/system/ethernet'>,
  watch?: TimeoutWatch,
) => send('PUT vexhub/video-station/system/ethernet', { body, ...watch });

export const putVideoStationSystemService = (index: SystemServiceIndex) =>
  send('PUT vexhub/video-station/system/service', { body: { action: SystemServiceAction.OFF, index } });

export const putVideoStationSystemPower = (mode: PowerMode) =>
  send('PUT vexhub/video-station/system/power', { body: { mode } });

export const postSystemFactoryReset = (body: Body<'POST vexhub/system/factory-reset'>, watch?: TimeoutWatch) =>
  send('POST vexhub/system/factory-reset', { body, headers: THIS_COMPUTER, ...watch });

export const getSystemFactoryResetStatus = () =>
  send('GET vexhub/system/factory-reset/status', { headers: THIS_COMPUTER });

// The smart screen

export const getVideoStationSmartscreenStaticpicture = () => send('GET vexhub/video-station/smartscreen/staticpicture');

export function postVideoStationSmartscreenStaticpicture(files: readonly Blob[]) {
  const body = new FormData();
  for (const file of files) body.append('file', file);
  return send('POST vexhub/video-station/smartscreen/staticpicture', {
    body,
    headers: { contentType: 'multipart/form-data' },
  });
}

export const deleteVideoStationSmartscreenStaticpicture = (ids: number[]) =>
  send('DELETE vexhub/video-station/smartscreen/staticpicture', { body: { ids } });

export const putVideoStationSmartscreenStaticpictureOrder = (
  body: Body<'PUT vexhub/video-station/smartscreen/staticpicture/order'>,
  watch?: TimeoutWatch,
) => send('PUT vexhub/video-station/smartscreen/staticpicture/order', { body, ...watch });

export const putVideoStationSmartscreenStaticpicture = (
  body: Body<'PUT vexhub/video-station/smartscreen/staticpicture'>,
  seq?: number,
  watch?: TimeoutWatch,
) => send('PUT vexhub/video-station/smartscreen/staticpicture', { body, seq, ...watch });

export const getVideoStationSmartscreenTimecode = () => send('GET vexhub/video-station/smartscreen/timecode');

export const putVideoStationSmartscreenTimecodeCapture = () =>
  send('PUT vexhub/video-station/smartscreen/timecode/capture');

export const putVideoStationSmartscreenTimecodePlaystate = (
  body: Body<'PUT vexhub/video-station/smartscreen/timecode/playstate'>,
  watch?: TimeoutWatch,
) => send('PUT vexhub/video-station/smartscreen/timecode/playstate', { body, ...watch });

export const putVideoStationSmartscreenTimecodeSource = (
  body: Body<'PUT vexhub/video-station/smartscreen/timecode/source'>,
  watch?: TimeoutWatch,
) => send('PUT vexhub/video-station/smartscreen/timecode/source', { body, ...watch });

export const putVideoStationSmartscreenTimecodeTime = (
  body: Body<'PUT vexhub/video-station/smartscreen/timecode/time'>,
  watch?: TimeoutWatch,
) => send('PUT vexhub/video-station/smartscreen/timecode/time', { body, ...watch });

export const putVideoStationSmartscreenTimecodeStartEndTime = (
  body: Body<'PUT vexhub/video-station/smartscreen/timecode/start-endTime'>,
  watch?: TimeoutWatch,
) => send('PUT vexhub/video-station/smartscreen/timecode/start-endTime', { body, ...watch });

export const putVideoStationSmartscreenTimecodeFps = (
  body: Body<'PUT vexhub/video-station/smartscreen/timecode/fps'>,
  watch?: TimeoutWatch,
) => send('PUT vexhub/video-station/smartscreen/timecode/fps', { body, ...watch });

export const putVideoStationSmartscreenTimecodeMemory = (
  body: Body<'PUT vexhub/video-station/smartscreen/timecode/memory'>,
  watch?: TimeoutWatch,
) => send('PUT vexhub/video-station/smartscreen/timecode/memory', { body, ...watch });

export const getVideoStationFileSmartFileList = () => send('GET vexhub/video-station/file/smart-file-list');

export const postVideoStationFileSmartFileAdd = (
  body: Body<'POST vexhub/video-station/file/smart-file-add'>,
  watch?: TimeoutWatch,
) => send('POST vexhub/video-station/file/smart-file-add', { body, ...watch });

export const deleteVideoStationFileSmartFileDel = (
  body: Body<'DELETE vexhub/video-station/file/smart-file-del'>,
  watch?: TimeoutWatch,
) => send('DELETE vexhub/video-station/file/smart-file-del', { body, ...watch });

export const putVideoStationFileSmartFileUpdate = (
  body: Body<'PUT vexhub/video-station/file/smart-file-update'>,
  watch?: TimeoutWatch,
) => send('PUT vexhub/video-station/file/smart-file-update', { body, ...watch });

// Cameras and media servers

export const getPtzListDetail = () => send('GET vexhub/ptz/list-detail');

export const postPtzSignalAdd = (body: Body<'POST vexhub/ptz/signal-add'>, watch?: TimeoutWatch) =>
  send('POST vexhub/ptz/signal-add', { body, ...watch });

export const putPtzSignalModify = (body: Body<'PUT vexhub/ptz/signal-modify'>, watch?: TimeoutWatch) =>
  send('PUT vexhub/ptz/signal-modify', { body, ...watch });

export const deletePtzSignalDelete = (body: Body<'DELETE vexhub/ptz/signal-delete'>, watch?: TimeoutWatch) =>
  send('DELETE vexhub/ptz/signal-delete', { body, ...watch });

export const getMediaListThumb = () => send('GET vexhub/media/list-thumb');

export const getMediaListDetail = (query: Query<'GET vexhub/media/list-detail'>, watch?: TimeoutWatch) =>
  send('GET vexhub/media/list-detail', { query, ...watch });

export const deleteMediaMediaDelete = (serverId: number) =>
  send('DELETE vexhub/media/media-delete', { body: [serverId] });

export const putMediaKeyBind = (body: Body<'PUT vexhub/media/key-bind'>, watch?: TimeoutWatch) =>
  send('PUT vexhub/media/key-bind', { body, ...watch });

export const putMediaKeyUnbind = (body: Body<'PUT vexhub/media/key-unbind'>, watch?: TimeoutWatch) =>
  send('PUT vexhub/media/key-unbind', { body, ...watch });

// Keyboard and mouse of remote computers

export const getMediaKvmPreset = () => send('GET vexhub/media/kvm-preset');

export const postMediaKvmPreset = (body: Body<'POST vexhub/media/kvm-preset'>) =>
  send('POST vexhub/media/kvm-preset', { body });

export const putMediaKvmPreset = (body: Body<'PUT vexhub/media/kvm-preset'>) =>
  send('PUT vexhub/media/kvm-preset', { body });

export const deleteMediaKvmPreset = (ids: number[]) => send('DELETE vexhub/media/kvm-preset', { body: ids });

export const putMediaKvmPresetActive = (id: number) =>
  send('PUT vexhub/media/kvm-preset-active', { body: { id, active: OnOff.on } });

export const getMediaMediaState = () => send('GET vexhub/media/media-state');

export const putMediaMediaOnOff = () => send('PUT vexhub/media/media-onOff');
