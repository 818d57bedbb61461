import type { Rectangle } from '../../../common/geometry/shapes';
import type { LayerSourceType } from '../enums/source';

/** The part of a window that shows one IP camera. */
export interface CameraCell {
  channelId: number;
  /** The decoder that shows the channel. */
  decodeId: number;
}

export interface EchoLayoutEntry {
  source: {
    sourceType: LayerSourceType;
    sourceId: number;
    /** The cells of a picture that is split between IP cameras. */
    ipcLayout?: CameraCell[];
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
