import { BoardModelId } from '../../../web/veskos/foundation/enums/device';
import {
  IpcDecoderError,
  IpcEncodeType,
  IpcPackageFormat,
  IpcStreamType,
  IpcTransportProtocol,
} from '../../../web/veskos/foundation/enums/ipCamera';
import type { IpcDecodeInfo } from '../../../web/veskos/foundation/types/ipCamera';
import { isPresent } from '../nodes/lookups';
import { refuse } from '../Refusal';
import type { DeviceState } from '../state';

/** The id of the decoder. A device has one for all of its cameras. */
export const CAMERA_DECODER = 1;
const NO_SLOT = -1;
/** How many small pictures a card decodes. A camera in full HD takes four of them. */
const CARD_UNITS = 16;
const CAMERA_UNITS = 4;
const SIXTEEN_SMALL = 1;

/** The state of a camera on its device. Without a card for cameras the main board decodes it. */
export function describeCamera({ ipCameraList, subcardList }: DeviceState, cameraId: number): IpcDecodeInfo {
  const camera = ipCameraList.find(({ sourceId }) => sourceId === cameraId) ?? refuse(`no camera ${cameraId}`);
  const { name, url, state, firm, width, height, frame } = camera;
  const { hostname, port } = new URL(url);
  const isDecoded = state === IpcDecoderError.EN_NO_ERROR;
  const cards = subcardList.filter((card) => card.modelId === BoardModelId._31491 && isPresent(card));
  const decodedCount = ipCameraList.filter((one) => one.state === IpcDecoderError.EN_NO_ERROR).length;
  return {
    decodeStateInfo: {
      layerName: name,
      linkState: state,
      decodeState: isDecoded ? state : IpcDecoderError.DECODE_STATE,
      imageResolution: { imageWidth: width, imageHeight: height },
      videoFrame: frame,
      audioSamplingRate: isDecoded ? 48_000 : 0,
      streamTransmissionRate: isDecoded ? '4096 kbps' : '',
      encodeType: IpcEncodeType.H265,
      packageFormat: IpcPackageFormat.RTP,
      decodeVideoFrame: isDecoded ? 90_000 : 0,
    },
    fetchStateInfo: {
      domain: hostname,
      port: Number(port),
      transportProtocol: IpcTransportProtocol.TCP,
      streamType: IpcStreamType.Main,
      areaName: '',
      firm,
      streamMediaIp: hostname,
      streamMediaPort: 0,
    },
    decodeDetails: cards.map(({ slotId }) => ({
      decodeSubcardSlotId: slotId,
      decodeCapacity: SIXTEEN_SMALL,
      decodeResourceUsedCount: decodedCount * CAMERA_UNITS,
      decodeResourceTotalCount: CARD_UNITS,
    })),
    decodeSlotId: isDecoded ? (cards[0]?.slotId ?? NO_SLOT) : NO_SLOT,
  };
}
