/** The state of the connection to an IP camera, or of the decoding of its stream. */
export enum IpcDecoderError {
  EN_NO_ERROR = 0,
  EN_AUDIO_DATA = 1,
  EN_REQUEST_TIMEOUT = 10,
  EN_400_BAD_REQUEST = 11,
  EN_401_UNAUTHORISED = 12,
  EN_403_FORBIDDEN = 13,
  EN_404_SERVER_NOT_FOUND = 14,
  EN_4XX_OTHER_ERROR = 15,
  EN_5XX_SERVER_ERROR = 16,
  DECODER_UNINIT = 20,
  DECODER_CHANNEL = 21,
  DECODER_INIT_PARAMETER = 22,
  DECODER_OUT_PARAMETER = 23,
  EN_UNSUPPORTED_CODEC_FORMAT = 24,
  EN_UNSUPPORTED_VIDEO_RESOLUTION = 25,
  EN_UNSUPPORTED_VIDEO_FRAME_RATE = 26,
  EN_EXCEEDS_CHANNEL_LIMIT = 27,
  EN_EXCEEDS_CODEC_LIMIT = 28,
  EN_DECODER_INTERNAL_ERROR = 29,
  EXCEEDS_MODE_CHANNEL = 30,
  EN_GET_ONVIF_URL_ERROR = 40,
  EN_OTHER_ERROR = 41,
  HOLD_ON_LAST_FRAME = 42,
  CONNECTION_STATE = 254,
  DECODE_STATE = 255,
}

export enum IpcTransportProtocol {
  TCP = 1,
  UDP = 2,
}

export enum IpcEncodeType {
  H264 = 0,
  H265 = 1,
  MPEG4 = 2,
  MJPEG = 3,
  RESERVE = 4,
}

export enum IpcStreamType {
  Main = 1,
  Sub = 2,
}

export enum IpcPackageFormat {
  RTP = 0,
}

/** The tabs of the window about an IP camera. */
export enum IpcDetailTab {
  decodeStatus = 0,
  flowState = 1,
  decodeDetails = 2,
  resourceDetails = 3,
}
