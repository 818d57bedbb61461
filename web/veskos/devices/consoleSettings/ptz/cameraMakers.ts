import type { MessageId } from '../../../foundation/messages/lookup';

/** The makers by the numbers of the device service, which has none for 1. */
export enum CameraManufacturer {
  HAIKANG_NEW = 0,
  DAHUA = 2,
  YUSHI = 3,
  TIANDI_WEIYE = 4,
  XIONGMAI = 5,
  JUFENG = 6,
  ZHONGWEI_SHIJI = 7,
  SHANGWEI = 8,
  TIANSHITONG = 9,
  JIWEI = 10,
  YOOSEE = 11,
  HAIKANG = 12,
  OTHER = 13,
}

interface CameraMaker {
  value: CameraManufacturer;
  /** The text of the name. A maker without it has the same name everywhere. */
  labelId?: MessageId;
  name?: string;
}

/** The makers in the order of the list from which the operator chooses. */
export const CAMERA_MAKERS: readonly CameraMaker[] = [
  { value: CameraManufacturer.HAIKANG, labelId: 'Hikvision' },
  { value: CameraManufacturer.DAHUA, labelId: 'DaHua' },
  { value: CameraManufacturer.YUSHI, labelId: 'Uniview' },
  { value: CameraManufacturer.TIANDI_WEIYE, labelId: 'Tiandy' },
  { value: CameraManufacturer.XIONGMAI, labelId: 'Xiongmai' },
  { value: CameraManufacturer.JUFENG, labelId: 'Jufeng' },
  { value: CameraManufacturer.ZHONGWEI_SHIJI, labelId: 'Jovision' },
  { value: CameraManufacturer.SHANGWEI, labelId: 'Sunywo' },
  { value: CameraManufacturer.TIANSHITONG, labelId: 'Topsee' },
  { value: CameraManufacturer.JIWEI, labelId: 'Gwell' },
  { value: CameraManufacturer.YOOSEE, name: 'YOOSEE' },
  { value: CameraManufacturer.OTHER, labelId: 'console-tab-other' },
];

const XIONGMAI_URL = 'rtsp://{ip}:{port}/user=admin&password=&channel=x&stream=0.sdp?';

/** The addresses at which the cameras of each maker offer their stream. */
export const RTSP_URL_TEMPLATES: Readonly<Partial<Record<CameraManufacturer, string>>> = {
  [CameraManufacturer.DAHUA]: 'rtsp://{ip}:{port}/cam/realmonitor?channel=x&subtype=0',
  [CameraManufacturer.YUSHI]: 'rtsp://{ip}:{port}/media/video1',
  [CameraManufacturer.TIANDI_WEIYE]: 'rtsp://{ip}:{port}/x/1',
  [CameraManufacturer.XIONGMAI]: XIONGMAI_URL,
  [CameraManufacturer.JUFENG]: XIONGMAI_URL,
  [CameraManufacturer.ZHONGWEI_SHIJI]: 'rtsp://{ip}:{port}/live0.264',
  [CameraManufacturer.SHANGWEI]: 'rtsp://{ip}:{port}/live0.264',
  [CameraManufacturer.TIANSHITONG]: 'rtsp://{ip}:{port}/mpeg4',
  [CameraManufacturer.JIWEI]: 'rtsp://{ip}:{port}/onvif1',
  [CameraManufacturer.YOOSEE]: 'rtsp://{ip}:{port}/onvif1',
  [CameraManufacturer.HAIKANG]: 'rtsp://{ip}:{port}/Streaming/Channels/101',
  [CameraManufacturer.OTHER]: 'rtsp://{ip}:{port}/',
};
