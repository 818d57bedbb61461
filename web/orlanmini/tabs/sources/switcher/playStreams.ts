import { VideoPlayServiceRegistry } from '../../../../kit/video/VideoPlayServiceRegistry';
import { getEchoUrlByIp } from '../../../../veskos/device/echo/echoUrl';
import { OnOff } from '../../../../veskos/foundation/enums/screen';
import type { DeviceRecord } from '../../../../veskos/foundation/types/device';
import type { EchoEntry } from '../../../../veskos/foundation/types/echo';
import { getEchoState } from './followEchoChoices';
import { useSwitcherStore } from './switcherStore';

/**
 * Plays the preview streams of a device, also after they have changed. It ends them when there are none, or when the
 * operator wants none.
 */
export function playStreams(device: DeviceRecord, streams: readonly EchoEntry[]): void {
  const playable = streams.flatMap(({ index, url }) => {
    const address = getEchoUrlByIp(url, device);
    return address ? [{ id: index, url: address }] : [];
  });
  const isWanted = getEchoState(device, useSwitcherStore.getState().echoChoices) === OnOff.on;
  if (!isWanted || playable.length === 0) endStreams(device.sn);
  else void VideoPlayServiceRegistry.getInstance(device.sn).init(playable);
}

export const endStreams = (sn: string): void => void VideoPlayServiceRegistry.destroy(sn);
