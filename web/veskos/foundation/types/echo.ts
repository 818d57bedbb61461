import type { Rectangle } from '../../../common/geometry/shapes';
import type { LayerSourceType } from '../enums/source';

export interface EchoLayoutEntry {
  source: {
    sourceType: LayerSourceType;
    sourceId: number;
    /** The cells of a picture that is split between IP cameras. */
    ipcLayout?: { channelId: number; decodeId: number }[];
  };
  /** The window in pixels of the stream's picture. */
  window: Rectangle;
}

/** A preview stream: a picture that shows many sources, each in its window. */
export interface EchoEntry {
  index: number;
  /** The number of the stream, equal to `index`. */
  id: number;
  /** The address of the stream: a WebSocket address, or a path on the device's own address. */
  url: string;
  width: number;
  height: number;
  echoLayout: EchoLayoutEntry[];
}
