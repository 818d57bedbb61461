import type {
  IpcDecoderError,
  IpcEncodeType,
  IpcPackageFormat,
  IpcStreamType,
  IpcTransportProtocol,
} from '../../../foundation/enums/ipCamera';
import { anything, ID, optional, shapeOf } from './shape';

/** A network camera that the device decodes. */
export const IP_CAMERA = shapeOf({
  sourceId: ID,
  name: '',
  url: '',
  /** The decoder's error code. 0 means that there is a picture. */
  state: 0,
  firm: 0,
  width: 0,
  height: 0,
  frame: 0,
});

/**
 * The information that a device gives about the IP camera on one of its layers. Without a state nothing is known of the
 * camera, which differs from a state with all values at 0.
 */
export const IPC_DECODE_INFO = shapeOf({
  decodeStateInfo: optional({
    /** The name of the source. */
    layerName: '',
    linkState: 0 as IpcDecoderError,
    decodeState: 0 as IpcDecoderError,
    imageResolution: { imageWidth: 0, imageHeight: 0 },
    // These numbers pass as they came, because some devices send them with their units.
    videoFrame: anything<string | number>(),
    audioSamplingRate: anything<string | number>(),
    streamTransmissionRate: anything<string | number>(),
    encodeType: 0 as IpcEncodeType,
    packageFormat: 0 as IpcPackageFormat,
    /** The number of decoded pictures. */
    decodeVideoFrame: anything<number | undefined>(),
  }),
  fetchStateInfo: optional({
    domain: '',
    port: 0,
    transportProtocol: 0 as IpcTransportProtocol,
    streamType: 0 as IpcStreamType,
    areaName: '',
    /** The maker's number in the description of the device. */
    firm: 0,
    streamMediaIp: '',
    streamMediaPort: 0,
  }),
  /** The capacity that each card has left for decoding. */
  decodeDetails: [
    {
      /** The slot of the card, from 0. */
      decodeSubcardSlotId: 0,
      /** The number of the decoding mode. */
      decodeCapacity: 0,
      decodeResourceUsedCount: 0,
      decodeResourceTotalCount: 0,
    },
  ],
  /** The slot of the card that decodes the camera, or -1. */
  decodeSlotId: 0,
});
