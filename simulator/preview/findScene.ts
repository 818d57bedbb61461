import { SignalState } from '../../web/veskos/foundation/enums/interface';
import { findInterface } from '../model/interfaces/lookups';
import { getEchoPath, readEcho } from '../model/nodes/echo';
import type { ServiceState } from '../model/state';
import type { Scene } from './paintScene';

const CAMERA_PATH = '/vesko/v1/vexhub/ptz/video';
const CAMERA_SIZE = { width: 256, height: 144 };

/** Nothing where no stream is to be had now. Without `sn` the path is one of the service itself. */
export function findScene(state: ServiceState, path: string, sn?: string): Scene | undefined {
  if (sn === undefined) return path === CAMERA_PATH ? toCameraScene(state) : undefined;

  const device = state.devices[sn];
  if (!device?.baseInfo.online || getEchoPath(device) !== path) return undefined;
  const [entry] = readEcho(device).list;
  if (!entry) return undefined;
  const tiles = entry.echoLayout.map(({ source: { sourceId }, window }) => ({
    number: sourceId,
    window,
    hasSignal: findInterface(device, sourceId)?.state !== SignalState.noSignal,
  }));
  return { width: entry.width, height: entry.height, tiles };
}

/** It is not known how a page names the camera that it wants to see, so it gets the first. */
function toCameraScene({ cameras: [camera] }: ServiceState): Scene {
  const window = { x: 0, y: 0, ...CAMERA_SIZE };
  return { ...CAMERA_SIZE, tiles: camera ? [{ number: camera.signalId, window, hasSignal: true }] : [] };
}
