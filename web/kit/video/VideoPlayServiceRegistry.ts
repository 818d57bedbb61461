import { VideoPlayService } from './VideoPlayService';

const instances = new Map<string, VideoPlayService>();

/** The live pictures of all devices, by serial number. */
export const VideoPlayServiceRegistry = {
  instances,

  getInstance(sn: string): VideoPlayService {
    const service = instances.get(sn) ?? new VideoPlayService(sn);
    instances.set(sn, service);
    return service;
  },

  getAllInstances: () => [...instances.values()],

  /** Ends the streams of a device. The service itself stays, because views that still show the device hold it. */
  destroy: (sn: string) => instances.get(sn)?.destroy(),

  destroyAll: () => instances.forEach((service) => void service.destroy()),

  /** Sets the frame rate for the previews of all devices. */
  updateVideoConfig(config: { fps?: number }): void {
    for (const service of instances.values()) service.updateVideoConfig(config);
  },
};
