import type { Rectangle } from '../../../common/geometry/shapes';
import type { LayerSourceType } from '../enums/source';

export interface EchoLayoutEntry {
  source: {
    sourceType: LayerSourceType;
    sourceId: number;
    /** The cells of a picture that is split between IP cameras. */
    ipcLayout?: { channelId: number; decodeId: number }[];
  };
  /** In the pixels of the stream's picture. */
  window: Rectangle;
}

/** One preview stream: a picture that shows many sources, each in its window. */
export interface EchoEntry {
  index: number;
  /** Equal to `index`. */
  id: number;
  /** A WebSocket address, or a path on the device's own address. */
  url: string;
  width: number;
  height: number;
  echoLayout: EchoLayoutEntry[];
}
