import { VideoPlayService } from './VideoPlayService';

const instances = new Map<string, VideoPlayService>();

/** The live pictures of all devices, by serial number. */
export const VideoPlayServiceRegistry = {
  getInstance(sn: string): VideoPlayService {
    const service = instances.get(sn) ?? new VideoPlayService(sn);
    instances.set(sn, service);
    return service;
  },

  /** Ends the streams of a device. The service itself stays, because views that still show the device hold it. */
  destroy: (sn: string) => instances.get(sn)?.destroy(),
};
