import type { IpcDecodeInfo, IpcDecodeState, IpcFetchState } from '../../../foundation/types/ipCamera';
import type { IpCameraInput } from '../../../foundation/types/source';
import { ANYTHING, ID, optional, shapeOf } from './shape';

export const IP_CAMERA = shapeOf<IpCameraInput>({
  ...{ sourceId: ID, name: '', url: '', state: 0, firm: 0, width: 0, height: 0, frame: 0 },
});

/** The state of a camera. Without one nothing is known of it, which differs from a state with all values at 0. */
export const IPC_DECODE_INFO = shapeOf<IpcDecodeInfo>({
  decodeStateInfo: optional<IpcDecodeState>({
    layerName: '',
    linkState: 0,
    decodeState: 0,
    imageResolution: { imageWidth: 0, imageHeight: 0 },
    // These numbers pass as they came, because some devices send them with their units.
    videoFrame: ANYTHING,
    audioSamplingRate: ANYTHING,
    streamTransmissionRate: ANYTHING,
    encodeType: 0,
    packageFormat: 0,
  }),
  fetchStateInfo: optional<IpcFetchState>({
    domain: '',
    port: 0,
    transportProtocol: 0,
    streamType: 0,
    areaName: '',
    firm: 0,
    streamMediaIp: '',
    streamMediaPort: 0,
  }),
  decodeDetails: [
    { decodeSubcardSlotId: 0, decodeCapacity: 0, decodeResourceUsedCount: 0, decodeResourceTotalCount: 0 },
  ],
  decodeSlotId: 0,
});
