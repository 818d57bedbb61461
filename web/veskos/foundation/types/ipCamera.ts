import type {
  IpcDecoderError,
  IpcEncodeType,
  IpcPackageFormat,
  IpcStreamType,
  IpcTransportProtocol,
} from '../enums/ipCamera';

export interface IpcDecodeState {
  /** What the source is called. */
  layerName: string;
  linkState: IpcDecoderError;
  decodeState: IpcDecoderError;
  imageResolution: { imageWidth: number; imageHeight: number };
  videoFrame: number | string;
  audioSamplingRate: number | string;
  streamTransmissionRate: number | string;
  encodeType: IpcEncodeType;
  packageFormat: IpcPackageFormat;
  /** How many pictures have been decoded. */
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

/** What one card has left for decoding. */
export interface IpcDecodeDetail {
  /** Counts from 0. */
  decodeSubcardSlotId: number;
  /** The number of a decoding mode. */
  decodeCapacity: number;
  decodeResourceUsedCount: number;
  decodeResourceTotalCount: number;
}

/** All that a device says of the IP camera on one of its layers. */
export interface IpcDecodeInfo {
  decodeStateInfo?: IpcDecodeState;
  fetchStateInfo?: IpcFetchState;
  decodeDetails: IpcDecodeDetail[];
  /** The slot of the card that decodes the camera, or -1. */
  decodeSlotId: number;
}
