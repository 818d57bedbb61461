import { DeviceType } from '../../../web/veskos/foundation/enums/device';
import { InterfaceType } from '../../../web/veskos/foundation/enums/interface';
import { DeviceReportTag } from '../../../web/veskos/foundation/enums/reportTags';
import { EchoStatus } from '../../../web/veskos/foundation/enums/screen';
import { LayerSourceType, SourceLinkMode } from '../../../web/veskos/foundation/enums/source';
import type { EchoEntry } from '../../../web/veskos/foundation/types/echo';
import { TILE_SIZE } from '../../preview/sourcePicture';
import { isInput } from '../interfaces/lookups';
import type { DeviceState } from '../state';
import type { Step } from '../transact';

const { input, internal } = LayerSourceType;
const ECHO_PATH = '/echo/0';

/** The device serves its stream under this path of its own address. */
export const getEchoPath = ({ echoPath = ECHO_PATH }: DeviceState) => echoPath;

/** Windows begin on the 16-pixel grid of the video coding. The black between them keeps scaled neighbours apart. */
const PITCH = { x: 144, y: 80 };

export function readEcho(device: DeviceState): { status: EchoStatus; list: EchoEntry[] } {
  // Virtual devices send no pictures, and a shared input is shown by the device into which it is plugged.
  const own = device.interfaceList.filter(({ linkInfo }) => linkInfo.isLink !== SourceLinkMode.link);
  const inputs = device.isVirtual ? [] : own.filter(isInput);
  if (inputs.length === 0) return { status: EchoStatus.idle, list: [] };

  const columns = Math.ceil(Math.sqrt(inputs.length));
  const echoLayout = inputs.map(({ interfaceId, auxiliaryInfo }, place) => ({
    source: {
      sourceType: auxiliaryInfo.connectorInfo.type === InterfaceType.InterSource ? internal : input,
      sourceId: interfaceId,
    },
    window: { x: (place % columns) * PITCH.x, y: Math.floor(place / columns) * PITCH.y, ...TILE_SIZE },
  }));
  const size = { width: columns * PITCH.x, height: Math.ceil(inputs.length / columns) * PITCH.y };
  return { status: EchoStatus.completed, list: [{ index: 0, id: 0, url: getEchoUrl(device), ...size, echoLayout }] };
}

/** The console completes the addresses of all other models. */
function getEchoUrl(device: DeviceState): string {
  const { type, ip, port } = device.baseInfo;
  const path = getEchoPath(device);
  return type === DeviceType.controlMerge ? `ws://${ip}:${port}${path}` : path;
}

/** For whenever inputs come or go. The status is told too, since the stream stops with the last of them. */
export function reportEcho({ report }: Step, device: DeviceState): void {
  const { status, list } = readEcho(device);
  report(device, DeviceReportTag.videoEchoLayoutTag, list);
  report(device, DeviceReportTag.videoEchoStatusTag, { status });
}
