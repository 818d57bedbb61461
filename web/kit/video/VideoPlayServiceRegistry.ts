import { VideoPlayService } from './VideoPlayService';

const instances = new Map<string, VideoPlayService>();

/** The service of one device, or those of all. */
const choose = (sn?: string) => [...instances].flatMap(([key, service]) => ((sn ?? key) === key ? [service] : []));

/** The live pictures of all devices, by serial number. */
export const VideoPlayServiceRegistry = {
  instances,

  getInstance(sn: string): VideoPlayService {
    const service = instances.get(sn) ?? new VideoPlayService(sn);
    instances.set(sn, service);
    return service;
  },

  getAllInstances: () => choose(),

  /** Ends the streams of a device. The service itself stays, because views that still show the device hold it. */
  destroy: (sn: string) => instances.get(sn)?.destroy(),

  destroyAll(): void {
    for (const service of choose()) service.destroy();
  },

  /** Sets the frame rate. All previews of the page are drawn together, so it changes for those of other devices too. */
  updateVideoConfig(config: { fps?: number }, sn?: string): void {
    for (const service of choose(sn)) service.updateVideoConfig(config);
  },

  unRegisterCanvas(canvas: HTMLCanvasElement, sn?: string): void {
    for (const service of choose(sn)) service.unRegisterCanvas(canvas);
  },
};
