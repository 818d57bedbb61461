import { plain, to } from '../client/send';

export const postVideoStationDataSync = to('POST video-station/data-sync');
export const putVideoStationKeyMode = to('PUT vexhub/video-station/key-mode');
export const getVideoStationPeripheralLight = plain('GET vexhub/video-station/peripheral/light');
export const putVideoStationPeripheralLight = to('PUT vexhub/video-station/peripheral/light');
export const getVideoStationSystemKeySkin = plain('GET vexhub/video-station/system/key-skin');
export const putVideoStationSystemKeySkin = to('PUT vexhub/video-station/system/key-skin');
export const getVideoStationSystemDatetime = plain('GET vexhub/video-station/system/datetime');
export const putVideoStationSystemDatetime = to('PUT vexhub/video-station/system/datetime');
export const getVideoStationSystemEthernet = plain('GET vexhub/video-station/system/ethernet');
export const putVideoStationSystemEthernet = to('PUT vexhub/video-station/system/ethernet');
export const putVideoStationSystemService = to('PUT vexhub/video-station/system/service');
export const putVideoStationSystemPower = to('PUT vexhub/video-station/system/power');
export const putVideoStationSystemFileChange = to('PUT vexhub/video-station/system/fileChange');

// Without this address, a reset of the console would reach the current device.

export const postSystemFactoryReset = to('POST vexhub/system/factory-reset', { ip: '127.0.0.1' });
export const getSystemFactoryResetStatus = plain('GET vexhub/system/factory-reset/status', { ip: '127.0.0.1' });

// The smart screen

export const getVideoStationSmartscreenStaticpicture = plain('GET vexhub/video-station/smartscreen/staticpicture');
export const postVideoStationSmartscreenStaticpicture = to('POST vexhub/video-station/smartscreen/staticpicture');
export const deleteVideoStationSmartscreenStaticpicture = to('DELETE vexhub/video-station/smartscreen/staticpicture');
export const putVideoStationSmartscreenStaticpictureOrder = to(
  'PUT vexhub/video-station/smartscreen/staticpicture/order',
);
export const putVideoStationSmartscreenStaticpicture = to('PUT vexhub/video-station/smartscreen/staticpicture');
export const getVideoStationSmartscreenTimecode = plain('GET vexhub/video-station/smartscreen/timecode');
export const putVideoStationSmartscreenTimecodeCapture = plain('PUT vexhub/video-station/smartscreen/timecode/capture');
export const putVideoStationSmartscreenTimecodePlaystate = to(
  'PUT vexhub/video-station/smartscreen/timecode/playstate',
);
export const putVideoStationSmartscreenTimecodeSource = to('PUT vexhub/video-station/smartscreen/timecode/source');
export const putVideoStationSmartscreenTimecodeTime = to('PUT vexhub/video-station/smartscreen/timecode/time');
export const putVideoStationSmartscreenTimecodeStartEndTime = to(
  'PUT vexhub/video-station/smartscreen/timecode/start-endTime',
);
export const putVideoStationSmartscreenTimecodeFps = to('PUT vexhub/video-station/smartscreen/timecode/fps');
export const putVideoStationSmartscreenTimecodeMemory = to('PUT vexhub/video-station/smartscreen/timecode/memory');
export const getVideoStationFileSmartFileList = plain('GET vexhub/video-station/file/smart-file-list');
export const postVideoStationFileSmartFileAdd = to('POST vexhub/video-station/file/smart-file-add');
export const deleteVideoStationFileSmartFileDel = to('DELETE vexhub/video-station/file/smart-file-del');
export const putVideoStationFileSmartFileUpdate = to('PUT vexhub/video-station/file/smart-file-update');

// Cameras and media servers

export const getPtzListDetail = plain('GET vexhub/ptz/list-detail');
export const postPtzSignalAdd = to('POST vexhub/ptz/signal-add');
export const putPtzSignalModify = to('PUT vexhub/ptz/signal-modify');
export const deletePtzSignalDelete = to('DELETE vexhub/ptz/signal-delete');
export const getMediaListThumb = plain('GET vexhub/media/list-thumb');
export const getMediaListDetail = to('GET vexhub/media/list-detail');
export const deleteMediaMediaDelete = to('DELETE vexhub/media/media-delete');
export const putMediaKeyBind = to('PUT vexhub/media/key-bind');
export const putMediaKeyUnbind = to('PUT vexhub/media/key-unbind');
export const putMediaProgramPlay = to('PUT vexhub/media/program-play');

// Keyboard and mouse of remote computers

export const getMediaKvmPreset = plain('GET vexhub/media/kvm-preset');
export const postMediaKvmPreset = to('POST vexhub/media/kvm-preset');
export const putMediaKvmPreset = to('PUT vexhub/media/kvm-preset');
export const deleteMediaKvmPreset = to('DELETE vexhub/media/kvm-preset');
export const putMediaKvmPresetActive = to('PUT vexhub/media/kvm-preset-active');
export const getMediaMediaState = plain('GET vexhub/media/media-state');
export const putMediaMediaOnOff = plain('PUT vexhub/media/media-onOff');
