import { SignalState } from '../../web/veskos/foundation/enums/interface';
import { IpcDecoderError } from '../../web/veskos/foundation/enums/ipCamera';
import { findInterface } from '../model/interfaces/lookups';
import { readEcho } from '../model/nodes/echo';
import type { DeviceState, ServiceState } from '../model/state';
import type { Scene } from './paintScene';
import { TILE_SIZE } from './sourcePicture';

const CAMERA_PATH = '/vesko/v1/vexhub/ptz/video';
const CAMERA_SIZE = { width: 256, height: 144 };

/** What a stream shows now, or nothing where there is none. Without `sn` the path is one of the service itself. */
export function findScene(state: ServiceState, path: string, sn?: string): Scene | undefined {
  if (sn === undefined) return path === CAMERA_PATH ? toCameraScene(state) : undefined;

  const device = state.devices[sn];
  const entry = device?.baseInfo.online && readEcho(device).list.find(({ url }) => url.endsWith(path));
  if (!entry) return undefined;
  const tiles = entry.echoLayout.flatMap(({ source: { sourceId, ipcLayout }, window }) =>
    ipcLayout
      ? ipcLayout.map(({ channelId }, place) => toCameraTile(device, channelId, place))
      : [{ number: sourceId, window, hasSignal: findInterface(device, sourceId)?.state !== SignalState.noSignal }],
  );
  return { width: entry.width, height: entry.height, tiles };
}

/** The cell of one IP camera in the window that all of them share. */
function toCameraTile({ ipCameraList }: DeviceState, cameraId: number, place: number): Scene['tiles'][number] {
  const columns = Math.ceil(Math.sqrt(ipCameraList.length));
  const { width, height } = TILE_SIZE;
  const window = { x: (place % columns) * width, y: Math.floor(place / columns) * height, ...TILE_SIZE };
  const state = ipCameraList.find(({ sourceId }) => sourceId === cameraId)?.state;
  return { number: cameraId, window, hasSignal: state === IpcDecoderError.EN_NO_ERROR };
}

/** What the service's own stream shows. How a page names its camera is not known, so it gets the first. */
function toCameraScene({ cameras: [camera] }: ServiceState): Scene {
  const window = { x: 0, y: 0, ...CAMERA_SIZE };
  return { ...CAMERA_SIZE, tiles: camera ? [{ number: camera.signalId, window, hasSignal: true }] : [] };
}
