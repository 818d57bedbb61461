import { DeviceReportTag } from '../../../web/veskos/foundation/enums/reportTags';
import { EchoStatus } from '../../../web/veskos/foundation/enums/screen';
import { LayerSourceType } from '../../../web/veskos/foundation/enums/source';
import type { EchoEntry } from '../../../web/veskos/foundation/types/echo';
import { TILE_SIZE } from '../../preview/sourcePicture';
import { isInput } from '../interfaces/lookups';
import type { DeviceState } from '../state';
import type { Step } from '../transact';

const ECHO_PATH = '/echo/0';
/** Windows begin on the 16-pixel grid of the video coding. The black between them keeps scaled neighbours apart. */
const PITCH = { x: 144, y: 80 };

export function readEcho(device: DeviceState): { status: EchoStatus; list: EchoEntry[] } {
  // Virtual devices send no pictures.
  const inputs = device.isVirtual ? [] : device.interfaceList.filter(isInput);
  if (inputs.length === 0) return { status: EchoStatus.idle, list: [] };

  const columns = Math.ceil(Math.sqrt(inputs.length));
  const echoLayout = inputs.map(({ interfaceId }, place) => ({
    source: { sourceType: LayerSourceType.input, sourceId: interfaceId },
    window: { x: (place % columns) * PITCH.x, y: Math.floor(place / columns) * PITCH.y, ...TILE_SIZE },
  }));
  const size = { width: columns * PITCH.x, height: Math.ceil(inputs.length / columns) * PITCH.y };
  return { status: EchoStatus.completed, list: [{ index: 0, id: 0, url: ECHO_PATH, ...size, echoLayout }] };
}

/** For whenever inputs come or go. The status is told too, since the stream stops with the last of them. */
export function reportEcho({ report }: Step, device: DeviceState): void {
  const { status, list } = readEcho(device);
  report(device, DeviceReportTag.videoEchoLayoutTag, list);
  report(device, DeviceReportTag.videoEchoStatusTag, { status });
}
