import type {
  IpcDecoderError,
  IpcEncodeType,
  IpcPackageFormat,
  IpcStreamType,
  IpcTransportProtocol,
} from '../enums/ipCamera';

export interface IpcDecodeState {
  /** The name of the source. */
  layerName: string;
  linkState: IpcDecoderError;
  decodeState: IpcDecoderError;
  imageResolution: { imageWidth: number; imageHeight: number };
  videoFrame: number | string;
  audioSamplingRate: number | string;
  streamTransmissionRate: number | string;
  encodeType: IpcEncodeType;
  packageFormat: IpcPackageFormat;
  /** The number of decoded pictures. */
  decodeVideoFrame?: number;
}

export interface IpcFetchState {
  domain: string;
  port: number;
  transportProtocol: IpcTransportProtocol;
  streamType: IpcStreamType;
  areaName: string;
  /** The maker's number in the description of the device. */
  firm: number;
  streamMediaIp: string;
  streamMediaPort: number;
}

/** The capacity that one card has left for decoding. */
export interface IpcDecodeDetail {
  /** The slot of the card, from 0. */
  decodeSubcardSlotId: number;
  /** The number of the decoding mode. */
  decodeCapacity: number;
  decodeResourceUsedCount: number;
  decodeResourceTotalCount: number;
}

/** The information that a device gives about the IP camera on one of its layers. */
export interface IpcDecodeInfo {
  decodeStateInfo?: IpcDecodeState;
  fetchStateInfo?: IpcFetchState;
  decodeDetails: IpcDecodeDetail[];
  /** The slot of the card that decodes the camera, or -1. */
  decodeSlotId: number;
}
