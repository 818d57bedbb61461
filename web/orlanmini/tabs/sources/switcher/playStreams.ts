import { VideoPlayServiceRegistry } from '../../../../kit/video/VideoPlayServiceRegistry';
import { getEchoUrlByIp } from '../../../../veskos/device/echo/echoUrl';
import type { DeviceRecord } from '../../../../veskos/foundation/types/device';
import type { EchoEntry } from '../../../../veskos/foundation/types/echo';

/** Plays the preview streams of a device, also after they have changed. Without any streams it ends them. */
export function playStreams(device: DeviceRecord, streams: readonly EchoEntry[]): void {
  const playable = streams.flatMap(({ index, url }) => {
    const address = getEchoUrlByIp(url, device);
    return address ? [{ id: index, url: address }] : [];
  });
  if (playable.length === 0) endStreams(device.sn);
  else void VideoPlayServiceRegistry.getInstance(device.sn).init(playable);
}

export const endStreams = (sn: string): void => void VideoPlayServiceRegistry.destroy(sn);
