import { BoardModelId, DeviceType } from '../../../web/veskos/foundation/enums/device';
import { InterfaceType } from '../../../web/veskos/foundation/enums/interface';
import { DeviceReportTag } from '../../../web/veskos/foundation/enums/reportTags';
import { EchoStatus } from '../../../web/veskos/foundation/enums/screen';
import { LayerSourceType, SourceLinkMode } from '../../../web/veskos/foundation/enums/source';
import type { EchoEntry } from '../../../web/veskos/foundation/types/echo';
import { TILE_SIZE } from '../../preview/sourcePicture';
import { CAMERA_DECODER } from '../interfaces/describeCamera';
import { isInput } from '../interfaces/lookups';
import type { DeviceState } from '../state';
import type { Step } from '../transact';
import { isPresent } from './lookups';

const { input, internal } = LayerSourceType;
const ECHO_PATH = '/echo/0';
const CAMERA_ECHO_PATH = '/echo/cameras';

/** How many inputs the preview shows. With more, the picture would get too large to be coded. */
const MOST_INPUTS = 64;

/** The path at which the device serves the stream of its inputs, on its own address. */
export const getEchoPath = ({ echoPath = ECHO_PATH }: DeviceState) => echoPath;

/** The distance between two pictures. They begin on the 16-pixel grid of the coding, with black between neighbours. */
const PITCH = { x: 144, y: 80 };

/** The preview streams: one with the inputs, and one with the IP cameras where a card decodes them. */
export function readEcho(device: DeviceState): { status: EchoStatus; list: EchoEntry[] } {
  const pictures = [layOutInputs(device), layOutCameras(device)].filter((picture) => picture !== undefined);
  const list = pictures.map(({ path, ...picture }, index) => ({
    index,
    id: index,
    url: getEchoUrl(device, path),
    ...picture,
  }));
  return { status: list.length > 0 ? EchoStatus.completed : EchoStatus.idle, list };
}

type EchoPicture = Pick<EchoEntry, 'width' | 'height' | 'echoLayout'> & { path: string };

function layOutInputs(device: DeviceState): EchoPicture | undefined {
  // Virtual devices send no pictures, and a shared input is shown by the device into which it is plugged.
  const own = device.interfaceList.filter(({ linkInfo }) => linkInfo.isLink !== SourceLinkMode.link);
  const inputs = device.isVirtual ? [] : own.filter(isInput).slice(0, MOST_INPUTS);
  if (inputs.length === 0) return undefined;

  const columns = Math.ceil(Math.sqrt(inputs.length));
  const echoLayout = inputs.map(({ interfaceId, auxiliaryInfo }, place) => ({
    source: {
      sourceType: auxiliaryInfo.connectorInfo.type === InterfaceType.InterSource ? internal : input,
      sourceId: interfaceId,
    },
    window: { x: (place % columns) * PITCH.x, y: Math.floor(place / columns) * PITCH.y, ...TILE_SIZE },
  }));
  const size = { width: columns * PITCH.x, height: Math.ceil(inputs.length / columns) * PITCH.y };
  return { path: getEchoPath(device), ...size, echoLayout };
}

/** Lays out the cameras, which share one window: row by row, in the smallest square grid that holds them. */
function layOutCameras({ isVirtual, ipCameraList, subcardList }: DeviceState): EchoPicture | undefined {
  const isDecoded = subcardList.some((card) => card.modelId === BoardModelId._31491 && isPresent(card));
  if (isVirtual || !isDecoded || ipCameraList.length === 0) return undefined;
  const columns = Math.ceil(Math.sqrt(ipCameraList.length));
  const size = { width: columns * TILE_SIZE.width, height: columns * TILE_SIZE.height };
  const ipcLayout = ipCameraList.map(({ sourceId }) => ({ channelId: sourceId, decodeId: CAMERA_DECODER }));
  const source = { sourceType: LayerSourceType.IPC, sourceId: CAMERA_DECODER, ipcLayout };
  return { path: CAMERA_ECHO_PATH, ...size, echoLayout: [{ source, window: { x: 0, y: 0, ...size } }] };
}

/** The address of a stream. The console completes those of most models itself. */
function getEchoUrl(device: DeviceState, path: string): string {
  const { type, ip, port } = device.baseInfo;
  return type === DeviceType.controlMerge ? `ws://${ip}:${port}${path}` : path;
}

/** Reports the preview after inputs have come or gone, with its status: the stream stops with the last input. */
export function reportEcho({ report }: Step, device: DeviceState): void {
  const { status, list } = readEcho(device);
  report(device, DeviceReportTag.videoEchoLayoutTag, list);
  report(device, DeviceReportTag.videoEchoStatusTag, { status });
}
